/**
 * Posts that people keep on their device, to have them without a connection: their words everywhere, in the phone's and the desktop's
 * application also pictures and videos. They belong to the device, not to an account. `sdk.localshares` for menus, feeds and films.
 */
import { CodedError } from "../base/coded-error";
import type { OnDemand } from "../base/on-demand";
import type { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import { savesupported } from "../page/capabilities";
import { tell } from "../page/listeners";
import type { VideoRecord } from "../net/wire/records";
import { text, texts } from "../payloads/reading";
import type { pShare } from "../payloads/shown-post";
import type { EmbedParameters, PlayableVideo } from "../player";
import { EmbedHttpClient } from "../player/credentials";
import { peertubeglobalcache, VideoFetcher } from "../player/video-records";
import { parselink } from "../base/peertube-link";
import { SAVED, SavedInBrowser } from "./saved-in-browser";
import type { SavedPieces, SavedPlace, SavedPost, SavedVideo } from "./saved-place";
import { urlextended } from "../base/server-address";
import { pictureAddress, savedPictures } from "../ui/pictures";

declare module "../frame/services" {
  interface PlatformSdk {
    readonly localshares: OnDemand<SavedPosts> & { readonly changed: SavedListeners };
  }
}

type App = Pick<Application, "api" | "deviceStorage" | "shell" | "zsdk"> & { readonly scope: Scope };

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
  /** Videos that somebody has stopped before their download began. */
  readonly #stopped = new Set<string>();
  #kept = new Set<string>();
  /** Videos that have stopped half way, with their qualities. */
  #paused = new Map<string, number>();
  #place: Promise<SavedPlace> | undefined;
  #loading: Promise<void> | undefined;
  #read: Promise<readonly (SavedVideo | readonly never[])[]> | undefined;

  constructor(app: App, changed: SavedListeners) {
    this.#app = app;
    this.#changed = changed;
    // Another window may keep some, too
    app.scope.listen(window, "storage", ({ key }) => {
      if (key === null || key.startsWith(SAVED)) this.#loading = undefined;
    });
  }

  /** Learns what lies on the device. Never fails. */
  init(): Promise<void> {
    return (this.#loading ??= this.#load());
  }

  async #load(): Promise<void> {
    try {
      const { saved, paused } = await (await this.#find()).list();
      this.#kept = new Set(saved);
      this.#paused = new Map(paused);
    } catch (error) {
      // Who asks next may hear more
      this.#loading = undefined;
      reportError(error);
    }
  }

  #loadAgain(): Promise<void> {
    this.#loading = this.#read = undefined;
    return this.init();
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
    return [...this.#kept];
  }

  /** Its author is known from now on, and what cards show of its video and its pictures. These have their addresses, as in every post. */
  async getShare(txid: string): Promise<SavedPost | undefined> {
    const { share, userInfo } = this.#app.zsdk;
    const place = await this.#find();
    const post = await place.read(txid).catch(() => undefined);
    if (!post) return undefined;
    userInfo.insertFromResponseSmall([post.user], true);
    const link = text(post.share["u"]);
    const { id } = parselink(link);
    const video = id ? await place.readVideo?.(txid, id).catch(() => undefined) : undefined;
    // Without a connection its server can't show the picture
    const previewPath = video?.details.previewPath;
    if (previewPath?.startsWith("data:"))
      share.videos.set(link, { ...(video?.details as unknown as VideoRecord), ...share.videos.get(link), previewPath });
    const { addresses } = post;
    if (!addresses) return post;
    const here = texts(post.share["i"]);
    for (const [index, address] of addresses.entries())
      if (here[index]?.startsWith("data:")) savedPictures.set(address, here[index]);
    return { ...post, share: { ...post.share, i: addresses } };
  }

  /** What the player needs for a post's video that lies here; nothing for all others. */
  async film(txid: string, uuid: string): Promise<Pick<EmbedParameters, "localVideo" | "segmentLoading"> | undefined> {
    const place = await this.#find();
    const video = await place.readVideo?.(txid, uuid);
    if (!video) return undefined;
    const { src, details } = video;
    // The player doesn't have to ask a server for it
    peertubeglobalcache.set(uuid, details);
    if (src) return { localVideo: { src, ...(details.previewPath && { poster: details.previewPath }) } };
    const segmentLoading = place.loadingFor?.(txid);
    return segmentLoading && { segmentLoading };
  }

  /** All that lie here, read once until one comes or goes. */
  async #videos(): Promise<readonly SavedVideo[]> {
    await this.init();
    const place = await this.#find();
    const read = async (txid: string) => (await place.readVideo?.(txid).catch(() => undefined)) ?? [];
    return (await (this.#read ??= Promise.all([...this.#kept].map(read)))).flat();
  }

  async getVideo(uuid: string): Promise<SavedVideo | undefined> {
    return (await this.#videos()).find(({ details }) => details.uuid === uuid);
  }

  /** Those whose pieces other viewers can get. */
  async getAllVideos(): Promise<readonly SavedPieces[]> {
    return (await this.#videos()).flatMap(({ pieces }) => pieces ?? []);
  }

  async getByMasterSwarmId(masterSwarmId: string): Promise<SavedPieces | undefined> {
    return (await this.getAllVideos()).find((pieces) => pieces.masterSwarmId === masterSwarmId);
  }

  async getSegment(dir: string, name: string): Promise<Uint8Array<ArrayBuffer> | undefined> {
    return (await this.#find()).readPiece?.(dir, name);
  }

  /** Bytes, as far as the device tells them. */
  async getTotalSize(): Promise<number> {
    return (await this.#videos()).reduce((sum, { size = 0 }) => sum + size, 0);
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
    const place = await this.#find();
    try {
      // Whoever wants only the words doesn't want the half of the video either
      if (resolutionId === undefined && this.#paused.has(txid)) await place.delete(txid);
      await this.#write(place, post, resolutionId, hasMedia);
    } catch (error) {
      // A part that can't go on is of no use
      if (!place.pause) await place.delete(txid).catch(() => {});
      throw error;
    } finally {
      await this.#loadAgain();
      this.#saving.delete(txid);
      this.#stopped.delete(txid);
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
    let here = images;
    if (hasMedia && post.itisvideo() && quality !== undefined && place.writeVideo) {
      const progress = (done: number) => this.#saving.set(txid, done);
      const video = await this.details(post);
      if (this.#stopped.has(txid) || !(await place.writeVideo(txid, video, quality, progress)))
        throw new CodedError("paused");
    } else if (hasMedia && images.length > 0 && place.writeImages) {
      // What was here before is gone
      for (const image of images) savedPictures.delete(image);
      here = await place.writeImages(
        txid,
        images.map((image) => pictureAddress(image) || image),
      );
    }
    // From now on it counts as saved
    const timestamp = new Date().toISOString();
    const addresses = here === images ? undefined : images;
    await place.write({
      id: txid,
      share: { ...share, i: here },
      ...(addresses && { addresses }),
      user: author.export(),
      timestamp,
    });
  }

  /** The part of a post's video that is here, 0 to 1; nothing while none is on its way. */
  async videoDlProgress(txid: string): Promise<number | undefined> {
    return this.#saving.get(txid);
  }

  /** The quality of a video that has stopped half way: it can go on in no other. */
  async pausedQuality(txid: string): Promise<number | undefined> {
    await this.init();
    return this.#paused.get(txid);
  }

  /** Whether videos can stop half way and go on later. */
  async canPause(): Promise<boolean> {
    return (await this.#find()).pause !== undefined;
  }

  async pause(txid: string): Promise<void> {
    if (this.#saving.has(txid)) this.#stopped.add(txid);
    await (await this.#find()).pause?.(txid);
  }

  /** Takes a pause back while the piece before it is still coming. False when nothing of the post is on its way. */
  async goOn(txid: string): Promise<boolean> {
    if (!this.#saving.has(txid)) return false;
    this.#stopped.delete(txid);
    await (await this.#find()).goOn?.(txid);
    return true;
  }

  async deleteShare(txid: string): Promise<void> {
    await (await this.#find()).delete(txid);
    this.#kept.delete(txid);
    this.#paused.delete(txid);
    this.#read = undefined;
    this.#tell(txid);
  }

  /** Also what has come only in part. Fails when one of them couldn't be deleted. */
  async deleteAll(): Promise<void> {
    await this.#loadAgain();
    await Promise.all([...this.#kept, ...this.#paused.keys()].map((txid) => this.deleteShare(txid)));
  }

  #tell(txid: string): void {
    void this.status(txid).then((state) => tell(this.#changed, txid, state));
  }
}

async function findPlace({ api, deviceStorage, shell }: App): Promise<SavedPlace> {
  const { kind, channels, plugins } = shell;
  if (savesupported(shell) && kind === "desktop" && channels?.ask)
    return new (await import("./saved-on-desktop")).SavedOnDesktop(channels, api);
  if (savesupported(shell) && plugins.ownFiles)
    return new (await import("./saved-on-phone")).SavedOnPhone(plugins.ownFiles);
  return new SavedInBrowser(deviceStorage);
}
