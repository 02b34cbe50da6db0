/** What apps ask of the network: nodes, prices, and their own servers, to which the person signs who they are. */
import { CodedError, codeOf } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import { nodeWords } from "../../net/failures";
import type { CallParameters, Method } from "../../net/proxy";
import { record, text, texts } from "../../payloads/reading";
import { action, type Actions, type Given } from "../action";
import { addressIn, atMost, listIn, MOST_ASKED, textIn, textsIn } from "../given";
import { checkSize } from "../measuring";
import { Outside, outsideAddress, pairsIn } from "../outgoing";
import { Answered } from "../questions";

/** The letters of all parameters for a node. */
const LETTERS = 1_000_000;
/** Keys have no business on the way to anybody's node, and a path is no method. */
const METHOD = /^(?!.*(?:key|priv))[a-z]+$/i;

export const actions: Actions = {
  rpc: action({
    read: (given) => {
      const method = textIn(given, "method");
      if (!METHOD.test(method)) throw new CodedError("method:notallowed");
      checkSize(given["parameters"], LETTERS);
      const cachetime = Number(record(given["options"])["cachetime"]) || 0;
      return { method: method as Method, parameters: listIn(given, "parameters") as CallParameters<Method>, cachetime };
    },
    run: async ({ method, parameters, cachetime }, { app, id }) => {
      try {
        if (cachetime > 0) return await app.zsdk.rpc(method, parameters, { cachetime, application: id });
        return await ask(app, method, parameters);
      } catch (error) {
        const code = codeOf(error);
        if (typeof code !== "number") throw error;
        throw new Answered({ code, message: nodeWords(error) ?? "" });
      }
    },
  }),

  "zsdk.userInfoLoad": action({
    read: (given) => {
      const { addresses, light, update } = given;
      const list = typeof addresses === "string" ? [addresses] : textsIn(given, "addresses", MOST_ASKED);
      return { addresses: list, light: Boolean(light), update: Boolean(update) };
    },
    run: async ({ addresses, light, update }, { app }) =>
      Object.fromEntries(await app.zsdk.userInfo.load(addresses, light, update)),
  }),

  fromToTransactions: action({
    account: true,
    read: (given) => {
      const messages = atMost(MOST_ASKED, texts(given["opreturn"]), "opreturn");
      return {
        from: addressIn(given, "addressFrom"),
        to: addressIn(given, "addressTo"),
        confirmations: Number(given["confirmations"]) || 0,
        search: {
          update: Boolean(given["update"]),
          ...(Number(given["depth"]) > 0 && { since: Number(given["depth"]) }),
          ...(messages.length > 0 && { messages }),
        },
      };
    },
    run: async ({ from, to, confirmations, search }, { app }) => {
      if (confirmations) await app.sdk.node.get.timepr().catch(() => {});
      const { currentBlock } = app.platform;
      if (confirmations && !currentBlock) throw new CodedError("actions_currentBlock_not_defined");
      const list = await app.sdk.transactions.getfromtotransactions(from, to, search);
      return confirmations ? list.filter(({ height }) => currentBlock - height >= confirmations) : list;
    },
  }),

  currency: action({
    read: () => {},
    run: async (_, { app }) => (await app.api.fetch("exchanges/history")).prices,
  }),

  authFetch: action({
    needs: ["authFetch"],
    account: true,
    read: readRequest,
    shown: ({ url }) => ({ words: url }),
    run: async ({ url, method, headers, data }, { app, id, address }) => {
      // These servers would let the app in with the signature, as if it were the person
      if ((await networkHosts(app)).has(new URL(url).hostname)) throw new CodedError("url:notallowed");
      // Whoever has signed in meanwhile hasn't been asked
      if (app.user.address.value !== address) throw new CodedError("closed");
      const body = JSON.stringify({ ...data, signature: await app.user.signature(id) });
      const answer = await Outside.of(app, id).ask({ url, method, headers, body });
      return JSON.parse(new TextDecoder().decode(answer.body)) as unknown;
    },
  }),

  registerForNotifications: action({
    needs: ["notifications"],
    account: true,
    read: () => {},
    run: async (_, { app, id, address }) => {
      const { push } = app.sdk;
      return push.addMiniappToken(id, address, await push.getNotificationsProxy());
    },
  }),
};

function ask<Name extends Method>({ api }: Pick<Application, "api">, method: Name, parameters: CallParameters<Name>) {
  return api.rpc(method, ...([parameters] as never));
}

function readRequest(given: Given, app: Application) {
  const { href: url } = outsideAddress(app, textIn(given, "url"));
  // Without a body there is no place for the signature
  const method = text(given["method"]) || "POST";
  return { url, method, headers: pairsIn(given, "headers"), data: record(given["data"]) };
}

async function networkHosts({ api, sdk }: Pick<Application, "api" | "sdk">): Promise<ReadonlySet<string>> {
  const videoServers = [...sdk.videos.archivedServers, ...(await sdk.peertubeHandler.allServers())];
  const hosts = [...api.get.proxies().map(({ host }) => host), ...videoServers];
  return new Set(hosts.flatMap((host) => (URL.canParse(`https://${host}`) ? new URL(`https://${host}`).hostname : [])));
}
