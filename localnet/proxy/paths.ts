/** Answers the paths of a proxy that are not calls of a node. */
import type { CommentRecord, PostRecord, ProxyInfoRecord, ProxyPaths } from "../../src/net/wire";
import type { World } from "../contract";
import type { Captchas } from "./captchas";
import { Denial } from "./denial";
import type { FirstCoins } from "./first-coins";
import type { Nodes } from "./nodes";
import { previewPage } from "./previews";
import { signer } from "./signature";

export interface Surroundings {
  readonly world: World;
  readonly nodes: Nodes;
  readonly captchas: Captchas;
  readonly coins: FirstCoins;
  readonly session: string;
  /** Address of the folder of pictures. */
  readonly pictures: string;
}

type Data<Path extends keyof ProxyPaths> = ProxyPaths[Path]["data"];
type Answers = {
  readonly [Path in keyof ProxyPaths]: (data: Data<Path>, person: string) => ProxyPaths[Path]["answer"];
};

/** Here somebody has to be signed in. On other paths visitors may ask too, but a signature has to be right. */
const FOR_SOMEBODY: ReadonlySet<string> = new Set<keyof ProxyPaths>([
  "captcha",
  "captchaHex",
  "makecaptcha",
  "free/balance",
  "free/registration",
]);

export class Paths {
  readonly #answers: Answers;
  readonly #session: string;

  constructor({ world, nodes, captchas, coins, session, pictures }: Surroundings) {
    const info = (): ProxyInfoRecord => ({
      captcha: { hexCaptcha: captchas.kind === "hexagons" },
      wallet: { addresses: { registration: { ready: true, unspents: 1000 } } },
    });
    const preview = (url: string) => {
      const page = previewPage(url, pictures);
      if (!page) throw new Denial("nopreview");
      return page;
    };
    this.#session = session;
    this.#answers = {
      ping: () => ({ session, height: world.chain.height, node: nodes.select()?.key ?? "" }),
      info: () => ({ info: info() }),
      stats: () => ({ stats: [{ time: new Date().toISOString(), info: info() }] }),
      "nodes/select": ({ fixed }) => ({ node: nodes.select(fixed) }),
      "nodes/canchange": ({ node }) => ({ node: nodes.replace(node) }),
      "nodes/get": () => ({ nodes: nodes.list() }),
      peertubeserversList: () => ({ archivedPeertubeServers: [] }),
      captcha: ({ captcha }) => captchas.word(captcha),
      captchaHex: ({ captcha }) => captchas.hexagons(captcha),
      makecaptcha: (data) => captchas.answer(data),
      "free/balance": (data, person) => coins.give(data, person),
      "free/registration": (data, person) => ({ id: coins.give(data, person) }),
      "exchanges/history": () => ({ prices: {} }),
      urlPreview: ({ url }) => ({ og: preview(url) }),
      // Nobody here links to that site
      bitchute: () => ({}),
      urlPreviewFormatted: ({ url }) => {
        const page = previewPage(url, pictures);
        return page ? { success: true, meta: { ...page, image: { url: page.image } } } : { success: false, meta: {} };
      },
      "peertube/videos": ({ urls }) => {
        const contents = urls.map((link) => ({ u: encodeURIComponent(link) }));
        return (
          (world.records.enrich({ contents }) as { videos?: ProxyPaths["peertube/videos"]["answer"] }).videos ?? {}
        );
      },
      "translate/share": ({ txid, dl }) => {
        const post = first<PostRecord>(world, "getrawtransactionwithmessagebyid", [[txid]]);
        // Texts of posts are percent-encoded; an article's message is JSON
        const mark = encodeURIComponent(translated("", dl));
        return { ...post, c: post.c && mark + post.c, ...(post.type !== "article" && { m: post.m && mark + post.m }) };
      },
      "translate/comment": ({ id, dl }) => {
        const comment = first<CommentRecord>(world, "getcomments", ["", "", "", [id]]);
        const content = JSON.parse(comment.msg) as { message: string };
        return { ...comment, msg: JSON.stringify({ ...content, message: translated(content.message, dl) }) };
      },
    };
  }

  /** Nothing when there is no such path. */
  answer(path: string, body: Readonly<Record<string, unknown>>): { readonly data: unknown } | undefined {
    if (!Object.hasOwn(this.#answers, path)) return undefined;
    const { signature, state: _, ...data } = body;
    const person = signature !== undefined || FOR_SOMEBODY.has(path) ? signer(signature, this.#session) : "";
    const answer = this.#answers[path as keyof ProxyPaths] as (data: unknown, person: string) => unknown;
    return { data: answer(data, person) };
  }
}

function first<Record>({ records }: World, method: string, parameters: readonly unknown[]): Record {
  const found = records.answer(method, parameters)?.data as readonly Record[] | undefined;
  if (!found?.[0]) throw new Denial("notfound");
  return found[0];
}

/** Nobody here speaks other languages: the text comes back with a mark. */
function translated(text: string, language: string): string {
  return `[${language}] ${text}`;
}
