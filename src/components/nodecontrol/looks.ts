import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

/** The node of the server that the application uses, as it would be after a while. */
const openNode = (page: Page, told: object) =>
  page.evaluate(async (nodeControl) => {
    const { app } = window;
    const proxy = app.api.get.current();
    if (!proxy) throw new Error("There is no proxy");
    const info = async () => {
      const answer = await proxy.get.info();
      return { info: { ...answer.info, nodeControl } };
    };
    const silent = { ...proxy.clbks, tick: new Map() };
    const played: typeof proxy = Object.create(proxy, {
      clbks: { value: silent },
      get: { value: { ...proxy.get, info } },
    });
    await app.nav.api.load({ id: "nodecontrol", inWnd: true, essenseData: { proxy: played } });
  }, told);

const info = { version: "0.22.0", chain: "main", lastblock: { height: 3_104_882, hash: "5a".repeat(32) } };

export default {
  "by its address": { open: { href: "nodecontrol", history: true }, shows: "Download the Corvella node" },
  "to be installed": {
    as: "Nora Vance",
    steps: (page) => openNode(page, { hasbin: false }),
    shows: "System Requirements",
  },
  "learning the chain": {
    as: "Nora Vance",
    steps: (page) =>
      openNode(page, {
        hasbin: true,
        state: {
          timestamp: 1,
          status: "synchronization",
          goal: 4_104_882,
          info,
          wallet: { balance: "1204.5", immature_balance: 50 },
          staking: { enabled: true, staking: false },
        },
      }),
    shows: "If you have already added ZELT",
  },
} satisfies Looks<"nodecontrol">;
