/** Figures for the curious, over the picture: how the video comes, in which quality, and how far ahead it is loaded. */
import type { HlsPlaybackTech } from "./engine";
import { iconButton, make } from "./look";
import type { NetworkInfo } from "./network-info";
import type { Stage } from "./stage";

export interface StatsOptions {
  readonly videoUUID: string;
  readonly videoIsLive: boolean;
  readonly p2pEnabled: boolean;
  readonly engine: Pick<HlsPlaybackTech, "currentLevel" | "latency">;
}

const REFRESH = 300;
const UNITS = ["B", "KB", "MB", "GB"] as const;

export class StatsCard {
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
    stage.on("p2pInfo", (info) => (this.#network = info));
  }

  show(): void {
    if (this.#stop) return;
    this.#card.hidden = false;
    this.#refresh();
    this.#stop = this.#stage.scope.interval(() => this.#refresh(), REFRESH);
    this.#card.focus({ preventScroll: true });
  }

  hide(): void {
    this.#stop?.();
    this.#stop = undefined;
    const hadFocus = this.#card.contains(document.activeElement);
    this.#card.hidden = true;
    if (hadFocus) this.#stage.el.focus({ preventScroll: true });
  }

  #refresh(): void {
    try {
      for (const [label, value] of Object.entries(this.#figures())) this.#write(label, value);
    } catch (error) {
      this.#stage.logger.log("Cannot update stats.", error);
      this.#stop?.();
      this.#stop = undefined;
    }
  }

  #write(label: string, text: string): void {
    let value = this.#values.get(label);
    if (!value) {
      value = make("dd");
      this.#values.set(label, value);
      this.#list.append(make("dt", {}, label), value);
    }
    if (value.textContent !== text) value.textContent = text;
    value.hidden = text === "";
    (value.previousElementSibling as HTMLElement).hidden = text === "";
  }

  #figures(): Readonly<Record<string, string>> {
    const { video, duration } = this.#stage;
    const { videoUUID, videoIsLive, p2pEnabled, engine } = this.#options;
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
      "Player mode": this.#network?.source ?? "HTTP",
      P2P: p2pEnabled && this.#network?.p2p.isOn ? "enabled" : "disabled",
      "Video UUID": videoUUID,
      "Viewport / Frames": `${width}x${height}*${devicePixelRatio.toFixed(2)} / ${droppedVideoFrames} dropped of ${totalVideoFrames}`,
      Resolution: level ? `${level.height}p${level.attrs["FRAME-RATE"] ?? ""}` : "",
      Volume: `${Math.round(video.volume * 100)}%${video.muted ? " (muted)" : ""}`,
      Codecs: codecs.some(Boolean) ? codecs.join(" / ") : "",
      ...this.#networkFigures(),
      "Buffer Progress": videoIsLive ? "" : `${(part * 100).toFixed(1)}% (${(part * duration).toFixed(1)}s)`,
      "Buffer State": ranges.map(([start, end]) => `[${secondsToTime(start)}, ${secondsToTime(end)}]`).join(" "),
      "Live Latency": videoIsLive ? secondsToTime(Math.round(latency)) : "",
    };
  }

  #networkFigures(): Readonly<Record<string, string>> {
    if (!this.#network) return {};
    const { http, p2p, source, bandwidthEstimate } = this.#network;
    const both = (name: keyof typeof http) => bytes(http[name] + p2p[name]);
    return {
      "Connection Speed": `${bytes(bandwidthEstimate)}/s`,
      "Network Activity": `${both("downloadSpeed")} ⇓ / ${both("uploadSpeed")} ⇑`,
      "Total Transfered": `${both("downloaded")} ⇓ / ${both("uploaded")} ⇑`,
      "Download Breakdown":
        source === "p2p-hls" ? `${bytes(http.downloaded)} from servers · ${bytes(p2p.downloaded)} from peers` : "",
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
