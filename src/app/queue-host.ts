/** What the queue gets from the application: its way to the network, a place to note things down, and the person's keys. */
import { codeOf } from "../base/coded-error";
import { waitPromise } from "../base/wait";
import { exclusively } from "../page/taking-turns";
import type { QueueHost, QueueNetwork, QueueStorage } from "../queue/host";
import { queueNetwork } from "../queue/network";
import { CACHE } from "../records/record-store";
import type { CorvellaApplication } from "./application";

/** Milliseconds until a proxy that has refused a captcha is asked for another one: some refuse them all. */
const CAPTCHA_AGAIN = 1000;

const firstCoins = () => import("../platform/session/first-coins");

export function queueHost(app: CorvellaApplication): QueueHost {
  return {
    network: networkOf(app),
    storage: queueStorage(app),
    prompts: {
      captcha: async (reason, proxy) => (await firstCoins()).askCaptcha(app, reason, proxy),
      support: (...about) => void firstCoins().then(({ offerSupport }) => offerSupport(app)(...about), reportError),
      changeUserName: async () => (await firstCoins()).askForName(app),
    },
    test: app.test,
    now: () => Date.now(),
    timeDifference: () => app.platform.timeDifference,
    knowsTime: () => app.sdk.node.get.isKnown(),
    random: () => Math.random(),
    signedIn() {
      const keyPair = app.user.keys();
      return keyPair && { address: app.user.address.value, keyPair };
    },
    walletAddresses: () => app.user.wallet,
    videoReady: (url) => app.sdk.videos.ready(url),
    log: (payload) => app.Logger.error({ err: "TRANSACTION_ERROR", code: 802, payload }),
  };
}

function networkOf({ api, sdk }: CorvellaApplication): QueueNetwork {
  const network = queueNetwork(api);
  const requestCoins: QueueNetwork["requestCoins"] = async (proxy, request) => {
    try {
      return await network.requestCoins(proxy, request);
    } catch (error) {
      if (codeOf(error) === "captcha") {
        // The proxy refuses a captcha that it has called solved, and would do so again. So that one is forgotten
        sdk.captcha.forget();
        await waitPromise(CAPTCHA_AGAIN);
      }
      throw error;
    }
  };
  return { ...network, requestCoins };
}

const CHANGES = ["create", "change"] as const;

function queueStorage({ deviceStorage, sdk }: CorvellaApplication): QueueStorage {
  const listeners = new Map<string, Set<(text: string | null) => void>>();
  return {
    getItem: (key) => deviceStorage.getItem(key),
    setItem(key, text) {
      if (deviceStorage.setItem(key, text)) return true;
      // The device is full. Cached records make room: they can be loaded again, the note of a payment can't
      deviceStorage.removeItem(CACHE.name);
      return deviceStorage.setItem(key, text);
    },
    removeItem: (key) => deviceStorage.removeItem(key),
    isUsed: () => deviceStorage.isUsed,
    listen(key, changed) {
      const all = listeners.get(key) ?? new Set();
      listeners.set(key, all.add(changed));
      // `syncStorage` has one listener for each key, but there are several queues when somebody types keys
      const tell = ({ newValue }: StorageEvent) => {
        for (const hear of all) hear(newValue);
      };
      for (const change of CHANGES) sdk.syncStorage.on(change, key, tell);
      return () => {
        all.delete(changed);
        if (all.size === 0) for (const change of CHANGES) sdk.syncStorage.off(change, key);
      };
    },
    exclusively,
  };
}
