/**
 * Films that wait for their post: those on the account's own server, and those on others that this device remembers. A
 * server that doesn't answer takes none away.
 */
import { CodedError } from "../../base/coded-error";
import { composeLink, parselink } from "../../base/peertube-link";
import { urlextended } from "../../base/server-address";
import { waitPromise } from "../../base/wait";
import type { Application } from "../../frame/application";
import { listOf, record, text } from "../../payloads/reading";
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
/** Milliseconds after which a server counts as silent. */
const PATIENCE = 10_000;
/** Links that a node is asked for at once, and room for posts of others that show the same films. */
const LINKS = 20;
const ROOM = 200;
const KINDS = ["video", "audio", "vdxoffer", "vdxofferpaid"];
const DAY = 86_400_000;
/** After so many milliseconds servers delete films that weren't posted. */
export const KEPT = 21 * DAY;
const READY = 1;

export class UnpostedFilms {
  readonly #app: App;
  #films: readonly UnpostedFilm[] = [];
  /** Ids of films that have a post of their author. */
  readonly #posted = new Set<string>();
  /** Ids of films that were removed here: an earlier answer may still name them. */
  readonly #removed = new Set<string>();
  /** Marks the latest `load`: what comes of an earlier one doesn't count. */
  #look: symbol | undefined;
  /** The account's server didn't list all of its films. */
  isListMissing = false;
  /** No node could say which of them are posted. */
  arePostsUnknown = false;

  constructor(app: App) {
    this.#app = app;
  }

  /** The newest first. */
  get films(): readonly UnpostedFilm[] {
    return this.#films.filter(({ id }) => !this.#posted.has(id) && !this.#removed.has(id));
  }

  /**
   * Looks for the films. `host` is the account's own server; nothing if that doesn't let the person in. What stood here
   * stays unless a server says otherwise. `partly` is called once the films of `host` are here: others may take their
   * time. Answers false if another look has begun meanwhile.
   */
  async load(host: string | undefined, partly = () => {}): Promise<boolean> {
    const { sdk } = this.#app;
    const look = (this.#look = Symbol("look"));
    const before = new Set(this.#films.map(({ id }) => id));
    const { listed, isWhole } = host === undefined ? { listed: [], isWhole: false } : await this.#listed(host);
    const own = new Set(listed.map(({ id }) => id));
    const remembered = (await sdk.videos.unposted()).filter((link) => !own.has(parselink(link).id));
    const elsewhere = new Set(remembered.map((link) => parselink(link).id));
    const asked = this.#askAll(remembered);
    await sdk.node.get.isKnown();
    if (look !== this.#look) return false;
    // A film that `host` doesn't list has gone only if it told all of its films. One that arrived meanwhile wasn't
    // there before
    const hasGone = (id: string) => isWhole && before.has(id) && !elsewhere.has(id);
    const isOwnKnown = await this.#take(look, listed, hasGone);
    if (look !== this.#look) return false;
    this.isListMissing = host !== undefined && !isWhole;
    this.arePostsUnknown = !isOwnKnown;
    if (listed.length > 0) partly();
    const areOthersKnown = await this.#take(look, await asked, (id) => elsewhere.has(id));
    if (look !== this.#look) return false;
    this.arePostsUnknown = !isOwnKnown || !areOthersKnown;
    return true;
  }

  /**
   * Puts the films that were found in the place of what stood here, unless another look has begun. Answers whether
   * nodes have said which of them have a post.
   */
  async #take(
    look: symbol | undefined,
    found: readonly UnpostedFilm[],
    hasGone: (id: string) => boolean,
  ): Promise<boolean> {
    const links = found.flatMap(({ link }) => asPosted(link));
    const posted = await this.#postedAmong(links).catch(() => undefined);
    if (look !== this.#look) return false;
    const ids = new Set(found.map(({ id }) => id));
    const now = this.now;
    this.#films = [...found, ...this.#films.filter(({ id }) => !ids.has(id) && !hasGone(id))]
      .filter(({ published }) => !published || now - published.getTime() < KEPT)
      .toSorted((one, other) => timeOf(other) - timeOf(one));
    this.#mark(links, posted);
    for (const link of posted ?? []) if (links.includes(link)) await this.#app.sdk.videos.forgetUnposted(link);
    return posted !== undefined;
  }

  /** Asks other servers for the films that this device remembers. One that has been silent isn't waited for again. */
  async #askAll(links: readonly string[]): Promise<readonly UnpostedFilm[]> {
    const found: UnpostedFilm[] = [];
    const silent = new Set<string>();
    for (let start = 0; start < links.length; start += AT_ONCE) {
      const some = links.slice(start, start + AT_ONCE);
      const films = await Promise.all(some.map((link) => this.#ask(link, silent.has(parselink(link).host))));
      for (const film of films) {
        if (film) found.push(film);
        if (film?.state === "silent") silent.add(film.host);
      }
    }
    return found;
  }

  /** The time by the network's clock: servers delete films by that. */
  get now(): number {
    return Date.now() + this.#app.platform.timeDifference * 1000;
  }

  /** The films on the account's own server, as far as it has told them. */
  async #listed(host: string): Promise<{ readonly listed: readonly UnpostedFilm[]; readonly isWhole: boolean }> {
    const listed: UnpostedFilm[] = [];
    try {
      for (let start = 0; ; start += PAGE) {
        const query = { start, count: PAGE, sort: "-createdAt" };
        const page = await this.#app.sdk.peertubeHandler.getMyAccountVideos(query, { host });
        listed.push(...page.map((video) => filmOf(linkOf(video, host), video)));
        if (page.length < PAGE) return { listed, isWhole: true };
      }
    } catch {
      return { listed, isWhole: false };
    }
  }

  /** Asks a film's own server. Answers nothing if that doesn't know the film any more. */
  async #ask(link: string, isSilent = false): Promise<UnpostedFilm | undefined> {
    const { peertubeHandler, videos } = this.#app.sdk;
    const { id, host } = parselink(link);
    try {
      if (isSilent) throw new CodedError("network");
      const silence = waitPromise(PATIENCE).then(() => Promise.reject(new CodedError("network")));
      return filmOf(link, await Promise.race([peertubeHandler.getDirectVideoInfo(id, { host }), silence]));
    } catch (error) {
      const known = this.#films.find((film) => film.id === id);
      if (statusOf(error) !== 404) return known ? { ...known, state: "silent" } : filmOf(link);
      await videos.forgetUnposted(link);
      return undefined;
    }
  }

  /** Notes which films have a post, also one that is still on its way. */
  #mark(links: readonly string[], posted: readonly string[] | undefined): void {
    const me = this.#app.user.address.value;
    const waiting = this.#app.zsdk.share.expected(({ actor, editing }) => actor === me && !editing);
    if (posted) for (const link of links) this.#posted.delete(parselink(link).id);
    for (const link of [...(posted ?? []), ...waiting.map(({ url }) => url)]) this.#posted.add(parselink(link).id);
  }

  /** Those of the links that the person has posted. Others may have posted them, too, which doesn't count. */
  async #postedAmong(links: readonly string[], room = ROOM): Promise<readonly string[]> {
    const me = this.#app.user.address.value;
    const posted: string[] = [];
    for (let start = 0; start < links.length; start += LINKS) {
      const some = links.slice(start, start + LINKS);
      const answer = await this.#app.api.rpc("searchlinks", [some, KINDS, 0, room]);
      const posts = this.#app.zsdk.share.cleanData(listOf(answer));
      posted.push(...posts.flatMap(({ address, u }) => (address === me ? text(u) : [])));
      // The answer is full and may lack some posts, so each link is asked for by itself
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
    this.#removed.add(id);
  }

  /** A film has arrived, or was changed. */
  async refresh(link: string): Promise<void> {
    const film = await this.#ask(link);
    if (!film) return;
    const isThere = this.#films.some(({ id }) => id === film.id);
    this.#films = isThere ? this.#films.map((one) => (one.id === film.id ? film : one)) : [film, ...this.#films];
  }

  /**
   * Looks again at films that their servers were preparing. If a server doesn't answer, its film can be posted: the
   * server decides then.
   */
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

/** A live stream becomes a film like any other once it has ended. Its post still calls it a stream. */
function asPosted(link: string): readonly string[] {
  return link.endsWith("/stream") ? [link] : [link, `${link}/stream`];
}

function linkOf({ channel, uuid, isAudio, isLive }: ServerRecord, host: string): string {
  return composeLink(text(record(channel)["host"]) || host, text(uuid), isAudio === true, isLive === true);
}

/** The picture of a film as its own server tells it. */
export function pictureOf({ previewPath, thumbnailPath }: ServerRecord, host: string): string {
  const path = text(previewPath) || text(thumbnailPath);
  return path && urlextended(host + path).current;
}

function filmOf(link: string, video?: ServerRecord): UnpostedFilm {
  const { id, host } = parselink(link);
  const { name, description, createdAt, publishedAt, state, duration, isLive } = video ?? {};
  const published = new Date(text(publishedAt) || text(createdAt));
  const isReady = isLive === true || !state || Number(record(state)["id"]) === READY;
  return {
    id,
    link,
    host,
    name: text(name),
    description: text(description),
    published: Number.isNaN(published.getTime()) ? undefined : published,
    state: video ? (isReady ? "ready" : "processed") : "silent",
    picture: video ? pictureOf(video, host) : "",
    duration: Number(duration) || 0,
    isLive: isLive === true,
  };
}

function timeOf({ published }: UnpostedFilm): number {
  return published?.getTime() ?? Infinity;
}
