/**
 * Posts that people keep on their computer: the words, with pictures or a film. A post's record is written last, so that whatever has one is
 * whole; what was given up before is cleared away. One store serves all pages.
 */
import { mkdir, readdir, readFile, rm, stat } from "node:fs/promises";
import { join, relative, sep } from "node:path";
import { CodedError, codeOf } from "../src/base/coded-error";
import { deep } from "../src/base/members";
import type { PageChannels } from "../src/page/desktop-channels";
import type { SavedFilmRecord, SavedList } from "../src/video/saved-on-desktop";
import type { SavedPost } from "../src/video/saved-place";
import { fetchPicture } from "./saved-downloads";
import { isAbsent, isPostId, isVideoId, PART, postId, removeWhole, videoId, writeWhole } from "./saved-files";
import { pictureData, SavedFilm } from "./saved-film";

/** A download on its way. All pages that want it share it. */
interface Save {
  readonly work: Promise<unknown>;
  readonly end: AbortController;
  readonly pages: Set<PageChannels>;
}

interface Download {
  status: "downloading" | "paused" | "downloaded";
  /** 0 to 1. */
  progress: number;
}

const RECORD = "share.json";
const IMAGES = "images";
const VIDEOS = "videos";
/** Failures that lie with a picture's server. All others are this computer's. */
const MISSING: readonly unknown[] = ["gone", "host", "network"];
const PICTURE_NAME = /^\d+\.\w+$/;
/** As a saved post names it. Earlier releases wrote down its whole path. */
const KEPT_PICTURE = /^(?:.*[\\/][\da-f]{64}[\\/]images[\\/])?([^\\/]+)$/s;

export class VideoDownload {
  readonly #folder: string;
  /** By post and kind. */
  readonly #saves = new Map<string, Save>();
  readonly #downloads = new Map<string, Download>();
  /** Of the films that were wanted last, by post. */
  readonly #qualities = new Map<string, string>();
  /** Pages that have begun to save a post, as long as it has no record. */
  readonly #begun = new Map<string, Set<PageChannels>>();
  /** Whatever changes a post's folder waits here for what did so before. */
  readonly #turns = new Map<string, Promise<unknown>>();
  readonly #isTidy: Promise<unknown>;

  constructor(folder: string) {
    this.#folder = join(folder, "posts");
    this.#isTidy = this.#tidyAll().catch(() => {});
  }

  /** Answers a page until the returned function is called. Films that nobody else waits for stop then, and can go on later. */
  initHandlers(channels: PageChannels): () => void {
    const ends = [
      channels.answer("getShareList", async () => this.getPostsList()),
      channels.answer("getShareData", async (id) => this.getPostData(postId(id))),
      channels.answer("getVideoData", async (id, video) => this.getVideoData(postId(id), video)),
      channels.answer("getVideoSegment", async (dir, name) => this.getVideoSegment(dir, name)),
      channels.answer("saveShareData", async (post) => this.saveShareData(post)),
      channels.answer("saveShareImages", async (id, images) => this.saveShareImages(postId(id), images, channels)),
      channels.answer("saveShareVideo", async (id, video, quality) =>
        this.savePostVideo(postId(id), video, quality, channels),
      ),
      channels.answer("getVideoDownloadProgress", async (id) => this.#downloads.get(postId(id))),
      channels.answer("setVideoDownloadStatus", async (id, status) => {
        if (status === "paused") this.#pause(postId(id));
        else if (status === "downloading") this.#goOn(postId(id));
      }),
      channels.answer("deleteShareWithVideo", async (id) => this.deletePostAndVideo(postId(id))),
    ];
    return () => {
      for (const end of ends) end();
      for (const id of this.#begun.keys()) this.#leave(id, channels);
    };
  }

  /** The latest first. */
  async getPostsList(): Promise<SavedList> {
    await this.#isTidy;
    const ids = (await namesIn(this.#folder)).filter(isPostId);
    const states = await Promise.all(
      ids.map(async (id) => {
        const state = Promise.all([this.#writtenAt(id), this.#filmOf(id)]);
        // One that can't be read doesn't hide the others
        const [written, film] = await state.catch(() => [0, undefined] as const);
        return { id, written, film };
      }),
    );
    // A page that was loaded anew can go on with a film of which nothing is here yet
    const begun = [...this.#qualities].flatMap(([shareId, resolutionId]) => {
      const isListed = states.some(({ id, film }) => id === shareId && film);
      return this.#saves.has(keyOf(shareId, VIDEOS)) && !isListed ? { shareId, resolutionId } : [];
    });
    return {
      savedShares: states
        .filter(({ written, film }) => written > 0 && film?.isWhole !== false)
        .toSorted((one, other) => other.written - one.written)
        .map(({ id }) => id),
      pausedShares: [
        ...states.flatMap(({ id, written, film }) =>
          film && !(written > 0 && film.isWhole) ? { shareId: id, resolutionId: film.quality } : [],
        ),
        ...begun,
      ],
    };
  }

  /** A saved post with its pictures in it. */
  async getPostData(id: string): Promise<SavedPost> {
    const post = JSON.parse(await readFile(this.#path(id, RECORD), "utf8")) as SavedPost;
    const images = deep(post, "share.i");
    if (!Array.isArray(images)) return post;
    const shown = images.map(async (image: unknown) => {
      const [, name] = KEPT_PICTURE.exec(String(image)) ?? [];
      return (name && (await pictureData(this.#path(id, IMAGES, name)))) ?? image;
    });
    return { ...post, share: { ...post.share, i: await Promise.all(shown) } };
  }

  /** A saved film; nothing if it isn't here, or only in part. Without a video's id it is the one that the post has. */
  async getVideoData(id: string, video?: unknown): Promise<SavedFilmRecord | null> {
    const name = video ?? (await namesIn(this.#path(id, VIDEOS)))[0];
    return isVideoId(name) ? new SavedFilm(this.#path(id, VIDEOS, name)).read(id).catch(() => null) : null;
  }

  /** A piece of a film, by the folder that the film's record names. */
  async getVideoSegment(dir: unknown, name: unknown): Promise<Uint8Array<ArrayBuffer> | null> {
    if (typeof dir !== "string" || typeof name !== "string" || !/^fragment_\d+-\d+\.mp4$/.test(name)) return null;
    const [post, , video, ...more] = relative(this.#folder, dir).split(sep);
    if (!isPostId(post) || !isVideoId(video) || more.length > 0) return null;
    return readFile(this.#path(post, VIDEOS, video, name)).then(
      (bytes) => Uint8Array.from(bytes),
      () => null,
    );
  }

  /** Comes last: from now on the post counts as saved. */
  async saveShareData(post: unknown): Promise<void> {
    const id = postId(deep(post, "id"));
    const images = deep(post, "share.i");
    const names = Array.isArray(images) ? images.filter((image) => PICTURE_NAME.test(String(image))) : [];
    await this.#inTurn(id, async () => {
      const here = await namesIn(this.#path(id, IMAGES));
      // Another page has deleted the post meanwhile
      if (!names.every((name) => here.includes(name))) throw new CodedError("paused");
      await mkdir(this.#path(id), { recursive: true });
      await writeWhole(this.#path(id, RECORD), JSON.stringify(post)).catch(async (error: unknown) => {
        await this.#tidy(id);
        throw error;
      });
      this.#begun.delete(id);
    });
  }

  /**
   * Settles with the name of each picture's file. One that doesn't come keeps its address: the page finds out whether
   * that is its server's fault.
   */
  saveShareImages(id: string, images: unknown, page: PageChannels): Promise<readonly string[]> {
    const addresses = Array.isArray(images) ? images.filter((image) => typeof image === "string") : [];
    return this.#share(id, IMAGES, page, async (signal) => {
      await mkdir(this.#path(id, IMAGES), { recursive: true });
      const saved = await Promise.allSettled(
        addresses.map((address, place) => this.#saveImage(id, place, address, signal)),
      );
      return saved.map((one, place) => {
        if (one.status === "fulfilled") return one.value;
        if (signal.aborted || !MISSING.includes(codeOf(one.reason))) throw one.reason;
        return addresses[place] ?? "";
      });
    });
  }

  async #saveImage(id: string, place: number, address: string, signal: AbortSignal): Promise<string> {
    const { ending, content } = await fetchPicture(address, { signal });
    const name = `${place}.${ending}`;
    await writeWhole(this.#path(id, IMAGES, name), content);
    return name;
  }

  /** False when it was paused, or when the post was deleted meanwhile. */
  savePostVideo(id: string, video: unknown, quality: unknown, page: PageChannels): Promise<boolean> {
    const folder = this.#path(id, VIDEOS, videoId(deep(video, "uuid")));
    const film = new SavedFilm(folder);
    if (!Number.isSafeInteger(quality)) throw new CodedError("quality");
    const running = this.#saves.has(keyOf(id, VIDEOS)) ? this.#downloads.get(id) : undefined;
    const download: Download = running ?? { status: "downloading", progress: 0 };
    // Whoever wants it again while it is about to stop keeps it going
    download.status = "downloading";
    this.#downloads.set(id, download);
    this.#qualities.set(id, String(quality));
    return this.#share(id, VIDEOS, page, async (signal) => {
      const save = async (): Promise<boolean> => {
        let isEnding = false;
        // Once the download has heard of a pause it ends, whoever wants it again by then
        const isPaused = () => (isEnding ||= signal.aborted || download.status === "paused");
        const isWhole = await film
          .save(video, Number(quality), { signal, isPaused, progress: (done) => (download.progress = done) })
          .catch(async (error: unknown) => {
            if (!(await film.state())) await removeWhole(folder);
            if (!isPaused()) throw error;
            await this.#tidy(id);
            return false;
          });
        const isWantedAgain = !isWhole && !signal.aborted && download.status === "downloading";
        return isWantedAgain ? save() : isWhole;
      };
      const isWhole = await save();
      if (isWhole) Object.assign(download, { status: "downloaded", progress: 1 });
      return isWhole;
    });
  }

  /** Removes a post with all that belongs to it. What is still being written there ends first. */
  async deletePostAndVideo(id: string): Promise<void> {
    for (const kind of [IMAGES, VIDEOS]) this.#saves.get(keyOf(id, kind))?.end.abort();
    await this.#inTurn(id, () => removeWhole(this.#path(id)));
  }

  #pause(id: string): void {
    const download = this.#downloads.get(id);
    if (download) download.status = "paused";
  }

  /** Takes a pause back while the piece before it is still coming. */
  #goOn(id: string): void {
    const download = this.#saves.has(keyOf(id, VIDEOS)) ? this.#downloads.get(id) : undefined;
    if (download) download.status = "downloading";
  }

  #leave(id: string, page: PageChannels): void {
    const pages = this.#begun.get(id);
    if (!pages?.delete(page)) return;
    for (const kind of [IMAGES, VIDEOS]) {
      const save = this.#saves.get(keyOf(id, kind));
      if (!save?.pages.delete(page) || save.pages.size > 0) continue;
      if (kind === VIDEOS) this.#pause(id);
      else save.end.abort();
    }
    if (pages.size > 0) return;
    this.#begun.delete(id);
    // Its pictures may be here, and nobody will write the record
    void this.#inTurn(id, () => this.#tidy(id)).catch(() => {});
  }

  /** Runs a download, or joins the one that does the same. */
  #share<Answer>(
    id: string,
    kind: string,
    page: PageChannels,
    run: (signal: AbortSignal) => Promise<Answer>,
  ): Promise<Answer> {
    const key = keyOf(id, kind);
    this.#begun.set(id, (this.#begun.get(id) ?? new Set()).add(page));
    const running = this.#saves.get(key);
    running?.pages.add(page);
    if (running) return running.work as Promise<Answer>;
    const end = new AbortController();
    const work = this.#inTurn(id, async () => {
      try {
        return await run(end.signal);
      } catch (error) {
        await this.#tidy(id);
        throw end.signal.aborted ? new CodedError("paused") : error;
      } finally {
        this.#saves.delete(key);
      }
    });
    this.#saves.set(key, { work, end, pages: new Set([page]) });
    return work;
  }

  async #inTurn<Answer>(id: string, work: () => Promise<Answer>): Promise<Answer> {
    const turn = (this.#turns.get(id) ?? this.#isTidy).then(work);
    const end = turn.then(
      () => {},
      () => {},
    );
    this.#turns.set(id, end);
    try {
      return await turn;
    } finally {
      if (this.#turns.get(id) === end) this.#turns.delete(id);
    }
  }

  // ---------- What is there ----------

  #path(id: string, ...names: readonly string[]): string {
    return join(this.#folder, id, ...names);
  }

  /** When the post's record was written; 0 without a record. */
  async #writtenAt(id: string): Promise<number> {
    const record = await stat(this.#path(id, RECORD)).catch(unlessAbsent);
    return record?.mtimeMs ?? 0;
  }

  /** Nothing for a post without a film, or with one that can't go on. */
  async #filmOf(id: string): ReturnType<SavedFilm["state"]> {
    const [video] = await namesIn(this.#path(id, VIDEOS));
    return video === undefined ? undefined : new SavedFilm(this.#path(id, VIDEOS, video)).state();
  }

  async #tidyAll(): Promise<void> {
    const names = await namesIn(this.#folder);
    await Promise.allSettled(
      names.map(async (name) => {
        if (name.endsWith(PART)) return rm(join(this.#folder, name), { recursive: true, force: true });
        if (!isPostId(name)) return;
        const inside = await readdir(this.#path(name), { recursive: true });
        const parts = inside.filter((path) => path.endsWith(PART));
        await Promise.all(parts.map((path) => rm(this.#path(name, path), { recursive: true, force: true })));
        await this.#tidy(name);
      }),
    );
  }

  /** Removes a film that can't go on, and all of a post that has no record either. */
  async #tidy(id: string): Promise<void> {
    const [written, film] = await Promise.all([this.#writtenAt(id), this.#filmOf(id)]);
    if (!film) await removeWhole(written > 0 ? this.#path(id, VIDEOS) : this.#path(id));
  }
}

async function namesIn(folder: string): Promise<readonly string[]> {
  return (await readdir(folder).catch(unlessAbsent)) ?? [];
}

function unlessAbsent(error: unknown): undefined {
  if (!isAbsent(error)) throw error;
}

function keyOf(id: string, kind: string): string {
  return `${id}/${kind}`;
}
