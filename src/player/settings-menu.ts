/** The list above the controls: speed, quality and subtitles, each with a list of its own in the same place. */
import { iconButton, make } from "./look";
import { AUTO, type Resolution, type Resolutions } from "./resolutions";
import type { Stage } from "./stage";

export const RATES = [0.5, 0.75, 1, 1.25, 1.5, 1.75, 2] as const;

interface Choice {
  readonly label: string;
  readonly note?: string | undefined;
  readonly isChosen: boolean;
  choose(): void;
}

interface Entry {
  readonly title: string;
  /** What is chosen at present. */
  value(): string;
  /** Where there are none, the entry isn't shown. */
  choices(): readonly Choice[];
}

export interface MenuItem {
  readonly label: string;
  readonly icon: "repeat" | "info";
  readonly isOn?: boolean;
  choose(): void;
}

export class SettingsMenu {
  readonly button: HTMLButtonElement;
  readonly #stage: Stage;
  readonly #entries: readonly Entry[];
  readonly #panel: HTMLElement;
  #shown: Entry | undefined;

  /** Without `resolutions` the menu offers no qualities, as for sound alone. */
  constructor(stage: Stage, resolutions: Resolutions | undefined) {
    const { look, scope } = stage;
    this.#stage = stage;
    this.#entries = [speed(stage), ...(resolutions ? [quality(stage, resolutions)] : []), subtitles(stage)];
    this.#panel = make("div", { class: "player-menu", role: "menu", hidden: true });
    stage.el.append(this.#panel);
    this.button = iconButton(look, "gear-six", look.texts.settings, () => (this.isOpen ? this.close() : this.open()));
    this.button.classList.add("push");
    this.button.ariaExpanded = "false";
    this.button.ariaHasPopup = "menu";
    scope.listen(this.#panel, "keydown", (event) => this.#key(event));
    scope.listen(document, "pointerdown", ({ target }) => {
      if (this.isOpen && !this.#panel.contains(target as Node) && !this.button.contains(target as Node))
        this.close(false);
    });
    scope.listen(window, "blur", () => this.isOpen && window !== top && this.close(false));
    // Only if the panel shows the settings: items of `openItems` don't change with the qualities
    stage.on("resolutions", () => this.button.ariaExpanded === "true" && this.#draw(false));
    stage.on("useractive", (isActive) => !isActive && this.isOpen && this.close(false));
  }

  get isOpen(): boolean {
    return !this.#panel.hidden;
  }

  open(): void {
    this.#shown = undefined;
    this.#panel.hidden = false;
    this.button.ariaExpanded = "true";
    this.#stage.keepControls("menu", true);
    this.#draw();
  }

  /** Other things that the same panel can offer, where somebody presses with the right button or rests a finger. */
  openItems(label: string, items: readonly MenuItem[]): void {
    const { look } = this.#stage;
    this.#shown = undefined;
    this.#panel.hidden = false;
    this.button.ariaExpanded = "false";
    this.#stage.keepControls("menu", true);
    this.#fill(
      label,
      items.map(({ label: name, icon, isOn, choose }) => {
        const role = isOn === undefined ? "menuitem" : "menuitemcheckbox";
        const attributes = {
          type: "button",
          class: "menu-item",
          role,
          "aria-checked": isOn === undefined ? undefined : String(isOn),
        };
        const mark = isOn ? [small(look.icon("check"))] : [];
        const item = make("button", attributes, small(look.icon(icon)), make("span", {}, name), ...mark);
        item.addEventListener("click", () => {
          this.close();
          choose();
        });
        return item;
      }),
    );
  }

  /** If the focus was in the menu, it goes back to the button. */
  close(takesFocus = true): void {
    if (!this.isOpen) return;
    const hadFocus = this.#panel.contains(document.activeElement);
    this.#panel.hidden = true;
    this.button.ariaExpanded = "false";
    this.#stage.keepControls("menu", false);
    if (takesFocus && hadFocus) this.button.focus({ preventScroll: true });
  }

  #draw(takesFocus = true): void {
    const focused = [...this.#panel.children].indexOf(document.activeElement as Element);
    const { texts } = this.#stage.look;
    if (this.#shown) this.#fill(this.#shown.title, this.#choices(this.#shown), takesFocus);
    else this.#fill(texts.settings, this.#list(), takesFocus);
    if (!takesFocus && focused >= 0) (this.#panel.children[focused] as HTMLElement | undefined)?.focus();
  }

  #fill(label: string, items: readonly HTMLElement[], takesFocus = true): void {
    this.#panel.ariaLabel = label;
    this.#panel.replaceChildren(...items);
    if (!takesFocus) return;
    items[0]?.focus({ preventScroll: true });
    // Show the chosen item: on phones the list is longer than the film is high
    const chosen = items.find(({ ariaChecked }) => ariaChecked === "true")?.getBoundingClientRect();
    const { top, height } = this.#panel.getBoundingClientRect();
    if (chosen) this.#panel.scrollTop += chosen.top - top - (height - chosen.height) / 2;
  }

  #list(): readonly HTMLElement[] {
    const { look } = this.#stage;
    return this.#entries
      .filter((entry) => entry.choices().length > 0)
      .map((entry) => {
        const item = make(
          "button",
          { type: "button", class: "menu-item", role: "menuitem", "aria-haspopup": "menu" },
          make("span", {}, entry.title),
          make("span", { class: "note" }, entry.value()),
          small(look.icon("caret-right")),
        );
        item.addEventListener("click", () => {
          this.#shown = entry;
          this.#draw();
        });
        return item;
      });
  }

  #choices(entry: Entry): readonly HTMLElement[] {
    const { look } = this.#stage;
    const back = make(
      "button",
      { type: "button", class: "menu-item", role: "menuitem" },
      small(look.icon("caret-left")),
      make("strong", {}, entry.title),
    );
    back.addEventListener("click", () => this.#back());
    const choices = entry.choices().map(({ label, note, isChosen, choose }) => {
      const item = make(
        "button",
        { type: "button", class: "menu-item", role: "menuitemradio", "aria-checked": String(isChosen) },
        make("span", {}, label),
        ...(note ? [make("span", { class: "note" }, note)] : []),
        ...(isChosen ? [small(look.icon("check"))] : []),
      );
      item.addEventListener("click", () => {
        choose();
        this.close();
      });
      return item;
    });
    return [back, ...choices];
  }

  #back(): void {
    this.#shown = undefined;
    this.#draw();
  }

  #key(event: KeyboardEvent): void {
    const items = [...this.#panel.children] as HTMLElement[];
    const place = items.indexOf(document.activeElement as HTMLElement);
    const steps: Readonly<Record<string, () => void>> = {
      ArrowDown: () => items[(place + 1) % items.length]?.focus(),
      ArrowUp: () => items.at(place - 1)?.focus(),
      Home: () => items[0]?.focus(),
      End: () => items.at(-1)?.focus(),
      ArrowLeft: () => this.#shown && this.#back(),
      Escape: () => this.close(),
      Tab: () => this.close(),
    };
    const step = steps[event.key];
    if (!step) return;
    // The page behind and the window around the player mustn't react to the same key
    event.stopPropagation();
    event.preventDefault();
    step();
  }
}

function small(icon: Element): Element {
  icon.classList.add("icon-small");
  return icon;
}

function speed({ video, look, stored }: Stage): Entry {
  const { texts } = look;
  const name = (rate: number) => (rate === 1 ? texts.normal : `${rate}×`);
  return {
    title: texts.speed,
    value: () => name(video.playbackRate),
    choices: () =>
      RATES.map((rate) => ({
        label: name(rate),
        isChosen: video.playbackRate === rate,
        choose: () => {
          video.playbackRate = video.defaultPlaybackRate = rate;
          stored.set("rate", String(rate));
        },
      })),
  };
}

function quality({ look }: Stage, resolutions: Resolutions): Entry {
  const { texts } = look;
  const name = ({ label }: Resolution) => (label === "0p" ? texts.audioOnly : label);
  const auto = () => resolutions.getAutoResolutionChosen();
  const noteOf = (one: Resolution) => {
    const played = one.id === AUTO ? auto() : undefined;
    return played && name(played);
  };
  return {
    title: texts.quality,
    value: () => {
      const chosen = resolutions.getSelected();
      return chosen ? [name(chosen), noteOf(chosen)].filter(Boolean).join(" ") : "";
    },
    choices: () =>
      resolutions.getResolutions().map((one) => ({
        label: name(one),
        note: noteOf(one),
        isChosen: one.selected,
        choose: () => resolutions.select({ id: one.id }),
      })),
  };
}

function subtitles({ video, look }: Stage): Entry {
  const { texts } = look;
  const tracks = () => [...video.textTracks].filter(({ kind }) => kind === "subtitles" || kind === "captions");
  const shown = () => tracks().find(({ mode }) => mode === "showing");
  const name = ({ label, language }: TextTrack) => label || language;
  const show = (chosen: TextTrack | undefined) => {
    for (const track of tracks()) track.mode = track === chosen ? "showing" : "disabled";
  };
  return {
    title: texts.subtitles,
    value: () => {
      const track = shown();
      return track ? name(track) : texts.off;
    },
    choices: () => {
      const all = tracks();
      if (all.length === 0) return [];
      const off = { label: texts.off, isChosen: !shown(), choose: () => show(undefined) };
      return [
        off,
        ...all.map((track) => ({ label: name(track), isChosen: track === shown(), choose: () => show(track) })),
      ];
    },
  };
}
