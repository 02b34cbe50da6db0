/** Figures for the curious, over the picture: how the video comes, in which quality, and how far ahead it is loaded. */
import type { HlsPlaybackTech } from "./engine";
import { iconButton, make, type PlayerTexts } from "./look";
import type { NetworkInfo } from "./network-info";
import type { Stage } from "./stage";

export interface StatsOptions {
  readonly videoUUID: string;
  readonly videoIsLive: boolean;
  readonly p2pEnabled: boolean;
  readonly engine: Pick<HlsPlaybackTech, "currentLevel" | "latency">;
}

/** By the names of their labels, in the card's order. An empty one isn't shown. */
type Figures = Readonly<Partial<Record<keyof PlayerTexts, string>>>;

const REFRESH = 300;
const UNITS = ["B", "KB", "MB", "GB"] as const;

export class StatsCard {
  /** For the control bar: says whether pieces are shared with other viewers, and opens the card. */
  readonly button: HTMLButtonElement;
  readonly #stage: Stage;
  readonly #options: StatsOptions;
  readonly #card: HTMLElement;
  readonly #values = new Map<string, HTMLElement>();
  readonly #list = make("dl");
  #network: NetworkInfo | undefined;
  #stop: (() => void) | undefined;

  constructor(stage: Stage, options: StatsOptions) {
    this.#stage = stage;
    this.#options = options;
    const { texts } = stage.look;
    const close = iconButton(stage.look, "x", texts.closeStats, () => this.hide());
    const attributes = { class: "player-stats", tabindex: 0, role: "region", "aria-label": texts.stats, hidden: true };
    this.#card = make("div", attributes, this.#list, close);
    stage.el.append(this.#card);
    this.button = iconButton(stage.look, "users", texts.peers, () => (this.#card.hidden ? this.show() : this.hide()));
    this.button.classList.add("player-peers");
    this.button.ariaExpanded = "false";
    stage.on("p2pInfo", (info) => {
      this.#network = info;
      this.#showSharing();
    });
    this.#showSharing();
  }

  show(): void {
    if (this.#stop) return;
    this.#card.hidden = false;
    this.button.ariaExpanded = "true";
    this.#refresh();
    this.#stop = this.#stage.scope.interval(() => this.#refresh(), REFRESH);
    this.#card.focus({ preventScroll: true });
  }

  hide(): void {
    this.#stop?.();
    this.#stop = undefined;
    const hadFocus = this.#card.contains(document.activeElement);
    this.#card.hidden = true;
    this.button.ariaExpanded = "false";
    if (hadFocus) this.#stage.el.focus({ preventScroll: true });
  }

  get #isSharing(): boolean {
    return this.#options.p2pEnabled && this.#network?.p2p.isOn === true;
  }

  get #sharing(): string {
    const { texts } = this.#stage.look;
    return this.#isSharing ? texts.statsEnabled : texts.statsDisabled;
  }

  #showSharing(): void {
    const title = `${this.#stage.look.texts.statsP2p}: ${this.#sharing}`;
    if (this.button.title === title) return;
    this.button.title = title;
    this.button.toggleAttribute("data-on", this.#isSharing);
  }

  #refresh(): void {
    try {
      for (const [label, value] of Object.entries(this.#figures())) this.#write(label as keyof Figures, value);
    } catch (error) {
      this.#stage.logger.log("Cannot update stats.", error);
      this.#stop?.();
      this.#stop = undefined;
    }
  }

  #write(label: keyof Figures, text: string): void {
    let value = this.#values.get(label);
    if (!value) {
      value = make("dd");
      this.#values.set(label, value);
      this.#list.append(make("dt", {}, this.#stage.look.texts[label]), value);
    }
    if (value.textContent !== text) value.textContent = text;
    value.hidden = text === "";
    (value.previousElementSibling as HTMLElement).hidden = text === "";
  }

  #figures(): Figures {
    const { video, duration, look } = this.#stage;
    const { videoUUID, videoIsLive, engine } = this.#options;
    const { currentLevel: level, latency } = engine;
    const { droppedVideoFrames, totalVideoFrames } = video.getVideoPlaybackQuality();
    const page = document.documentElement;
    const [width, height] = [Math.max(page.clientWidth, innerWidth), Math.max(page.clientHeight, innerHeight)];
    const ranges = Array.from(
      { length: video.buffered.length },
      (_, index) => [video.buffered.start(index), video.buffered.end(index)] as const,
    );
    const buffered = ranges.reduce((sum, [start, end]) => sum + end - start, 0);
    const part = duration > 0 && Number.isFinite(duration) ? buffered / duration : 0;
    const codecs = [level?.videoCodec ?? "", level?.audioCodec ?? ""];
    return {
      statsMode: this.#network?.source ?? "HTTP",
      statsP2p: this.#sharing,
      statsUuid: videoUUID,
      statsViewport: `${width}x${height}*${devicePixelRatio.toFixed(2)} / ${look.dropped(droppedVideoFrames, totalVideoFrames)}`,
      statsResolution: level ? `${level.height}p${level.attrs["FRAME-RATE"] ?? ""}` : "",
      volume: `${Math.round(video.volume * 100)}%${video.muted ? ` (${look.texts.statsMuted})` : ""}`,
      statsCodecs: codecs.some(Boolean) ? codecs.join(" / ") : "",
      ...this.#networkFigures(),
      statsBuffered: videoIsLive ? "" : `${(part * 100).toFixed(1)}% (${(part * duration).toFixed(1)}s)`,
      statsRanges: ranges.map(([start, end]) => `[${secondsToTime(start)}, ${secondsToTime(end)}]`).join(" "),
      statsLatency: videoIsLive ? secondsToTime(Math.round(latency)) : "",
    };
  }

  #networkFigures(): Figures {
    if (!this.#network) return { statsSpeed: "", statsActivity: "", statsTotal: "", statsBreakdown: "" };
    const { texts } = this.#stage.look;
    const { http, p2p, source, bandwidthEstimate } = this.#network;
    const both = (name: keyof typeof http) => bytes(http[name] + p2p[name]);
    return {
      statsSpeed: `${bytes(bandwidthEstimate)}/s`,
      statsActivity: `${both("downloadSpeed")} ⇓ / ${both("uploadSpeed")} ⇑`,
      statsTotal: `${both("downloaded")} ⇓ / ${both("uploaded")} ⇑`,
      statsBreakdown:
        source === "p2p-hls"
          ? `${bytes(http.downloaded)} ${texts.statsFromServers} · ${bytes(p2p.downloaded)} ${texts.statsFromPeers}`
          : "",
    };
  }
}

function bytes(count: number): string {
  const unit = count < 1 ? 0 : Math.min(UNITS.length - 1, Math.floor(Math.log10(count) / 3));
  return `${Number((count / 1000 ** unit).toFixed(unit > 1 ? 1 : 0))} ${UNITS[unit]}`;
}

/** "1h2m5s", without the parts that are 0. */
export function secondsToTime(seconds: number): string {
  const whole = Math.floor(seconds);
  if (whole === 0) return "0s";
  const parts = [
    [Math.floor(whole / 3600), "h"],
    [Math.floor(whole / 60) % 60, "m"],
    [whole % 60, "s"],
  ] as const;
  return parts.map(([count, unit]) => (count > 0 ? `${count}${unit}` : "")).join("");
}
