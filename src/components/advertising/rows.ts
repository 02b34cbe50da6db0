/** The rows of the table of what was spent: posts with all that was paid for each, or months with their boosts. */
import type { FigureRow, FigureTableOptions } from "../../cards/figure-table";
import type { Translate } from "../../localization/texts";
import type { Month, Year } from "../../platform/money/earning-periods";
import type { BoostedPosts, BoostRecord, BoostTotal } from "../../platform/money/monetization.service";
import { html } from "../../ui/html";

export interface Words {
  readonly e: Translate;
  readonly tag: string;
  readonly year: number;
  /** An amount in base units, as people read it. */
  readonly coin: (amount: number) => string;
}
type Figures = Pick<FigureTableOptions, "columns" | "rows" | "total">;

/** All of it goes by UTC, as the figures do. */
const UTC = { timeZone: "UTC" } as const;
const SECOND = 1000;
const NONE = "—";

export function byPosts({ posts, total }: BoostedPosts, words: Words): Figures {
  const { coin, e, year } = words;
  const when = clock(words);
  return {
    columns: [
      { label: e("advertising_Publications") },
      { label: e("advertising_Date"), isWide: true },
      { label: e("advertising_Amount") },
    ],
    rows: posts.map(({ amountBoost, contentRootTxHash, time }): FigureRow => {
      const date = when(time);
      return {
        key: contentRootTxHash,
        level: 0,
        post: contentRootTxHash,
        about: "post",
        shortNote: date,
        figures: [html`<span class="note">${date}</span>`, coin(amountBoost)],
      };
    }),
    total: { key: "total", level: 0, name: String(year), figures: ["", coin(total.amountBoost)] },
  };
}

export function byMonths({ months, total }: Year<BoostRecord, BoostTotal>, words: Words): Figures {
  const { coin, e, tag, year } = words;
  const count = (boosts: number) => (boosts > 0 ? boosts.toLocaleString(tag) : "");
  return {
    columns: [
      { label: e("advertising_Period") },
      { label: e("advertising_Boostscount"), isWide: true },
      { label: e("advertising_Amount") },
    ],
    rows: months.filter(({ notIncluded }) => !notIncluded).map((month) => monthRow(month, words)),
    total: {
      key: "total",
      level: 0,
      name: String(year),
      figures: [count(total.postsCount), coin(total.amountBoost)],
    },
  };
}

function monthRow({ date, n, posts, total }: Month<BoostRecord, BoostTotal>, words: Words): FigureRow {
  const { coin, e, tag } = words;
  const count = total.postsCount.toLocaleString(tag);
  const when = clock(words);
  const boosts = () =>
    posts.map(({ amountBoost, contentRootTxHash, time }, place): FigureRow => {
      const isAgain = contentRootTxHash !== "" && contentRootTxHash === posts[place - 1]?.contentRootTxHash;
      const note = when(time);
      return {
        key: `boost ${n} ${place}`,
        level: 1,
        ...(contentRootTxHash ? { post: contentRootTxHash, about: isAgain ? "again" : "post" } : { name: NONE }),
        note,
        figures: ["", coin(amountBoost)],
      };
    });
  return {
    key: `month ${n}`,
    level: 0,
    name: new Date(date * SECOND).toLocaleDateString(tag, { month: "long", ...UTC }),
    shortNote: `${e("advertising_Boostscount")}: ${count}`,
    figures: [count, coin(total.amountBoost)],
    ...(posts.length > 0 && { inside: boosts }),
  };
}

/** Writes a day and its time; a dash if it isn't known. */
function clock({ tag }: Pick<Words, "tag">): (time: number) => string {
  const format = new Intl.DateTimeFormat(tag, {
    day: "numeric",
    month: "long",
    hour: "2-digit",
    minute: "2-digit",
    second: "2-digit",
    hourCycle: "h23",
    ...UTC,
  });
  return (time) => (time > 0 ? format.format(time * SECOND) : NONE);
}
