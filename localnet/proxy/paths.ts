/** Answers the paths of a proxy that are not calls of a node. */
import type { ProxyPaths } from "../../src/net/wire/proxy";
import type { PostRecord } from "../../src/net/wire/records";
import type { World } from "../contract";
import type { ProxyAdministration } from "./administration";
import { ask } from "./ask";
import type { Captchas } from "./captchas";
import { Denial } from "./denial";
import type { FirstCoins } from "./first-coins";
import type { Nodes } from "./nodes";
import { previewPage } from "./previews";
import { priceHistory } from "./prices";
import { pushPaths } from "./push";
import { report, statistics, type Reported } from "./report";
import { signer } from "./signature";
import type { VideoServers } from "./videos";

export interface Surroundings {
  readonly world: World;
  readonly nodes: Nodes;
  readonly captchas: Captchas;
  readonly coins: FirstCoins;
  readonly session: string;
  /** Address of the folder of pictures. */
  readonly pictures: string;
  readonly videoServers: VideoServers;
  /** Hosts of video servers that are closed. */
  readonly closedHosts: readonly string[];
  readonly administration: ProxyAdministration;
  readonly reported: Reported;
}

type Data<Path extends keyof ProxyPaths> = ProxyPaths[Path]["data"];
type Answers = {
  readonly [Path in keyof ProxyPaths]: (
    data: Data<Path>,
    person: string,
  ) => ProxyPaths[Path]["answer"] | Promise<ProxyPaths[Path]["answer"]>;
};

/** Visitors may read these. But whoever says that they are signed in has to prove it. */
const SIGNED: ReadonlySet<string> = new Set<keyof ProxyPaths>([
  "info",
  "stats",
  "translate/share",
  "translate/comment",
]);
/** Here somebody has to be signed in. */
const FOR_SOMEBODY: ReadonlySet<string> = new Set<keyof ProxyPaths>([
  "captcha",
  "captchaHex",
  "makecaptcha",
  "free/balance",
  "free/registration",
  "firebase/info",
  "firebase/mytokens",
  "firebase/set",
  "firebase/settings",
  "firebase/revokedevice",
  "firebase/revoke",
  "miniapp/addToken",
  "miniapp/checkToken",
]);

export class Paths {
  readonly #answers: Answers;
  readonly #session: string;
  readonly #administration: ProxyAdministration;

  constructor(surroundings: Surroundings) {
    const { world, nodes, captchas, coins, session, pictures, videoServers, closedHosts } = surroundings;
    const { administration, reported } = surroundings;
    const preview = (url: string) => {
      const page = previewPage(url, pictures);
      if (!page) throw new Denial("nopreview");
      return page;
    };
    this.#session = session;
    this.#administration = administration;
    this.#answers = {
      ping: () => ({ session, height: world.chain.height, node: nodes.select()?.key ?? "" }),
      info: () => ({ info: report(reported) }),
      stats: () => ({ stats: statistics(reported) }),
      manage: (command) => administration.command(command),
      ...administration.orders,
      "nodes/chain": () => ({ chain: nodes.forks(world) }),
      "nodes/select": ({ fixed }) => ({ node: nodes.select(fixed) }),
      "nodes/canchange": ({ node }) => ({ node: nodes.replace(node) }),
      "nodes/get": () => ({ nodes: nodes.list() }),
      peertubeserversList: () => ({ archivedPeertubeServers: closedHosts }),
      captcha: ({ captcha }) => captchas.word(captcha),
      captchaHex: ({ captcha }) => captchas.hexagons(captcha),
      makecaptcha: (data) => captchas.answer(data),
      "free/balance": (data, person) => coins.give(data, person),
      "free/registration": (data, person) => ({ id: coins.give(data, person) }),
      "exchanges/history": () => ({ prices: priceHistory(world.clock()) }),
      urlPreview: ({ url }) => ({ og: preview(url) }),
      bitchute: ({ url }) => {
        const og = preview(url);
        return { og, video: { as: "iframe", preview: og.image } };
      },
      urlPreviewFormatted: ({ url }) => {
        const page = previewPage(url, pictures);
        return page ? { success: 1, meta: { ...page, image: { url: page.image } } } : { success: 0, meta: {} };
      },
      "peertube/videos": ({ urls, ...how }) => videoServers.tell(urls, how),
      "peertube/roys": () => videoServers.groups(),
      "peertube/best": ({ roy }) => videoServers.best(roy),
      "peertube/allservers": () => videoServers.all(),
      "peertube/getHosts": () => videoServers.addresses(),
      "peertube/getHostIp": ({ host }) => videoServers.addressOf(host),
      "slidemodule/get": ({ tag }) => {
        const { contents } = ask(world, "gethistoricalstrip", 0, "", 20, "", [tag], [], [], [], []);
        const slides = contents.map(({ txid, time }) => ({ txid, dt: new Date(time * 1000).toISOString() }));
        return [...slides.slice(0, 3), ...slides.toReversed()];
      },
      ...pushPaths(() => ask(world, "gethistoricalstrip", 0, "", 1, "", [], [], [], [], []).contents[0]?.txid ?? ""),
      "translate/share": ({ txid, dl }) => {
        const post = found(ask(world, "getrawtransactionwithmessagebyid", [txid])) as PostRecord;
        // Texts of posts are percent-encoded; an article's message is JSON, in which they are so once more
        const mark = encodeURIComponent(translated("", dl));
        const text = encodeURIComponent('"text":"');
        const isArticle = post.type === "article";
        const m = isArticle ? post.m.replaceAll(text, text + encodeURIComponent(mark)) : post.m && mark + post.m;
        return { ...post, c: post.c && mark + post.c, m };
      },
      "translate/comment": ({ id, dl }) => {
        const comment = found(ask(world, "getcomments", "", "", "", [id]));
        const content = JSON.parse(comment.msg) as { message: string };
        return { ...comment, msg: JSON.stringify({ ...content, message: translated(content.message, dl) }) };
      },
    };
  }

  /** Nothing when there is no such path. */
  async answer(path: string, body: Readonly<Record<string, unknown>>): Promise<{ readonly data: unknown } | undefined> {
    if (!Object.hasOwn(this.#answers, path)) return undefined;
    const { signature, state, ...data } = body;
    const isForAdmins = path === "manage" || path === "notifications/stats" || path in this.#administration.orders;
    const needsProof = FOR_SOMEBODY.has(path) || ((isForAdmins || SIGNED.has(path)) && state !== undefined);
    const person = signature !== undefined || needsProof ? signer(signature, this.#session) : "";
    if (isForAdmins) this.#administration.admit(person, data["action"]);
    const answer = this.#answers[path as keyof ProxyPaths] as (data: unknown, person: string) => unknown;
    return { data: await answer(data, person) };
  }
}

function found<Record>([first]: readonly Record[]): Record {
  if (first === undefined) throw new Denial("notfound");
  return first;
}

/** Nobody here speaks other languages: the text comes back with a mark. */
function translated(text: string, language: string): string {
  return `[${language}] ${text}`;
}
