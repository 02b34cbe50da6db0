/** The emoji that people can pick for what they write. Its code and names come when somebody opens it, from the application's own files. */
import { Picker } from "emoji-picker-element";
import english from "emoji-picker-element/i18n/en.js";
import type { LanguageKey } from "../localization/choice";
import type { Translate } from "../localization/texts";
import "./emoji-picker.css";

/** Faces, hands, people and what they wear, in the order in which they are shown. */
const OFFERED = `
  😀 😃 😄 😁 😆 😅 😂 🤣 ☺️ 😊 😇 🙂 🙃 😉 😌 🤪 🤩 😍 😘 😗 😙 😚 😋 😜 😝 😛 🤑 🤗 🤓 😎 🤠 😏 😒 😞 😔 😟 🤨 🧐 😕 🙁 ☹️ 😣 😖 😫 😩 😤 😠 😡 🤬 😶 😐️ 😑 😯 😦 😧 😮 😲 😵 🤯 😳 😱 😨 😰 😢 😥
  🤤 😭 😓 😪 😴 🙄 🤔 🤫 🤭 🤥 😬 🤐 🤮 🤢 🤧 😷 🤒 🤕 😈 👿 👹 👺 💩 👻 💀 ☠️ 👽️ 👾 🤖 🎃 🤡 😺 😸 😹 😻 😼 😽 🙀 😿 😾 👐 🙌 🤲 👏 🙏 🤝 👍️ 👎️ 👊 ✊️ 🤛 🤜 🤞 ✌️ 🤘 🤟 👌 👈️ 👉️ 👆️ 👇️
  ☝️ ✋️ 🤚 🖐️ 🖖 👋 🤙 💪 🖕 ✍️ 🤳 💅 💍 💄 💋 👄 👅 👂️ 👃 👣 👁️ 👀 🗣️ 👤 👥 👶 👦 👧 👨 👩 👱‍♀️ 👱‍♂️ 👴 👵 👲 👳‍♀️ 👳‍♂️ 👮‍♀️ 👮 👷‍♀️ 👷 💂‍♀️ 💂 🕵️‍♀️ 🕵️ 👩‍⚕️
  👨‍⚕️ 👩‍🌾 👨‍🌾 👩‍🍳 👨‍🍳 👩‍🎓 👨‍🎓 👩‍🎤 👨‍🎤 👩‍🏫 👨‍🏫 👩‍🏭 👨‍🏭 👩‍💻 👨‍💻 👩‍💼 👨‍💼 👩‍🔧 👨‍🔧 👩‍🔬 👨‍🔬 👩‍🎨 👨‍🎨 👩‍🚒 👨‍🚒 👩‍✈️ 👨‍✈️ 👩‍🚀
  👨‍🚀 👩‍⚖️ 👨‍⚖️ 🤶 🎅 👸 🤴 👰 🤵 👼 🤰 🤱 🙇‍♀️ 🙇‍♂️ 💁‍♀️ 💁‍♂️ 🙅‍♀️ 🙅‍♂️ 🙆‍♀️ 🙆‍♂️ 🙋‍♀️ 🙋‍♂️ 🤦‍♀️ 🤦‍♂️ 🤷‍♀️ 🤷‍♂️ 🙎‍♀️ 🙎‍♂️ 🙍‍♀️
  🙍‍♂️ 💇‍♀️ 💇‍♂️ 💆‍♀️ 💆‍♂️ 🕴️ 💃 🕺 👯‍♀️ 👯‍♂️ 🚶‍♀️ 🚶‍♂️ 🏃‍♀️ 🏃‍♂️ 👫 🧔 🧕 🧙‍♀️ 🧙‍♂️ 🧚‍♀️ 🧚‍♂️ 🧛‍♀️ 🧛‍♂️ 🧜‍♀️ 🧜‍♂️ 🧝‍♀️ 🧝‍♂️ 🧞‍♀️
  🧞‍♂️ 🧟‍♀️ 🧟‍♂️ 👚 👕 👖 👔 👗 👙 👘 👠 👡 👢 👞 👟 👒 🎩 🎓️ 👑 ⛑️ 🎒 👝 👛 👜 💼 👓️ 🕶️ 🌂 ☂️ 🧠 🧢 🧣 🧤 🧥 🧦
`
  .trim()
  .split(/\s+/);
/** The newest version that these emoji need. With it the picker doesn't try out which ones the browser has. */
const NEWEST = 5;

/** What each emoji is called, by language. */
const NAMES = import.meta.glob<string>(
  "/node_modules/emoji-picker-element-data/{en,ru,de,fr,ko,es,it,zh}/cldr/data.json",
  {
    query: "?url",
    import: "default",
    eager: true,
  },
);
/** Where the names know a language under another key, or not at all. */
const OTHER_KEYS: Partial<Record<string, string>> = { kr: "ko", sr: "en" };

/**
 * Hides the picker's search, groups and favourites: it offers so few emoji that there is nothing to search, to sort or
 * to remember.
 */
const PLAIN = `
  .search-row, .nav, .indicator-wrapper, .favorites, .pad-top { display: none }
  .tabpanel { scrollbar-width: thin }
`;

interface Named {
  readonly emoji: string;
  readonly annotation: string;
}

export interface EmojiPickerOptions {
  readonly e: Translate;
  readonly language: LanguageKey;
  chosen(emoji: string): void;
  /** The person goes on with Tab. */
  left(): void;
}

export async function emojiPicker({ e, language, chosen, left }: EmojiPickerOptions): Promise<HTMLElement> {
  const picker = new Picker({
    dataSource: await offered(language),
    locale: language,
    emojiVersion: NEWEST,
    i18n: {
      ...english,
      regionLabel: e("emojiPick"),
      loadingMessage: "",
      networkErrorMessage: e("emojiFailed"),
      categories: { ...english.categories, "smileys-emotion": e("emojiPeople") },
    },
  });
  picker.addEventListener("emoji-click", ({ detail }) => {
    if (detail.unicode) chosen(detail.unicode);
  });
  const root = picker.shadowRoot;
  if (!root) return picker;
  const style = document.createElement("style");
  style.textContent = PLAIN;
  root.append(style);
  const all = () => [...root.querySelectorAll<HTMLElement>(".tabpanel .emoji")];
  root.addEventListener("keydown", (event) => {
    if (!(event instanceof KeyboardEvent)) return;
    if (event.key === "Tab") {
      event.preventDefault();
      return left();
    }
    const next = neighbour(all(), root.activeElement, event.key);
    if (!next) return;
    event.preventDefault();
    next.focus();
  });
  const arrivals = new MutationObserver(() => {
    const [first] = all();
    if (!first) return;
    arrivals.disconnect();
    first.focus({ preventScroll: true });
  });
  arrivals.observe(root, { subtree: true, childList: true });
  return picker;
}

/**
 * The offered emoji with their names, as a data address: the picker takes nothing else. Without names the emoji speak
 * for themselves.
 */
async function offered(language: LanguageKey): Promise<string> {
  const key = OTHER_KEYS[language] ?? language;
  const address = NAMES[`/node_modules/emoji-picker-element-data/${key}/cldr/data.json`] ?? "";
  const known = await fetch(address)
    .then((answer) => answer.json() as Promise<readonly Named[]>)
    .catch(() => []);
  const names = new Map(known.map(({ emoji, annotation }) => [emoji, annotation]));
  const data = OFFERED.map((emoji, order) => ({
    emoji,
    annotation: names.get(emoji) ?? emoji,
    group: 0,
    order,
    version: 1,
    tags: [],
  }));
  return `data:application/json,${encodeURIComponent(JSON.stringify(data))}`;
}

function neighbour(all: readonly HTMLElement[], present: Element | null, key: string): HTMLElement | undefined {
  const index = all.findIndex((emoji) => emoji === present);
  const top = all[0]?.offsetTop;
  const columns = all.findIndex((emoji) => emoji.offsetTop !== top);
  const isRightToLeft = all[0] && getComputedStyle(all[0]).direction === "rtl" ? -1 : 1;
  const steps: Readonly<Record<string, number>> = {
    ArrowRight: isRightToLeft,
    ArrowLeft: -isRightToLeft,
    ArrowDown: columns,
    ArrowUp: -columns,
    Home: -index,
    End: all.length - 1 - index,
  };
  const step = steps[key];
  return step === undefined ? undefined : all[Math.max(0, Math.min(all.length - 1, index + step))];
}
