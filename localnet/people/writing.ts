/** Puts what a voice writes into records, in the form in which clients send them. */
import type { VideoRecord } from "../../src/net/wire/records";
import { ANIMATED } from "../reels";
import type { Chance } from "./chance";
import type { Line, Remark, Tongue, Voice, Written } from "./voice";

/** What a post has besides empty fields. */
export interface Fields {
  readonly s?: Readonly<Record<string, unknown>>;
  readonly [field: string]: unknown;
}

export interface Piece {
  readonly tag: "share" | "video" | "article";
  readonly record: Readonly<Record<string, unknown>>;
  readonly remarks: readonly Remark[];
  /** Written for this place alone; people like it more. */
  readonly isSpecial: boolean;
}

/** Closed long ago. Its pictures are now where all others are, but posts still name it. */
export const CLOSED_HOST = "old-pictures.example";
const MOVED: ReadonlySet<string> = new Set(["jars", "wheel"]);
const FILMED = "2025-03-14T09:26:53.000Z";

/** Pictures and videos under the address where this network serves them. */
export class Media {
  readonly videos = new Map<string, VideoRecord>();
  readonly #base: URL;
  readonly #isOnShow: boolean;

  /** `base` ends with a slash. */
  constructor(base: string, isOnShow = false) {
    this.#base = new URL(base);
    this.#isOnShow = isOnShow;
  }

  /** Those of the pictures that a film can begin with: on show it goes on with the same picture. */
  posters(pictures: readonly string[]): readonly string[] {
    return this.#isOnShow ? pictures.filter((name) => ANIMATED.has(name)) : pictures;
  }

  picture(name: string): string {
    const address = new URL(`${name}.svg`, this.#base);
    if (MOVED.has(name)) return `${address.protocol}//${CLOSED_HOST}${address.pathname}`;
    return address.href;
  }

  video(name: string, poster: string, chance: Chance): string {
    const { host } = this.#base;
    const uuid = chance.id().replace(/^(.{8})(.{4})(.{4})(.{4})(.{12}).*$/, "$1-$2-$3-$4-$5");
    const link = `peertube://${host}/${uuid}`;
    const { pathname } = new URL(this.picture(poster));
    this.videos.set(link, {
      from: host,
      uuid,
      previewPath: pathname,
      thumbnailPath: pathname,
      isLive: false,
      aspectRatio: 1.78,
      state: { id: 1 },
      name,
      description: "",
      createdAt: FILMED,
      publishedAt: FILMED,
      viewers: 0,
      views: chance.between(40, 9000),
      // They show the same 24 seconds again and again
      duration: 24 * chance.between(2, 26),
    });
    return link;
  }

  /** A recording. It lies on the same servers as films, at an address of its own. */
  audio(name: string, cover: string, chance: Chance): string {
    const video = this.video(name, cover, chance);
    const link = `${video}/audio`;
    const record = this.videos.get(video);
    if (record) this.videos.set(link, record);
    this.videos.delete(video);
    return link;
  }
}

/** Who may read a post (its `s.f`): followers, people who are signed in, paying followers. */
const NOT_FOR_ALL = ["1", "2", "3"] as const;

/** The forms of diary entries. One that stands here twice is twice as likely. */
const FORMS = [
  "video",
  "link",
  "words",
  "words",
  "words",
  "pictures",
  "picture",
  "picture",
  "picture",
  "picture",
] as const;

/** Of so many diary entries, one is sent as from clients that leave out lists. */
const BETWEEN_SINGLES = 3;

interface Entry {
  readonly title: string;
  readonly text: string;
  readonly remarks: readonly Remark[];
}

/** One voice at work, from its oldest entry to its newest. */
export class Pen {
  readonly #voice: Voice;
  readonly #tongue: Tongue;
  readonly #chance: Chance;
  readonly #media: Media;
  readonly #lines: readonly (readonly Line[])[];
  readonly #first: number;
  readonly #entries: Entry[] = [];

  constructor(voice: Voice, tongue: Tongue, chance: Chance, media: Media) {
    this.#voice = voice;
    this.#tongue = tongue;
    this.#chance = chance;
    this.#media = media;
    this.#lines = voice.diary.lines.map((list) => chance.shuffle(list));
    this.#first = chance.between(3, 90);
  }

  write({ title = "", text, tags = [], pictures = [], link = "", video, poll, article, remarks = [] }: Written): Piece {
    const own = this.#voice.tags[0] ?? "";
    const common = { t: [...new Set([own, ...tags])], i: pictures.map((name) => this.#media.picture(name)) };
    if (article) return this.#article(title, [text, ...article], common, remarks);
    return this.#piece(video === undefined ? "share" : "video", remarks, true, {
      // A question is the post's title; the answers follow it
      ...(poll ? { c: text, p: { title: "", list: poll } } : { c: title, m: text }),
      ...common,
      u: video === undefined ? link : this.#media.video(title, video, this.#chance),
    });
  }

  /** The next entry of the diary, in one of the forms that posts have. */
  keepDiary(): Piece {
    const { title, text: m, remarks } = this.#nextEntry();
    const { tags, pictures, site } = this.#voice;
    const form = this.#chance.pick(FORMS);
    const common = {
      c: form === "video" || this.#chance.number() < 0.5 ? title : "",
      m,
      t: this.#asSent([...new Set([tags[0] ?? "", this.#chance.pick(tags)])]),
      s: { f: this.#chance.number() < 0.04 ? this.#chance.pick(NOT_FOR_ALL) : "0" },
    };
    switch (form) {
      case "video":
        return this.#piece("video", remarks, false, { ...common, u: this.#film(title) });
      case "link":
        return this.#piece("share", remarks, false, { ...common, u: `https://${site}/notes-${this.#entries.length}` });
      case "words":
        return this.#piece("share", remarks, false, common);
      case "picture":
      case "pictures": {
        const count = form === "picture" ? 1 : this.#chance.between(2, pictures.length);
        const i = this.#chance.some(pictures, count).map((name) => this.#media.picture(name));
        return this.#piece("share", remarks, false, { ...common, i: this.#asSent(i) });
      }
    }
  }

  /** The next entry of the diary, as a film. */
  film(): Piece {
    const { title: c, text: m, remarks } = this.#nextEntry();
    return this.#piece("video", remarks, false, { c, m, t: [...this.#voice.tags], u: this.#film(c) });
  }

  #film(title: string): string {
    return this.#media.video(title, this.#chance.pick(this.#media.posters(this.#voice.pictures)), this.#chance);
  }

  /** An article made of the latest entries. */
  collectDiary(): Piece {
    const { diary, tags, pictures } = this.#voice;
    const entries = this.#entries.slice(-6);
    const i = [this.#media.picture(this.#chance.pick(pictures))];
    const parts = entries.flatMap(({ title, text }) => [`# ${title}`, text]);
    return this.#article(diary.collected, parts, { t: [...tags], i }, []);
  }

  #nextEntry(): Entry {
    const number = this.#entries.length;
    const lines = this.#lines.map((list) => list[number % list.length] ?? "");
    const entry = {
      title: this.#voice.diary.title.replace("{n}", String(this.#first + number)),
      text: lines.map((line) => (typeof line === "string" ? line : line[0])).join(this.#tongue.space),
      remarks: lines.flatMap((line): readonly Remark[] => {
        if (typeof line === "string") return [];
        const [, ...remark] = line;
        return [remark];
      }),
    };
    this.#entries.push(entry);
    return entry;
  }

  #article(
    c: string,
    parts: readonly string[],
    common: { t: string[]; i: string[] },
    remarks: readonly Remark[],
  ): Piece {
    const blocks = parts.map((part) => ({
      id: this.#chance.id().slice(0, 10),
      ...(part.startsWith("# ")
        ? { type: "header", data: { text: encodeURIComponent(part.slice(2)), level: 2 } }
        : { type: "paragraph", data: { text: encodeURIComponent(part) } }),
    }));
    const m = { blocks, version: "2.31.7" };
    return this.#piece("article", remarks, true, { c, m, ...common, s: { v: "a", version: 2 } });
  }

  /** Some clients send a single tag or picture without its list. */
  #asSent(list: readonly string[]): readonly string[] | string {
    const [only = ""] = list;
    return list.length === 1 && this.#entries.length % BETWEEN_SINGLES === 0 ? only : list;
  }

  #piece(tag: Piece["tag"], remarks: readonly Remark[], isSpecial: boolean, fields: Fields): Piece {
    return { tag, remarks, isSpecial, record: compact(this.#tongue.language, fields) };
  }
}

/** A post's record with every field that clients send. */
export function compact(language: string, { s, ...fields }: Fields): Readonly<Record<string, unknown>> {
  const settings = { a: ["cm", "r", "i", "u", "p"], v: "p", videos: [], image: "a", f: "0", ...s };
  const empty = { c: "", m: "", u: "", p: {}, t: [], i: [], txidEdit: "", txidRepost: "" };
  return { ...empty, l: language, s: settings, ...fields };
}
