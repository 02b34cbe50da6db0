/**
 * Posts that people keep on their device, to have them without a connection: their words everywhere, in the phone's and the desktop's
 * application also pictures and videos. They belong to the device, not to an account. `sdk.localshares` for menus, feeds and films.
 */
import { codeOf, CodedError } from "../base/coded-error";
import type { OnDemand } from "../base/on-demand";
import type { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import { savesupported } from "../page/capabilities";
import { tell } from "../page/listeners";
import type { pShare } from "../payloads/shown-post";
import type { EmbedParameters, PlayableVideo } from "../player";
import { EmbedHttpClient } from "../player/credentials";
import { peertubeglobalcache, VideoFetcher } from "../player/video-records";
import { parselink } from "../base/peertube-link";
import { SAVED, SavedInBrowser } from "./saved-in-browser";
import type { Kept, SavedPlace, SavedPost } from "./saved-place";
import { urlextended } from "../base/server-address";

declare module "../frame/services" {
  interface PlatformSdk {
    readonly localshares: OnDemand<SavedPosts> & { readonly changed: SavedListeners };
  }
}

type App = Pick<Application, "deviceStorage" | "shell" | "zsdk"> & { readonly scope: Scope };

/** "cansave": nothing of it is here. */
export type SavedState = "saved" | "paused" | "saving" | "cansave";
/** Hear of each post whose state has changed. */
export type SavedListeners = Map<string, (txid: string, state: SavedState) => void>;

export interface SavingOptions {
  /** Its video, in the quality with this id. */
  readonly resolutionId?: number;
  /** With pictures, where the device keeps them. */
  readonly hasMedia?: boolean;
}

export class SavedPosts {
  readonly #app: App;
  readonly #changed: SavedListeners;
  /** Parts of videos that are here already, 0 to 1. */
  readonly #saving = new Map<string, number>();
  #kept = new Map<string, Kept>();
  #paused = new Map<string, number>();
  #place: Promise<SavedPlace> | undefined;
  #loading: Promise<void> | undefined;

  constructor(app: App, changed: SavedListeners) {
    this.#app = app;
    this.#changed = changed;
    // Another window may keep some, too
    app.scope.listen(window, "storage", ({ key }) => {
      if (key === null || key.startsWith(SAVED)) this.#loading = undefined;
    });
  }

  /** Reads what lies on the device. Never fails. */
  init(): Promise<void> {
    return (this.#loading ??= this.#load());
  }

  async #load(): Promise<void> {
    const { zsdk } = this.#app;
    try {
      const { kept, paused = new Map<string, number>() } = await (await this.#find()).list();
      this.#kept = new Map(kept.map((one) => [one.post.id, one]));
      this.#paused = new Map(paused);
      // The player doesn't have to ask a server for them
      for (const { video } of kept) if (video) peertubeglobalcache.set(video.details.uuid, video.details);
      zsdk.userInfo.insertFromResponseSmall(
        kept.map(({ post }) => post.user),
        true,
      );
    } catch (error) {
      reportError(error);
    }
  }

  #find(): Promise<SavedPlace> {
    return (this.#place ??= findPlace(this.#app).catch((error: unknown) => {
      this.#place = undefined;
      throw error;
    }));
  }

  async status(txid: string): Promise<SavedState> {
    await this.init();
    if (this.#saving.has(txid)) return "saving";
    if (this.#paused.has(txid)) return "paused";
    return this.#kept.has(txid) ? "saved" : "cansave";
  }

  async getShareIds(): Promise<readonly string[]> {
    await this.init();
    return [...this.#kept.keys()];
  }

  async getShare(txid: string): Promise<SavedPost | undefined> {
    await this.init();
    return this.#kept.get(txid)?.post;
  }

  /** What the player needs for a video that lies here; nothing for all others. */
  async film(uuid: string): Promise<Pick<EmbedParameters, "localVideo" | "segmentLoading"> | undefined> {
    await this.init();
    const kept = [...this.#kept.values()].find(({ video }) => video?.details.uuid === uuid);
    if (!kept?.video) return undefined;
    const { src, details } = kept.video;
    peertubeglobalcache.set(uuid, details);
    if (src) return { localVideo: { src, ...(details.previewPath && { poster: details.previewPath }) } };
    const segmentLoading = (await this.#find()).loadingFor?.(kept.post.id);
    return segmentLoading && { segmentLoading };
  }

  /** What its server says of a post's video, with its qualities. */
  async details({ url }: Pick<pShare, "url">): Promise<PlayableVideo> {
    const { host, id } = parselink(url);
    const { current } = urlextended(host);
    const video = await new VideoFetcher(new EmbedHttpClient()).loadVideoCache(id, current, this.#app.scope.signal);
    return { ...video, from: video.from ?? host };
  }

  /** Fails with "paused" when the person has stopped it, and with "storage" where there is no room. */
  async saveShare(post: pShare, { resolutionId, hasMedia = true }: SavingOptions = {}): Promise<void> {
    await this.init();
    const { txid } = post;
    if (this.#saving.has(txid)) throw new CodedError("saving");
    if (this.#kept.has(txid)) throw new CodedError("Saved");
    this.#saving.set(txid, 0);
    this.#tell(txid);
    const quality = resolutionId ?? this.#paused.get(txid);
    const place = await this.#find();
    try {
      await this.#write(place, post, quality, hasMedia);
      this.#paused.delete(txid);
      this.#loading = undefined;
      await this.init();
    } catch (error) {
      this.#paused.delete(txid);
      if (codeOf(error) === "paused") this.#paused.set(txid, quality ?? 0);
      // A part that can't go on is of no use
      else if (!place.pause) await place.delete(txid).catch(() => {});
      throw error;
    } finally {
      this.#saving.delete(txid);
      this.#tell(txid);
    }
  }

  async #write(place: SavedPlace, post: pShare, quality: number | undefined, hasMedia: boolean): Promise<void> {
    const { zsdk } = this.#app;
    const { txid, address, images, lastComment } = post;
    await zsdk.userInfo.load(address, true).catch(() => {});
    const author = zsdk.userInfo.get(address);
    if (!author) throw new CodedError("user");
    const comment = lastComment ? zsdk.comment.get(lastComment) : undefined;
    const share = { ...post.export(), ...(comment && { lastComment: comment.export() }) };
    const saved = { id: txid, share, user: author.export(), timestamp: new Date().toISOString() };
    await place.write(saved);
    if (!hasMedia) return;
    if (post.itisvideo() && quality !== undefined && place.writeVideo) {
      const progress = (done: number) => this.#saving.set(txid, done);
      if (!(await place.writeVideo(saved, await this.details(post), quality, progress))) throw new CodedError("paused");
    } else if (images.length > 0 && place.writeImages) {
      const here = await place.writeImages(saved, images);
      if (here.length > 0) await place.write({ ...saved, share: { ...share, i: here } });
    }
  }

  /** The part of a post's video that is here, 0 to 1; nothing while none is on its way. */
  async videoDlProgress(txid: string): Promise<number | undefined> {
    return this.#saving.get(txid);
  }

  /** Whether videos can stop half way and go on later. */
  async canPause(): Promise<boolean> {
    return (await this.#find()).pause !== undefined;
  }

  async pause(txid: string): Promise<void> {
    await (await this.#find()).pause?.(txid);
  }

  async deleteShare(txid: string): Promise<void> {
    await (await this.#find()).delete(txid);
    this.#kept.delete(txid);
    this.#paused.delete(txid);
    this.#tell(txid);
  }

  /** Fails when one of them couldn't be deleted. */
  async deleteAll(): Promise<void> {
    await Promise.all((await this.getShareIds()).map((txid) => this.deleteShare(txid)));
  }

  #tell(txid: string): void {
    void this.status(txid).then((state) => tell(this.#changed, txid, state));
  }
}

async function findPlace({ deviceStorage, shell }: App): Promise<SavedPlace> {
  const { kind, channels, plugins } = shell;
  if (savesupported(shell) && kind === "desktop" && channels?.ask)
    return new (await import("./saved-on-desktop")).SavedOnDesktop(channels);
  if (savesupported(shell) && plugins.ownFiles)
    return new (await import("./saved-on-phone")).SavedOnPhone(plugins.ownFiles);
  return new SavedInBrowser(deviceStorage);
}
