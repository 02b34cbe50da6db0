/** Loads what is known of videos, and remembers on this device how far each was watched and which uploads wait for their post. */
import type { ModuleSettings } from "../frame/module-settings";
import type { Application } from "../frame/application";
import { parseUrl, parseVideo, videoImage, type VideoLink } from "../base/video-link";
import { shapeOf } from "../cards/post-link";
import { fieldsOf } from "../page/device-record";
import { exclusively } from "../page/taking-turns";
import type { VideoRecord } from "../net/wire/records";
import type { RecordOf } from "../payloads/payload";
import { record, text, texts } from "../payloads/reading";
import { pShare } from "../payloads/shown-post";
import { peertubeglobalcache } from "../player/video-records";
import { parselink } from "../base/peertube-link";
import { urlextended } from "../base/server-address";
import type { KnownVideo, VideoData, Videos } from "./videos";

type App = Pick<Application, "api" | "deviceStorage" | "Logger" | "sdk" | "settings" | "user" | "zsdk">;

export interface Watched {
  /** Seconds. */
  readonly time: number;
  readonly percent: number;
  readonly date?: Date;
}

export interface WatchedPost extends Watched {
  readonly txid: string;
  readonly share?: pShare;
}

const HISTORY = "videohistory_v1_";
/** The device's storage holds few megabytes, and keys and drafts come first. */
const MOST_WATCHED = 300;
const MOST_WORDS = 2000;
const UNPOSTED = "unpostedVideos";
const MOST_UNPOSTED = 300;

type Kind = NonNullable<VideoLink["type"]>;
type Group = readonly KnownVideo[];

export class VideoInformation {
  readonly #app: App;
  readonly #videos: Videos;

  constructor(app: App, videos: Videos) {
    this.#app = app;
    this.#videos = videos;
  }

  /** Asks for what isn't known yet; with `update` for all, with `proxyUpdate` also the proxy asks anew. Never fails. */
  async info(links: readonly string[], update = false, proxyUpdate = false): Promise<void> {
    const { storage } = this.#videos;
    // Whether a long feed has pushed the video out of the store from which cards take it
    const isGone = (link: string) => {
      const { meta, data } = storage.get(link) ?? {};
      return meta?.type === "peertube" && data !== undefined && !this.#app.zsdk.share.videos.has(link);
    };
    const asked = [...new Set(links)]
      .map((link) => ({ link, meta: parseVideo(link) }))
      .filter(({ link, meta }) => meta.type && (update || !storage.has(link) || isGone(link)));
    const load = async (type: Kind) => {
      const group = asked.filter(({ meta }) => meta.type === type);
      const known = await this.#loaders[type]?.(group, proxyUpdate);
      for (const video of known ?? []) for (const key of [video.link, video.meta.id]) if (key) storage.set(key, video);
    };
    const kinds = new Set(asked.flatMap(({ meta }) => meta.type ?? []));
    await Promise.allSettled([...kinds].map(load));
  }

  infoshares(posts: readonly pShare[]): Promise<void> {
    return this.info(posts.flatMap(({ url }) => url || []));
  }

  /** The videos, and the newest posts that show them. */
  async infoWithShares(
    links: readonly string[],
    options: {
      readonly update?: boolean;
      readonly proxyupdate?: boolean;
      readonly count?: number;
      readonly depth?: number;
    } = {},
  ): Promise<{ readonly shares: readonly pShare[]; readonly videocache: Readonly<Record<string, KnownVideo>> }> {
    const same = (link: string) => parseUrl(link).url || link;
    const wanted = new Set(links.map(same));
    await this.info([...wanted], options.update, options.proxyupdate);
    const { count = Math.max(wanted.size, 200), depth = 10_000 } = options;
    const { posts } = await this.#app.sdk.node.shares.hierarchical({ count, depth, type: "video", video: true }, true);
    const known = [...wanted].flatMap((link) => {
      const video = this.#videos.storage.get(link);
      return video ? [[link, video] as const] : [];
    });
    return { shares: posts.filter(({ url }) => wanted.has(same(url))), videocache: Object.fromEntries(known) };
  }

  /** Forgets what is known of a video, so that its server is asked again. */
  async clearstorage(link: string): Promise<void> {
    this.#videos.storage.delete(link);
    this.#app.zsdk.share.videos.delete(link);
    peertubeglobalcache.delete(parselink(link).id);
  }

  readonly #loaders: Partial<Readonly<Record<Kind, (group: Group, update: boolean) => Promise<Group> | Group>>> = {
    peertube: async (group, update) => {
      const urls = group.map(({ link }) => link);
      const answer = await this.#app.api.fetch("peertube/videos", { urls, update });
      return group.map((video) => {
        const found = answer[video.link];
        return found && "uuid" in found ? this.#take(video, found) : video;
      });
    },
    youtube: (group) => group.map(withPicture),
    vimeo: (group) => group.map(withPicture),
    ipfs: (group) => group.map((video) => ({ ...video, data: { views: 0 } })),
    bitchute: (group) =>
      Promise.all(
        group.map(async (video) => {
          const page = await this.#app.sdk.remote.getnew(video.link.replace("/embed/", "/video/"), "bitchute");
          if (!page?.video?.["as"]) throw new TypeError("The page has no video");
          return { ...video, data: { image: page.video["preview"] ?? "", views: 0 } };
        }),
      ),
  };

  /** Puts the video where cards find it, too, which hand it to the player. */
  #take(video: KnownVideo, found: VideoRecord): KnownVideo {
    this.#app.zsdk.share.videos.set(video.link, found);
    return { ...video, data: dataOf(found) };
  }

  // ---------- What was watched ----------

  async historyget(txid: string): Promise<Watched> {
    return watched(fieldsOf(this.#app.deviceStorage.getItem(HISTORY + txid)));
  }

  /** How much of each post's video the person has seen, by the post's id. */
  async percents(posts: readonly Pick<pShare, "txid">[]): Promise<ReadonlyMap<string, number>> {
    return new Map(
      await Promise.all(posts.map(async ({ txid }) => [txid, (await this.historyget(txid)).percent] as const)),
    );
  }

  async historyset(
    txid: string,
    { time = 0, percent = 0, data }: { time?: number; percent?: number | string; data?: RecordOf },
  ): Promise<void> {
    const { deviceStorage } = this.#app;
    const isNew = deviceStorage.getItem(HISTORY + txid) === null;
    const words = data?.["m"];
    const post = data && { ...data, ...(typeof words === "string" && { m: words.slice(0, MOST_WORDS) }) };
    const entry = { time, percent, txid, date: new Date(), data: { time, percent, data: post } };
    if (!deviceStorage.setItem(HISTORY + txid, JSON.stringify(entry))) deviceStorage.removeItem(HISTORY + txid);
    if (!isNew) return;
    for (const old of this.#entries().slice(MOST_WATCHED)) deviceStorage.removeItem(HISTORY + old.txid);
  }

  /** The newest first. */
  async historygetall(): Promise<readonly WatchedPost[]> {
    return this.#entries().map(({ txid, fields }) => {
      const post = record(record(fields["data"])["data"]);
      return { ...watched(fields), txid, ...(text(post["txid"]) && { share: pShare.from(post) }) };
    });
  }

  #entries(): readonly { readonly txid: string; readonly fields: RecordOf }[] {
    const { deviceStorage } = this.#app;
    return deviceStorage
      .keys()
      .filter((key) => key.startsWith(HISTORY))
      .map((key) => ({ txid: key.slice(HISTORY.length), fields: fieldsOf(deviceStorage.getItem(key)) ?? {} }))
      .toSorted((one, other) => text(other.fields["date"]).localeCompare(text(one.fields["date"])));
  }

  // ---------- Uploads that wait for their post ----------

  /** Those of the signed-in person, the oldest first. */
  async unposted(): Promise<readonly string[]> {
    return texts(this.#unposted()?.[this.#app.user.address.value]);
  }

  /** A video has been uploaded. The next composer takes it up if nobody here was told. */
  async uploaded(link: string, wasTold: boolean, settings: ModuleSettings = this.#app.settings): Promise<void> {
    const { value: address } = this.#app.user.address;
    settings.set("common", "lastuploadedvideo", { link, name: "", wasclbk: wasTold, address });
    await this.#changeUnposted(address, (own) => [...own.filter((one) => one !== link), link].slice(-MOST_UNPOSTED));
  }

  /** It has its post, or was deleted. */
  async forgetUnposted(link: string): Promise<void> {
    const { value: address } = this.#app.user.address;
    if (texts(this.#unposted()?.[address]).includes(link))
      await this.#changeUnposted(address, (own) => own.filter((one) => one !== link));
  }

  /** All tabs hear that a film has its post, while the next one may arrive in one of them. */
  #changeUnposted(address: string, change: (own: readonly string[]) => readonly string[]): Promise<void> {
    return exclusively(UNPOSTED, () => {
      const lists = this.#unposted() ?? {};
      this.#writeUnposted({ ...lists, [address]: change(texts(lists[address])) });
    });
  }

  /** Nothing when the text is damaged. */
  #unposted(): RecordOf | undefined {
    const stored = this.#app.deviceStorage.getItem(UNPOSTED);
    const lists = stored ? fieldsOf(stored) : {};
    if (!lists) this.#app.Logger.error({ err: "DAMAGED_LOCAL_STORAGE", code: 801, payload: UNPOSTED });
    return lists;
  }

  #writeUnposted(lists: RecordOf): void {
    this.#app.deviceStorage.setItem(UNPOSTED, JSON.stringify(lists));
  }
}

function watched({ time, percent, date }: RecordOf = {}): Watched {
  const when = new Date(text(date));
  return {
    time: Number(time) || 0,
    percent: Number(percent) || 0,
    ...(!Number.isNaN(when.getTime()) && { date: when }),
  };
}

function withPicture(video: KnownVideo): KnownVideo {
  const image = videoImage(video.meta);
  return { ...video, data: { ...(image && { image }), views: 0 } };
}

function dataOf(original: VideoRecord): VideoData {
  const { from, previewPath, thumbnailPath, views, viewers, duration, isLive, uuid } = original;
  return {
    ...(previewPath && { image: urlextended(from + previewPath).current }),
    ...(thumbnailPath && { thumbnail: urlextended(from + thumbnailPath).current }),
    views,
    viewers,
    duration,
    isLive,
    original,
    aspectRatio: shapeOf(original) ?? 1,
    isCorrect: Boolean(uuid),
  };
}
