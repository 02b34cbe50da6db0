/** Answers node methods: those about coins from the chain, all others from the records. */
import type { NodeMethods } from "../../src/net/wire/node";
import type { TransactionRecord } from "../../src/net/wire/records";
import { Refusal, type OfTheChain, type World } from "../contract";
import { activitiesOf } from "./activities";
import { completed } from "./feeds";
import type { Nodes } from "./nodes";
import { missedBy } from "./notices";
import { VideoServers } from "./videos";

type Answers = {
  readonly [Method in Exclude<OfTheChain, "estimateSmartFee">]: (
    ...parameters: NodeMethods[Method]["parameters"]
  ) => NodeMethods[Method]["answer"];
};

const UNKNOWN_METHOD = -32_601;
const WRONG_PARAMETERS = -32_602;

export class NodeCalls {
  readonly #world: World;
  readonly #videoServers: VideoServers;
  readonly #answers: Answers;

  constructor(world: World, nodes: Nodes, videoServers = new VideoServers(world)) {
    const { chain } = world;
    this.#world = world;
    this.#videoServers = videoServers;
    this.#answers = {
      getnodeinfo: () => chain.info(),
      getpeerinfo: () => nodes.list().map(({ host, port }) => ({ addr: `${host}:${port}` })),
      txunspent: (addresses) => chain.unspent(addresses),
      // The one method whose answer has two forms
      getrawtransaction: (txid, form) =>
        form === 0 ? (chain.bytes(txid) as unknown as TransactionRecord) : chain.transaction(txid),
      getaddresstransactions: (addresses, height, page, count) =>
        chain
          .touching(addresses)
          .filter((transaction) => height === 0 || (transaction.height ?? Infinity) <= height)
          .slice(page * count, (page + 1) * count),
      getfromtotransactions: (from, to, since, messages) => chain.transfers(from, to, since, messages),
      getactivities: (address, height, _, filters) => activitiesOf(address, height, filters, world),
      getmissedinfo: (address, from, count) => missedBy(address, from, count, world),
      sendrawtransaction: (hex) => chain.send(hex),
      sendrawtransactionwithmessage: (hex, record, kind) => chain.send(hex, record, kind),
    };
  }

  /** The same with what a proxy adds to pages of posts. */
  answerMore(method: string, parameters: readonly unknown[]): unknown {
    return completed(method, this.answer(method, parameters), this.#world, this.#videoServers);
  }

  answer(method: string, parameters: readonly unknown[]): unknown {
    try {
      if (Object.hasOwn(this.#answers, method)) {
        const answer = this.#answers[method as keyof Answers] as (...parameters: readonly unknown[]) => unknown;
        return answer(...parameters);
      }
      const answer = this.#world.records.answer(method, parameters);
      if (answer) return answer.data;
    } catch (error) {
      if (error instanceof Refusal) throw error;
      throw new Refusal(WRONG_PARAMETERS, `${method}: ${String(error)}`);
    }
    throw new Refusal(UNKNOWN_METHOD, "methodnotallowed");
  }
}
