// @vitest-environment happy-dom
/** A gift to a wallet from which a server gives coins away, under accidents: 1 ZELT leaves, or none. */
import { expect, test, vi } from "vitest";
import { testApplication } from "../../../app/testing";
import { COIN } from "../../../base/amounts";
import { giveTo } from "./gift";

type Application = Awaited<ReturnType<typeof testApplication>>["app"];

/** Somebody who answers each question as told, and hears what they are told. */
function giver(app: Application, { wantsAnother = false, reads = () => Promise.resolve() } = {}) {
  const heard: string[] = [];
  const orders = { title: "", refresh: () => Promise.resolve(), ask: () => reads().then(() => true) };
  const widgets = {
    ...app.widgets,
    ask: () => {
      heard.push("earlier");
      return Promise.resolve(wantsAnother);
    },
    dialog: ({ html }: { html: string }) => heard.push(html),
    sitemessage: (words: string) => heard.push(words),
  };
  const screen = { app, e: app.localization.e, sdk: app.sdk, user: app.user, widgets };
  return { heard, host: { screen, orders } as unknown as Parameters<typeof giveTo>[1] };
}

const GIVER = "Nora Vance";
const SENT = expect.stringContaining("Zeltcoins sent");

test("two windows that ask at the same time give once", async () => {
  const { app, network, person } = await testApplication({ as: GIVER });
  const { app: other } = await testApplication({ as: GIVER });
  const wallet = person("Marta Lindqvist").address;
  // Both have read the question before either answers
  let count = 0;
  const reads = () => {
    count += 1;
    return vi.waitUntil(() => count >= 2).then(() => {});
  };
  const [one, two] = [giver(app, { reads }), giver(other, { reads })];
  await Promise.all([giveTo(wallet, one.host), giveTo(wallet, two.host)]);
  network.world.chain.mine();
  expect([...one.heard, ...two.heard].toSorted()).toEqual([expect.stringContaining("Another window"), SENT]);
  const paid = network.world.chain.transfers(person(GIVER).address, wallet, 0);
  expect(paid).toMatchObject([{ amount: COIN }]);
  // Whoever asks again means another one
  await giveTo(wallet, two.host);
  expect(two.heard.at(-1)).toEqual(SENT);
});

test("a gift that another window makes while the question is being prepared is the only one", async () => {
  const { app, network, person } = await testApplication({ as: GIVER });
  const { app: other } = await testApplication({ as: GIVER });
  const wallet = person("Marta Lindqvist").address;
  const [one, two] = [giver(app), giver(other)];
  const sendmanyoutputs: typeof app.sdk.wallet.sendmanyoutputs = async (...wish) => {
    const sending = await app.sdk.wallet.sendmanyoutputs(...wish);
    await giveTo(wallet, two.host);
    return sending;
  };
  Object.assign(one.host.screen, { sdk: { wallet: { sendmanyoutputs } } });
  await giveTo(wallet, one.host);
  network.world.chain.mine();
  expect([...two.heard, ...one.heard]).toEqual([SENT, expect.stringContaining("Another window")]);
  expect(network.world.chain.transfers(person(GIVER).address, wallet, 0)).toMatchObject([{ amount: COIN }]);
});

test("who loads the page again before the answer comes hears of the gift, and gives no second one", async () => {
  const { app, network, person, close } = await testApplication({ as: GIVER });
  const wallet = person("Marta Lindqvist").address;
  // The network has it, and the page goes before it hears so
  network.proxy.faults.next("sendrawtransaction", { accept: true, lose: true, late: 3000 });
  void giveTo(wallet, giver(app).host);
  await vi.waitUntil(() => network.proxy.requests.get("rpc/sendrawtransaction"));
  close();
  const { app: next } = await testApplication({ as: GIVER });
  const { heard, host } = giver(next);
  await giveTo(wallet, host);
  network.world.chain.mine();
  expect(heard).toEqual(["earlier"]);
  expect(network.world.chain.transfers(person(GIVER).address, wallet, 0)).toMatchObject([{ amount: COIN }]);
});
