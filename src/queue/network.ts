/** The queue's way to the network: which calls of the client it makes, and how their answers are read. */
import { CodedError, codeOf } from "../base/coded-error";
import type { Api } from "../net/api";
import { isUnanswered, NetworkFailure } from "../net/failures";
import type { NodeOptions } from "../net/wire/node";
import type { TransactionRecord, UnspentRecord } from "../net/wire/records";
import type { QueueNetwork } from "./host";

const EVERYTHING = 9_999_999;
/** So many of the gateway's nodes are asked one by one. */
const VOICES = 3;

export function queueNetwork(api: Pick<Api, "rpc" | "rpcwide" | "fetchauth" | "get">): QueueNetwork {
  return {
    unspent: async (addresses) => {
      const coins: unknown = await api.rpc("txunspent", [addresses, 1, EVERYTHING]);
      // An empty list may arrive as an empty record
      return Array.isArray(coins) ? (coins as readonly UnspentRecord[]) : [];
    },
    transaction: async (txid) => {
      const record = await api.rpc("getrawtransaction", [txid, 1]);
      if (!isRecordOf(txid, record)) throw new NetworkFailure();
      return record;
    },
    async *bytes(txid) {
      const ask = (proxy?: string, rpc: NodeOptions = {}) =>
        api.rpc("getrawtransaction", [txid, 0], { proxy, rpc }).catch(() => undefined);
      yield await ask();
      const current = api.get.currentstring();
      for (const { id, localNodeProxy } of api.get.proxies()) {
        for (const fnode of localNodeProxy?.voices(VOICES) ?? []) yield await ask(id, { fnode });
        if (id !== current && !localNodeProxy) yield await ask(id);
      }
    },
    transactionWide: async (txid) => {
      const gateway = api.get.proxies().find(({ localNodeProxy }) => localNodeProxy);
      const nodes = gateway?.localNodeProxy?.voices(VOICES) ?? [];
      const ask = (fnode: string) =>
        api.rpc("getrawtransaction", [txid, 1], { proxy: gateway, rpc: { fnode } }).then(
          (data) => ({ data }),
          // The gateway wraps what the node has said, which is the cause
          ({ cause }: Error) => ({ error: cause }),
        );
      const [outcomes, words] = await Promise.all([
        api.rpcwide("getrawtransaction", [txid, 1]),
        Promise.all(nodes.map(ask)),
      ]);
      // The gateway only repeats what one of its nodes says
      const others = [...outcomes].flatMap(([id, outcome]) => (id === gateway?.id ? [] : outcome));
      return [...others, ...words].map((outcome) => {
        if ("error" in outcome) return new CodedError(codeOf(outcome.error), { cause: outcome.error });
        return isRecordOf(txid, outcome.data) ? outcome.data : new CodedError("network");
      });
    },
    send: (hex, until, record, kind = "") =>
      record
        ? api.rpc("sendrawtransactionwithmessage", [hex, record, kind], { until })
        : api.rpc("sendrawtransaction", [hex], { until }),
    feeRate: async () => (await api.rpc("estimateSmartFee", [1])).feerate,
    proxyWithCoins: async (isQuiet, asked) => {
      if (asked !== undefined && api.get.byid(asked)) return asked;
      try {
        return (await api.get.proxywithwalletls(isQuiet)).id;
      } catch (error) {
        // If no proxy has answered, the connection is at fault: that doesn't mean that no proxy has coins
        const { errors } = Object((error as Error).cause) as { readonly errors?: readonly unknown[] };
        throw errors && errors.length > 0 && errors.every(isUnanswered) ? errors[0] : error;
      }
    },
    requestCoins: (proxy, request) => api.fetchauth("free/balance", request, { proxy }),
  };
}

/** An empty answer says neither that a transaction has arrived nor that it hasn't. */
function isRecordOf(txid: string, answer: TransactionRecord | null): boolean {
  return answer?.txid === txid;
}
