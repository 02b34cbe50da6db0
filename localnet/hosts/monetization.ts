/**
 * Tells what authors have earned and what people have paid for reach. Its figures come from the world's own posts and boosts; `extra` adds as many
 * records as a test wants to see.
 */
import type { ProjectConfig } from "../../src/page/configuration";
import type { World } from "../contract";
import type { HostFile } from "../hosts";
import { Faults } from "../proxy/faults";
import { LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly monetization: MonetizationServer;
  }
}

interface Asked {
  readonly Addresses: readonly string[];
  readonly StartDate: number;
  readonly EndDate: number;
}

/** Anybody reads it in the page's configuration, and it opens nothing but these figures. */
const AUTH = "ZmlndXJlczpmb3IgZXZlcnlib2R5";
const COIN = 100_000_000;

export class MonetizationServer extends LocalServer {
  readonly faults = new Faults<`api/monetization/${"content" | "boost"}performance`>();
  /** Records of posts beside the true ones, for whoever asks. */
  extra = 0;
  /** Answered in place of the true records. */
  instead: unknown;
  protected override readonly allowedHeaders = "accept, authorization, content-type";
  readonly #world: () => World;

  constructor(world: () => World) {
    super();
    this.#world = world;
  }

  get configuration(): ProjectConfig {
    const monetization = { url: `localhost:${this.port}`, auth: AUTH };
    return { servers: { production: { monetization }, test: { monetization } } };
  }

  protected answer({ method, path, headers, body }: Question): Reply {
    if (headers.authorization !== `Basic ${AUTH}`) return { status: 401, body: { error: "auth" } };
    const [, kind] = /^api\/monetization\/(\w+)$/.exec(path) ?? [];
    if (method !== "POST" || !kind) return { status: 404, body: { error: "path" } };
    if (this.instead !== undefined) return { status: 200, body: this.instead };
    const asked = JSON.parse(body.toString()) as Asked;
    const isAsked = ({ time }: { readonly time: number }) => time >= asked.StartDate && time < asked.EndDate;
    if (kind === "contentperformance")
      return { status: 200, body: asked.Addresses.flatMap((address) => this.#posts(address, asked)).filter(isAsked) };
    if (kind === "boostperformance")
      return { status: 200, body: asked.Addresses.flatMap((address) => this.#boosts(address)).filter(isAsked) };
    return { status: 404, body: { error: "path" } };
  }

  protected refuse(error: number | string): Reply {
    return typeof error === "number" ? { status: error } : { status: 400, body: { error } };
  }

  #posts(address: string, { StartDate, EndDate }: Asked): readonly { readonly time: number }[] {
    const { data } =
      this.#world().records.answer("getprofilefeed", [0, "", 1000, "", [], [], [], [], [], "", address, ""]) ?? {};
    const { contents = [] } = (data ?? {}) as { readonly contents?: readonly PostFigures[] };
    const own = contents.map(({ txid, time, scoreCnt = 0, comments = 0 }) => ({
      addressHash: address,
      rootTxHash: txid,
      time: Number(time),
      scoresCount: Number(scoreCnt),
      scoresCountFromSharks: Math.floor(Number(scoreCnt) / 3),
      commentsCount: comments,
      commentsCountFromSharks: 0,
      reward: Number(scoreCnt) * 0.015,
    }));
    const step = (EndDate - StartDate) / Math.max(this.extra, 1);
    const more = Array.from({ length: this.extra }, (_, place) => ({
      addressHash: address,
      rootTxHash: own[place % Math.max(own.length, 1)]?.rootTxHash ?? "",
      time: Math.floor(StartDate + place * step),
      scoresCount: place % 7,
      scoresCountFromSharks: place % 3,
      commentsCount: place % 5,
      commentsCountFromSharks: place % 2,
      reward: (place % 11) / 100,
    }));
    return [...own, ...more];
  }

  #boosts(address: string): readonly { readonly time: number }[] {
    const { data } = this.#world().records.answer("getboostsbyaddress", [address, 0, "sent", 1000, 0]) ?? {};
    const { boosts = [] } = (data ?? {}) as { readonly boosts?: readonly BoostFigures[] };
    const asked = [...new Set(boosts.map(({ contentTxid }) => contentTxid))];
    const posts = this.#world().records.answer("getrawtransactionwithmessagebyid", [asked])?.data ?? [];
    const times = new Map((posts as readonly PostFigures[]).map((post) => [post.txid, Number(post.time)]));
    return boosts.map(({ time, boostAmount, contentTxid }) => ({
      boostAddressHash: address,
      time: Number(time),
      // The real server counts one base unit too many
      amountBoost: Math.round(boostAmount * COIN) + 1,
      contentRootTxHash: contentTxid,
      contentTime: times.get(contentTxid),
    }));
  }
}

interface PostFigures {
  readonly txid: string;
  readonly time: number | string;
  readonly scoreCnt?: number | string;
  readonly comments?: number;
}

interface BoostFigures {
  readonly time: number | string;
  readonly boostAmount: number;
  readonly contentTxid: string;
}

export default { open: ({ world }) => new MonetizationServer(world) } satisfies HostFile<"monetization">;
