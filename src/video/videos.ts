/** What is known of linked videos. Cards and feeds ask at once, so this comes with the start; the rest is in `video-information.ts`. */
import type { OnDemand } from "../base/on-demand";
import type { VideoLink } from "../base/video-link";
import type { Application } from "../frame/application";
import type { VideoRecord } from "../net/wire/records";
import type { VideoInformation } from "./video-information";

declare module "../frame/services" {
  interface PlatformSdk {
    readonly videos: Videos & OnDemand<VideoInformation>;
  }
}

export interface KnownVideo {
  readonly meta: Partial<VideoLink>;
  readonly link: string;
  /** Nothing when nobody could tell. */
  readonly data?: VideoData;
}

export interface VideoData {
  /** The preview's address. */
  readonly image?: string;
  readonly thumbnail?: string;
  readonly views: number;
  readonly viewers?: number;
  readonly duration?: number;
  readonly isLive?: boolean;
  readonly aspectRatio?: number;
  /** The server knows the video. */
  readonly isCorrect?: boolean;
  readonly original?: VideoRecord;
}

const VOLUME = "ts_videovolume_2";

export class Videos {
  readonly #app: Pick<Application, "api" | "deviceStorage" | "mobileview" | "shell">;
  /** By link, and by the video's id. */
  readonly storage = new Map<string, KnownVideo>();
  /** Servers that keep videos whose own server is gone. */
  archivedServers: readonly string[] = [];
  #volume: number | undefined;

  constructor(app: Pick<Application, "api" | "deviceStorage" | "mobileview" | "shell">) {
    this.#app = app;
  }

  /** 0 to 1. Browsers on phones start silent. */
  get volume(): number {
    const { deviceStorage, mobileview, shell } = this.#app;
    const first = mobileview && shell.kind === "web" ? 0 : 1;
    return (this.#volume ??= Number(deviceStorage.getItem(VOLUME) ?? first) || 0);
  }

  set volume(volume: number) {
    this.#volume = volume;
  }

  /** Silence isn't stored: the next visit begins with sound. */
  save(): void {
    this.#app.deviceStorage.setItem(VOLUME, String(this.volume || 1));
  }

  setArchivedVideoServers(hosts: readonly string[]): void {
    this.archivedServers = hosts;
  }

  /** Whether a video of ours can be played by now: its server has fetched it and made it smaller. */
  readonly ready = async (link: string): Promise<boolean> => {
    const { [link]: video } = await this.#app.api.fetch("peertube/videos", { urls: [link], update: true });
    return video !== undefined && "state" in video && ![2, 3].includes(video.state.id);
  };

  clear(): void {
    this.storage.clear();
  }
}
