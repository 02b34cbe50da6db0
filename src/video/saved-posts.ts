/**
 * Posts that people keep on their device, to have them without a connection: their words everywhere, in the phone's and the desktop's
 * application also pictures and videos. They belong to the device, not to an account. `sdk.localshares` for menus, feeds and films.
 */
import { CodedError, codeOf } from "../base/coded-error";
import type { OnDemand } from "../base/on-demand";
import type { Scope } from "../base/scope";
import { allowedPicture } from "../cards/allowed-picture";
import type { Application } from "../frame/application";
import { savesupported } from "../page/capabilities";
import { tell } from "../page/listeners";
import type { VideoRecord } from "../net/wire/records";
import { articleDecode, picturesIn, withTexts, type ArticleBlock } from "../payloads/article-document";
import { blocksOf } from "../payloads/article-text";
import { isRecorded } from "../payloads/post-kinds";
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

/** A key that is written and removed at once, so that other tabs hear of a change. */
const CHANGED = `${SAVED}-`;
/** What systems say when a file can't be read or written. */
const OF_DISKS = /^E[A-Z]{3,}$/;

type App = Pick<Application, "api" | "deviceStorage" | "shell" | "zsdk"> & { readonly scope: Scope };

/** "cansave": nothing of it is here. */
export type SavedState = "saved" | "paused" | "saving" | "cansave";
/** Listeners that are told of each post whose state has changed. */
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
  /** Posts that are being saved, with the part of their video that is here, 0 to 1. */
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
    // Other tabs save and delete posts, too
    app.scope.listen(window, "storage", ({ key }) => {
      if (key === null || key.startsWith(SAVED)) void this.#followOthers();
    });
  }

  /** Learns what lies on the device. Never fails: what was known before still holds. */
  init(): Promise<void> {
    return this.#list().catch(reportError);
  }

  /** Fails with "disk". */
  #list(): Promise<void> {
    return (this.#loading ??= this.#load().catch((cause: unknown) => {
      // The next call tries again
      this.#loading = undefined;
      throw new CodedError("disk", { cause });
    }));
  }

  async #load(): Promise<void> {
    const { saved, paused } = await (await this.#find()).list();
    this.#kept = new Set(saved);
    this.#paused = new Map(paused);
  }

  #loadAgain(): Promise<void> {
    this.#loading = this.#read = undefined;
    return this.#list();
  }

  /** Tells feeds and menus what another tab has saved and deleted. */
  async #followOthers(): Promise<void> {
    if (!this.#loading) return;
    await this.init();
    const before = new Map(this.#known.map((txid) => [txid, this.#stateOf(txid)]));
    await this.#loadAgain().catch(reportError);
    for (const txid of new Set([...before.keys(), ...this.#known])) {
      const state = this.#stateOf(txid);
      if (state !== (before.get(txid) ?? "cansave")) tell(this.#changed, txid, state);
    }
  }

  /** Tells other tabs and windows. In browsers they hear of it anyway, but on the desktop posts are files. */
  #tellOthers(txid: string): void {
    const { deviceStorage } = this.#app;
    deviceStorage.setItem(CHANGED, txid);
    deviceStorage.removeItem(CHANGED);
  }

  get #known(): readonly string[] {
    return [...this.#kept, ...this.#paused.keys()];
  }

  #stateOf(txid: string): SavedState {
    if (this.#saving.has(txid)) return "saving";
    if (this.#paused.has(txid)) return "paused";
    return this.#kept.has(txid) ? "saved" : "cansave";
  }

  #find(): Promise<SavedPlace> {
    return (this.#place ??= findPlace(this.#app).catch((error: unknown) => {
      this.#place = undefined;
      throw error;
    }));
  }

  async status(txid: string): Promise<SavedState> {
    await this.init();
    return this.#stateOf(txid);
  }

  /** Fails with "disk" when the device can't say which there are. */
  async getShareIds(): Promise<readonly string[]> {
    await this.#list();
    return [...this.#kept];
  }

  /**
   * Reads a saved post, and puts its author, its pictures and its video's preview where cards find them. As in every
   * post, the pictures have the addresses that they have on the network.
   */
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
    if (previewPath?.startsWith("data:")) {
      savedPictures.set(previewPath, previewPath);
      share.videos.set(link, { ...(video?.details as unknown as VideoRecord), ...share.videos.get(link), previewPath });
    }
    const { addresses, own } = post;
    if (!addresses) return post;
    const here = texts(post.share["i"]);
    for (const [index, address] of addresses.entries())
      // A picture that the post itself holds isn't taken: `savedPictures` may also show what is too dangerous in posts
      if (here[index]?.startsWith("data:") && !/^data:/i.test(address)) savedPictures.set(address, here[index]);
    return { ...post, share: { ...post.share, i: addresses.slice(0, own) } };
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
    const video = await new VideoFetcher(new EmbedHttpClient()).loadVideoTotal(id, current, this.#app.scope.signal);
    return { ...video, from: video.from ?? host };
  }

  /** Fails with "paused" when the person has stopped it, with "storage" where there is no room, and with "disk" where nothing can be written. */
  async saveShare(post: pShare, { resolutionId, hasMedia = true }: SavingOptions = {}): Promise<void> {
    await this.init();
    const { txid } = post;
    if (this.#saving.has(txid)) throw new CodedError("saving");
    if (this.#kept.has(txid)) throw new CodedError("Saved");
    this.#saving.set(txid, 0);
    this.#tell(txid);
    const place = await this.#find();
    try {
      // Half of a video goes when only the words are wanted now
      if (resolutionId === undefined && this.#paused.has(txid)) await place.delete(txid);
      await this.#write(place, post, resolutionId, hasMedia);
    } catch (error) {
      // Deletes the part that is here, but for half of a video that can go on later, and for a post that another tab or
      // window has saved as a whole
      const isLost = (!place.pause || resolutionId === undefined) && !(await this.#isKept(txid));
      if (isLost) await place.delete(txid).catch(() => {});
      throw OF_DISKS.test(String(codeOf(error))) ? new CodedError("disk", { cause: error }) : error;
    } finally {
      await this.#loadAgain().catch(reportError);
      this.#saving.delete(txid);
      this.#stopped.delete(txid);
      this.#tell(txid);
      this.#tellOthers(txid);
    }
  }

  async #write(place: SavedPlace, post: pShare, quality: number | undefined, hasMedia: boolean): Promise<void> {
    const { zsdk } = this.#app;
    const { txid, address, lastComment } = post;
    await zsdk.userInfo.load(address, true).catch(() => {});
    const author = zsdk.userInfo.get(address);
    if (!author) throw new CodedError("user");
    const comment = lastComment ? zsdk.comment.get(lastComment) : undefined;
    const share = { ...post.export(), ...(comment && { lastComment: comment.export() }) };
    const images = [...post.images, ...picturesInside(post)];
    let here: readonly string[] = images;
    if (quality !== undefined) {
      if (!isRecorded(post) || !place.writeVideo) throw new CodedError("todo");
      const progress = (done: number) => this.#saving.set(txid, done);
      const video = await this.details(post);
      if (this.#stopped.has(txid) || !(await place.writeVideo(txid, video, quality, progress)))
        throw new CodedError("paused");
    } else if (hasMedia && images.length > 0 && place.writeImages) {
      // An earlier copy of these pictures is gone
      for (const image of images) savedPictures.delete(image);
      const wanted = images.map((image) => pictureAddress(image) || image);
      here = await place.writeImages(txid, wanted);
      // Some pictures may be gone for good, and the words are worth having without them. But without a connection none
      // would come, so nothing is saved then
      if (here.some((image, index) => image === wanted[index]) && !(await this.#isConnected()))
        throw new CodedError("network");
    }
    // With this the post counts as saved
    const timestamp = new Date().toISOString();
    const addresses = here === images ? undefined : images;
    await place.write({
      id: txid,
      share: { ...share, i: addresses ? here : post.images },
      ...(addresses && { addresses, own: post.images.length }),
      user: author.export(),
      timestamp,
    });
  }

  /** Whether somebody answers a question that no proxy can answer by itself. */
  #isConnected(): Promise<boolean> {
    return this.#app.api.rpc("getnodeinfo", [], { rpc: { updateRPCCache: true } }).then(
      () => true,
      () => false,
    );
  }

  async #isKept(txid: string): Promise<boolean> {
    await this.#loadAgain().catch(() => {});
    return this.#kept.has(txid);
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
    const place = await this.#find();
    await place.delete(txid).catch((cause: unknown) => {
      throw new CodedError("disk", { cause });
    });
    this.#kept.delete(txid);
    this.#paused.delete(txid);
    this.#read = undefined;
    this.#tell(txid);
    this.#tellOthers(txid);
  }

  /** Also what has come only in part. Fails when one of them couldn't be deleted. */
  async deleteAll(): Promise<void> {
    await this.#loadAgain();
    await Promise.all(this.#known.map((txid) => this.deleteShare(txid)));
  }

  #tell(txid: string): void {
    void this.status(txid).then((state) => tell(this.#changed, txid, state));
  }
}

/** The pictures inside an article, but for those from hosts whose pictures aren't loaded by themselves. */
function picturesInside(post: pShare): readonly string[] {
  if (!post.itisarticle()) return [];
  try {
    const blocks = blocksOf(post.message) as readonly ArticleBlock[] | undefined;
    const all = new Set(picturesIn(withTexts({ ...(blocks && { blocks }) }, articleDecode)));
    return [...all].filter((address) => !post.images.includes(address) && allowedPicture(address));
  } catch {
    // The article's texts are broken, and cards only show what can be read
    return [];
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
