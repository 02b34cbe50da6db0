/** What the player gets from outside to be seen: words in the reader's language, icons, and a store for what viewers choose. */

export interface PlayerTexts {
  /** Of the player as a whole, for those who don't see it. */
  name: string;
  play: string;
  pause: string;
  mute: string;
  unmute: string;
  volume: string;
  position: string;
  settings: string;
  speed: string;
  normal: string;
  quality: string;
  auto: string;
  audioOnly: string;
  subtitles: string;
  off: string;
  smallWindow: string;
  fullScreen: string;
  leaveFullScreen: string;
  back: string;
  on: string;
  loading: string;
  live: string;
  loop: string;
  stats: string;
  closeStats: string;
  statsMode: string;
  statsP2p: string;
  statsEnabled: string;
  statsDisabled: string;
  statsUuid: string;
  statsViewport: string;
  statsResolution: string;
  statsMuted: string;
  statsCodecs: string;
  statsSpeed: string;
  statsActivity: string;
  statsTotal: string;
  statsBreakdown: string;
  statsFromServers: string;
  statsFromPeers: string;
  statsBuffered: string;
  statsRanges: string;
  statsLatency: string;
  peers: string;
  sorry: string;
  missing: string;
  unreachable: string;
  broken: string;
  videoProcessed: string;
  audioProcessed: string;
  liveWaits: string;
  unavailable: string;
  close: string;
  again: string;
  menu: string;
}

export type PlayerIcon =
  | ("play-fill" | "pause-fill" | "play" | "pause" | "speaker-high" | "speaker-slash" | "gear-six" | "x")
  | ("picture-in-picture" | "corners-out" | "corners-in" | "caret-left" | "caret-right" | "check")
  | ("rewind" | "fast-forward" | "warning-circle" | "broadcast" | "repeat" | "info" | "users");

export interface PlayerLook {
  readonly texts: Readonly<PlayerTexts>;
  /** "20 seconds". */
  readonly seconds: (count: number) => string;
  /** Of frames: "2 dropped of 600". */
  readonly dropped: (dropped: number, total: number) => string;
  /** A new one at each call. */
  readonly icon: (name: PlayerIcon) => Element;
}

type Attributes = Readonly<Record<string, string | number | boolean | undefined>>;

/** An element of the page. Children that are words stay words, whoever has written them. */
export function make<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  attributes: Attributes = {},
  ...children: readonly (Node | string)[]
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  for (const [name, value] of Object.entries(attributes)) {
    if (value === undefined || value === false) continue;
    element.setAttribute(name, value === true ? "" : String(value));
  }
  element.append(...children);
  return element;
}

/** A round button that shows an icon and says in words what it does. */
export function iconButton(look: PlayerLook, icon: PlayerIcon, label: string, press: () => void): HTMLButtonElement {
  const button = make("button", { type: "button", class: "icon-button", "aria-label": label }, look.icon(icon));
  button.addEventListener("click", press);
  return button;
}

/** The button now does something else. */
export function relabel(look: PlayerLook, button: HTMLElement, icon: PlayerIcon, label: string): void {
  if (button.ariaLabel === label) return;
  button.ariaLabel = label;
  button.replaceChildren(look.icon(icon));
}

/** "3:42", "1:03:42". */
export function clock(seconds: number): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  const [hours, minutes, rest] = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60];
  const two = (number: number) => String(number).padStart(2, "0");
  return hours > 0 ? `${hours}:${two(minutes)}:${two(rest)}` : `${minutes}:${two(rest)}`;
}
