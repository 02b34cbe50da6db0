/**
 * Films that wait for their post: those on the account's own server, and those on others that this device remembers. Whoever doesn't answer takes
 * none away.
 */
import { composeLink, parselink } from "../../base/peertube-link";
import { urlextended } from "../../base/server-address";
import type { Application } from "../../frame/application";
import { record, text } from "../../payloads/reading";
import type { ServerRecord } from "../../video/peertubeHandler.service";
import { statusOf } from "../../video/requests";

type App = Pick<Application, "api" | "platform" | "sdk" | "user" | "zsdk">;

export interface UnpostedFilm {
  readonly id: string;
  readonly link: string;
  readonly host: string;
  readonly name: string;
  readonly description: string;
  /** Nothing when its server doesn't say, or doesn't answer. */
  readonly published: Date | undefined;
  readonly state: "ready" | "processed" | "silent";
  readonly picture: string;
  readonly duration: number;
  readonly isLive: boolean;
}

/** As many as servers give at once. */
const PAGE = 100;
/** Films whose own servers are asked at once. */
const AT_ONCE = 6;
/** Links that a node is asked for at once, and room for posts of others that show the same films. */
const LINKS = 20;
const ROOM = 200;
const KINDS = ["video", "vdxoffer", "vdxofferpaid"];
const DAY = 86_400_000;
/** Then servers delete what wasn't posted. */
export const KEPT = 21 * DAY;
const READY = 1;

export class UnpostedFilms {
  readonly #app: App;
  #films: readonly UnpostedFilm[] = [];
  /** Ids of films that have a post of their author. */
  readonly #posted = new Set<string>();
  /** The account's server didn't list its films. */
  isListMissing = false;
  /** No node could say which of them are posted. */
  arePostsUnknown = false;

  constructor(app: App) {
    this.#app = app;
  }

  /** The newest first. */
  get films(): readonly UnpostedFilm[] {
    return this.#films.filter(({ id }) => !this.#posted.has(id));
  }

  /** `host` is the account's own server; nothing when it doesn't let the person in. */
  async load(host: string | undefined): Promise<void> {
    const { sdk } = this.#app;
    this.isListMissing = false;
    const listed = host === undefined ? [] : await this.#listed(host).catch(() => void (this.isListMissing = true));
    const found = new Map((listed ?? []).map((film) => [film.id, film]));
    const remembered = (await sdk.videos.unposted()).filter((link) => !found.has(parselink(link).id));
    for (let start = 0; start < remembered.length; start += AT_ONCE) {
      const films = await Promise.all(remembered.slice(start, start + AT_ONCE).map((link) => this.#ask(link)));
      for (const film of films) if (film) found.set(film.id, film);
    }
    await sdk.node.get.isKnown();
    const now = this.now;
    const films = [...found.values()].filter(({ published }) => !published || now - published.getTime() < KEPT);
    await this.#look(films);
    this.#films = films.toSorted((one, other) => timeOf(other) - timeOf(one));
  }

  /** What the network's clock says: others delete by it. */
  get now(): number {
    return Date.now() + this.#app.platform.timeDifference * 1000;
  }

  async #listed(host: string): Promise<readonly UnpostedFilm[]> {
    const films: UnpostedFilm[] = [];
    for (let start = 0; ; start += PAGE) {
      const query = { start, count: PAGE, sort: "-createdAt" };
      const page = await this.#app.sdk.peertubeHandler.getMyAccountVideos(query, { host });
      films.push(...page.map((video) => filmOf(linkOf(video, host), video)));
      if (page.length < PAGE) return films;
    }
  }

  /** Its own server; nothing when that doesn't know it any more. */
  async #ask(link: string): Promise<UnpostedFilm | undefined> {
    const { peertubeHandler, videos } = this.#app.sdk;
    const { id, host } = parselink(link);
    try {
      return filmOf(link, await peertubeHandler.getDirectVideoInfo(id, { host }));
    } catch (error) {
      if (statusOf(error) !== 404) return filmOf(link);
      await videos.forgetUnposted(link);
      return undefined;
    }
  }

  /** Which of them have a post. Others may have linked them, too. */
  async #look(films: readonly UnpostedFilm[]): Promise<void> {
    const { sdk, user, zsdk } = this.#app;
    const me = user.address.value;
    const links = films.map(({ link }) => link);
    const waiting = zsdk.share.expected(({ actor, editing }) => actor === me && !editing).map(({ url }) => url);
    this.arePostsUnknown = false;
    const known = await this.#postedAmong(links).catch(() => void (this.arePostsUnknown = true));
    if (known) {
      this.#posted.clear();
      for (const link of known) if (links.includes(link)) await sdk.videos.forgetUnposted(link);
    }
    for (const link of [...(known ?? []), ...waiting]) this.#posted.add(parselink(link).id);
  }

  async #postedAmong(links: readonly string[], room = ROOM): Promise<readonly string[]> {
    const me = this.#app.user.address.value;
    const posted: string[] = [];
    for (let start = 0; start < links.length; start += LINKS) {
      const some = links.slice(start, start + LINKS);
      const answer = await this.#app.api.rpc("searchlinks", [some, KINDS, 0, room], { rpc: { ex: true } });
      const posts = this.#app.zsdk.share.cleanData(answer);
      posted.push(...posts.flatMap(({ address, u }) => (address === me ? text(u) : [])));
      // There may be more of them: each link by itself has room for its own
      if (posts.length >= room && some.length > 1)
        for (const link of some) posted.push(...(await this.#postedAmong([link])));
    }
    return posted;
  }

  /** A post was sent, refused or deleted. Answers whether that changes the list. */
  posted(link: string, isPosted: boolean): boolean {
    const { id } = parselink(link);
    if (!id || this.#posted.has(id) === isPosted) return false;
    if (isPosted) this.#posted.add(id);
    else this.#posted.delete(id);
    return this.#films.some((film) => film.id === id);
  }

  removed(id: string): void {
    this.#films = this.#films.filter((film) => film.id !== id);
  }

  /** A film has arrived, or was changed. */
  async refresh(link: string): Promise<void> {
    const film = await this.#ask(link);
    if (!film) return;
    const isThere = this.#films.some(({ id }) => id === film.id);
    this.#films = isThere ? this.#films.map((one) => (one.id === film.id ? film : one)) : [film, ...this.#films];
  }

  /** Those that their servers are still preparing. One whose server doesn't answer can be posted: it decides then. */
  async lookAtProcessed(): Promise<void> {
    const { peertubeHandler } = this.#app.sdk;
    const processed = this.#films.filter(({ state }) => state === "processed");
    const news = processed.map(async (film) => {
      const { id, host, link } = film;
      const ready = { ...film, state: "ready" } as const;
      const now = await peertubeHandler.getDirectVideoInfo(id, { host }).then(
        (video) => filmOf(link, video),
        () => ready,
      );
      return [id, now] as const;
    });
    const known = new Map(await Promise.all(news));
    this.#films = this.#films.map((film) => known.get(film.id) ?? film);
  }
}

function linkOf({ channel, uuid, isAudio, isLive }: ServerRecord, host: string): string {
  return composeLink(text(record(channel)["host"]) || host, text(uuid), isAudio === true, isLive === true);
}

function filmOf(link: string, video?: ServerRecord): UnpostedFilm {
  const { id, host } = parselink(link);
  const { name, description, createdAt, publishedAt, state, duration, isLive, previewPath, thumbnailPath } =
    video ?? {};
  const published = new Date(text(publishedAt) || text(createdAt));
  const picture = text(previewPath) || text(thumbnailPath);
  const isReady = isLive === true || !state || Number(record(state)["id"]) === READY;
  return {
    id,
    link,
    host,
    name: text(name),
    description: text(description),
    published: Number.isNaN(published.getTime()) ? undefined : published,
    state: video ? (isReady ? "ready" : "processed") : "silent",
    picture: picture && urlextended(host + picture).current,
    duration: Number(duration) || 0,
    isLive: isLive === true,
  };
}

function timeOf({ published }: UnpostedFilm): number {
  return published?.getTime() ?? Infinity;
}
