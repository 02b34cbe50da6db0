/**
 * The half of a video server that authors see: signing in, quota, uploads, imports, live streams, and their own videos. What it has needs a
 * while before it can be played. There is no encoder: whatever is uploaded, the same film is shown for it.
 */
import { randomBytes, randomUUID } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import type { FeedRecord, VideoRecord } from "../../src/net/wire/records";
import { Refusal, type World } from "../contract";
import type { PictureStore } from "../picture-store";
import { decoded } from "../records/reading";
import { formOf, type Question, type Reply } from "../server";
import { Authors, fieldOf, type Author } from "./accounts";
import { Uploads, type Whole } from "./uploads";

export interface OwnVideo {
  readonly id: number;
  readonly author: Author;
  readonly record: VideoRecord;
  readonly isAudio: boolean;
  readonly file?: Whole;
  readonly streamKey?: string;
  /** The link that posts still have, where the video was uploaded to a server that has left the network. */
  readonly formerLink?: string;
  /** The video is gone after a restart, and so is the post that shows it. */
  readonly isPassing?: true;
}

const MOST_LIVES = 1;
/** Films of a list, unless more are asked for; and the most that there are at once. */
const PAGE = { usual: 15, most: 100 };
/** Letters of a name or a description, at least. An emoji is one. */
const LEAST_WORDS = 3;
/** A live stream waits until its author sends something. */
const STATE = { published: 1, processed: 2, fetched: 3, waiting: 4, ended: 5 } as const;

export class Studio {
  readonly authors: Authors;
  readonly uploads = new Uploads();
  /** The oldest first. */
  readonly videos: OwnVideo[] = [];
  /** Milliseconds until a new video can be played. */
  preparing = 5000;
  /** The server with the films of the seeded world, whose views are counted here. */
  seeded = "";
  /** Told when a live stream begins or ends: its number, its server, and its new state. */
  readonly listeners = new Set<(id: number, host: string, state: number) => void>();
  readonly #world: () => World;
  readonly #host: () => string;
  /** A file that lasts over restarts. */
  readonly #memory: string | undefined;
  readonly #pictures: Pick<PictureStore, "add">;

  constructor(world: () => World, host: () => string, pictures: Pick<PictureStore, "add">, memory?: string) {
    this.#world = world;
    this.#host = host;
    this.#pictures = pictures;
    this.#memory = memory;
    this.authors = new Authors(world);
  }

  /** Brings back what was uploaded before, once there is a world that knows of it. */
  resume(): void {
    if (!this.#memory || !existsSync(this.#memory)) return;
    const kept = JSON.parse(readFileSync(this.#memory, "utf8")) as (Omit<OwnVideo, "author"> & { address: string })[];
    for (const { address, ...video } of kept) {
      const own = { ...video, author: this.authors.author(address) };
      this.videos.push(own);
      this.#world().records.addVideo(this.#link(own), own.record);
    }
  }

  #keep(): void {
    if (!this.#memory) return;
    const lasting = this.videos.filter(({ isPassing }) => !isPassing);
    const kept = lasting.map(({ author: { address }, record, ...video }) => ({
      ...video,
      address,
      record: { ...record, state: { id: record.isLive ? STATE.waiting : STATE.published } },
    }));
    writeFileSync(this.#memory, JSON.stringify(kept));
  }

  get host(): string {
    return this.#host();
  }

  /** Takes films as they are: those of a server that leaves, or a whole collection at once. */
  take(videos: readonly (Omit<OwnVideo, "id" | "author"> & { readonly author: string })[]): void {
    for (const { author: address, ...video } of videos) {
      const own = { ...video, id: this.videos.length + 1, author: this.authors.author(address) };
      this.videos.push(own);
      this.#world().records.addVideo(this.#link(own), own.record);
    }
  }

  /** All films go to another server, which answers for them from now on. */
  leaveTo(heir: Studio): void {
    const leaving = this.videos.map(({ id: _, author, ...video }) => ({
      ...video,
      author: author.address,
      record: { ...video.record, from: heir.host },
      formerLink: this.#link({ ...video }),
    }));
    heir.take(leaving);
  }

  /** The author of a live stream begins to send, or ends it. */
  broadcast(uuid: string, isOnAir: boolean): void {
    const video = this.videos.find(({ record }) => record.uuid === uuid);
    if (!video) throw new Error("There is no such stream");
    const state = isOnAir ? STATE.published : STATE.ended;
    Object.defineProperty(video.record, "state", { value: { id: state }, configurable: true, enumerable: true });
    for (const tell of this.listeners) tell(video.id, this.#host(), state);
  }

  /** Nothing when the question is about something else. */
  async answer(question: Question): Promise<Reply | undefined> {
    try {
      return await this.#answer(question);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      const { code, message } = error;
      return { status: code, body: { status: code, error: message } };
    }
  }

  async #answer(question: Question): Promise<Reply | undefined> {
    const { method, headers, path } = question;
    const call = `${method} ${path.replace(/^api\/v1\//, "")}`;
    if (call === "POST users/blockChainAuth") return ok(this.authors.enter(Object.fromEntries(await formOf(question))));
    if (call === "POST users/token") {
      const token = this.authors.token(await formOf(question));
      return token && ok(token);
    }
    const calls = Object.entries(this.#calls).find(([pattern]) => new RegExp(`^${pattern}$`).test(call));
    if (!calls) return undefined;
    const author = this.authors.owner(headers.authorization);
    // Whoever watches a stream may know how late it is
    if (!headers.authorization && call.startsWith("GET videos/live/")) return ok({ latencyMode: 1 });
    if (!author) return { status: 401, body: { code: "invalid_token", error: "The token is invalid" } };
    return calls[1](author, question, path.split("/").at(-1) ?? "");
  }

  /** What everybody may ask of a video: what it is, and that it was watched. */
  show({ method, path }: Question): Reply | undefined {
    const [, uuid, rest = ""] = /^api\/v1\/videos\/([\w-]{36})(\/\w+)?$/.exec(path) ?? [];
    const video = this.videos.find(({ record }) => record.uuid === uuid);
    if (!video) return undefined;
    if (method === "POST" && rest === "/views") {
      Object.assign(video.record, { views: video.record.views + 1 });
      return { status: 204 };
    }
    return rest === "/description" ? ok({ description: video.record.description }) : ok(summary(video));
  }

  readonly #calls: Readonly<
    Record<string, (author: Author, question: Question, id: string) => Reply | Promise<Reply>>
  > = {
    "GET users/me": ({ username, channel }) =>
      ok({ username, videoChannels: [{ id: channel }], videoQuotaDaily: this.authors.daily, videoQuota: -1 }),
    "GET users/me/video-quota-used": (author) =>
      ok({ videoQuotaUsedDaily: this.authors.usedToday(author), videoQuotaUsed: sum(author) }),
    "GET users/me/videos": (author, { query }) => {
      const isLive = query.get("isLive") === "true";
      const own = this.videos.filter((video) => video.author === author && (!isLive || video.record.isLive));
      const [start, count] = [Number(query.get("start")), Number(query.get("count")) || PAGE.usual];
      if (count > PAGE.most) return { status: 400, body: { error: `At most ${PAGE.most} at once` } };
      const page = own.toReversed().slice(start, start + count);
      const hostOf = ({ formerLink = "" }: OwnVideo) => /^peertube:\/\/([^/]+)/.exec(formerLink)?.[1] ?? this.host;
      const data = page.map((video) => ({ ...summary(video), channel: { host: hostOf(video) } }));
      return ok({ total: own.length, data });
    },
    "GET users/me/video-views": (author) =>
      ok({ total_views: this.#filmsOf(author).reduce((views, film) => views + film.views, 0) }),
    "POST videos/upload-resumable": async (author, question) => {
      const size = Number(question.headers["x-upload-content-length"]);
      if (this.authors.usedToday(author) + size >= this.authors.daily) return { status: 413 };
      return this.uploads.start(author, await formOf(question), question, this.#host());
    },
    "PUT videos/upload-resumable": (author, question) => {
      const answer = this.uploads.proceed(author, question);
      if ("status" in answer) return answer;
      const { title, isAudio } = answer;
      return ok({ video: summary(this.#add(author, { name: title, isAudio, file: answer })) });
    },
    "DELETE videos/upload-resumable": (author, { query }) =>
      this.uploads.drop(author, query.get("upload_id") ?? undefined),
    "POST videos/imports": async (author, question) => {
      const target = fieldOf(await formOf(question), "targetUrl");
      if (!URL.canParse(target))
        return { status: 400, body: { errors: { targetUrl: { msg: "There is no video at this address" } } } };
      return ok({ video: summary(this.#add(author, { name: target, isFetched: true })) });
    },
    "POST videos/live": async (author, question) => {
      if (this.#of(author).filter(({ record }) => record.isLive).length >= MOST_LIVES)
        return { status: 403, body: { code: "max_user_lives_limit_reached", error: "No more live videos" } };
      const name = fieldOf(await formOf(question), "name");
      return ok({ video: summary(this.#add(author, { name, streamKey: randomBytes(16).toString("hex") })) });
    },
    "GET videos/live/[^/]+": (author, _, id) => {
      const live = this.#of(author).find(({ record, streamKey }) => streamKey && record.uuid === id);
      if (!live) return { status: 404, body: { error: "There is no such stream" } };
      return ok({ rtmpUrl: `rtmp://${this.#host()}/live`, streamKey: live.streamKey, latencyMode: 1 });
    },
    "PUT videos/[^/]+": async (author, question, id) => {
      const video = this.#own(author, id);
      const form = await formOf(question);
      const short = ["name", "description"].find(
        (field) => form.has(field) && (fieldOf(form, field).trim().match(/./gsu)?.length ?? 0) < LEAST_WORDS,
      );
      if (short) return { status: 400, body: { error: `Incorrect request parameters: ${short}` } };
      const picture = form.get("previewfile");
      if (picture instanceof Blob) {
        const name = this.#pictures.add(Buffer.from(await picture.arrayBuffer()));
        if (!name) return { status: 400, body: { error: "This is no picture" } };
        const path = `/images/${name}`;
        const value = { value: path, configurable: true, enumerable: true };
        Object.defineProperties(video.record, { previewPath: value, thumbnailPath: value });
      }
      if (form.has("tags[]")) Object.assign(video.record, { tags: form.getAll("tags[]") });
      for (const field of ["name", "description"] as const)
        if (form.has(field)) Object.assign(video.record, { [field]: fieldOf(form, field) });
      this.#keep();
      return { status: 204 };
    },
    "DELETE videos/[^/]+": (author, _, id) => {
      const video = this.#own(author, id);
      this.videos.splice(this.videos.indexOf(video), 1);
      this.#world().records.addVideo(this.#link(video), undefined);
      this.#keep();
      return { status: 204 };
    },
    "DELETE users/[^/]+": (author) => {
      for (const video of this.#of(author)) this.videos.splice(this.videos.indexOf(video), 1);
      return { status: 204 };
    },
  };

  /** Nobody may change others' videos. */
  #own(author: Author, id: string): OwnVideo {
    const video = this.videos.find(({ record }) => record.uuid === id);
    if (!video) throw new Refusal(404, "Video not found");
    if (video.author !== author) throw new Refusal(403, "This isn't your video");
    return video;
  }

  #of(author: Author): readonly OwnVideo[] {
    return this.videos.filter((video) => video.author === author);
  }

  /** With those of the seeded world, of which only the posts say whose they are. */
  #filmsOf(author: Author): readonly VideoRecord[] {
    const { records } = this.#world();
    const asked = [0, "", 1000, "", [], [], [], [], [], "", author.address, ""];
    const { data } = records.answer("getprofilefeed", asked) ?? {};
    const posted = (data as FeedRecord).contents.flatMap(({ u }) => records.video(decoded(u)) ?? []);
    return [...this.#of(author).map(({ record }) => record), ...posted.filter(({ from }) => from === this.seeded)];
  }

  #add(
    author: Author,
    {
      name,
      isAudio = false,
      isFetched = false,
      ...more
    }: Pick<OwnVideo, "file" | "streamKey"> & { name: string; isAudio?: boolean; isFetched?: boolean },
  ): OwnVideo {
    const begin = Date.now();
    const isReady = () => Date.now() >= begin + this.preparing;
    const isLive = more.streamKey !== undefined;
    const date = new Date(begin).toISOString();
    const record: VideoRecord = {
      from: this.#host(),
      uuid: randomUUID(),
      // A video that is fetched from another site has no picture until it has arrived
      get previewPath() {
        return isFetched && !isReady() ? null : "/images/harbour.svg";
      },
      get thumbnailPath() {
        return this.previewPath;
      },
      isLive,
      aspectRatio: 1.78,
      // A getter, since the state changes with time
      get state() {
        return {
          id: isLive ? STATE.waiting : isReady() ? STATE.published : isFetched ? STATE.fetched : STATE.processed,
        };
      },
      name,
      description: "",
      createdAt: date,
      publishedAt: date,
      viewers: 0,
      views: 0,
      duration: isLive ? 0 : 24,
    };
    const video = { id: this.videos.length + 1, author, record, isAudio, ...more };
    this.videos.push(video);
    this.#world().records.addVideo(this.#link(video), record);
    this.#keep();
    return video;
  }

  #link({ formerLink, record, isAudio }: Pick<OwnVideo, "formerLink" | "record" | "isAudio">): string {
    return (
      formerLink ??
      `peertube://${this.#host()}/${record.uuid}${isAudio ? "/audio" : ""}${record.isLive ? "/stream" : ""}`
    );
  }
}

function summary({ id, record, isAudio }: OwnVideo) {
  return { id, isAudio, ...record };
}

function sum({ sent }: Author): number {
  return sent.reduce((total, { bytes }) => total + bytes, 0);
}

function ok(body: unknown): Reply {
  return { status: 200, body };
}
