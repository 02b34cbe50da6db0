/** What an order comes to when answers, windows, clocks or the storage fail between sending and knowing. */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { COIN } from "../base/amounts";
import { CodedError, codeOf } from "../base/coded-error";
import { Comment } from "../payloads/comment";
import type { Payload } from "../payloads/payload";
import { Share } from "../payloads/share";
import { Transaction } from "../payloads/transfer";
import { Actions } from "./actions";
import { Attempts } from "./attempts";
import { HOUR, MINUTE, type QueueHost } from "./host";
import {
  ann,
  bob,
  Device,
  late,
  lost,
  purse,
  refused,
  SECOND,
  someone,
  takenBut,
  useOwnTime,
  World,
  type Fate,
  type Window,
} from "./testing";

const ID = "ab".repeat(32);
const shop = someone(9);

let world: World;
let phone: Device;
let window: Window;
beforeEach(() => {
  useOwnTime();
  begin(4);
});
afterEach(() => {
  vi.restoreAllMocks();
});

function begin(coins: number): void {
  world = new World(1, coins);
  phone = new Device(world);
  window = phone.open();
}

function payment(to = shop): Transaction {
  const transfer = new Transaction();
  transfer.source.set([ann.address]);
  transfer.reciever.set([{ address: to, amount: 1 }]);
  return transfer;
}

function donation(): Comment {
  const comment = new Comment(ID);
  comment.message.set("Thanks");
  comment.donate.set([{ address: shop, amount: 1 }]);
  return comment;
}

function planned(): Share {
  const post = new Share("en");
  post.import({ message: "Tomorrow", tags: ["river"] });
  post.settings.t = world.now / SECOND + 7200;
  return post;
}

const queued = (payload: Payload = payment(), at = window) => at.run(() => at.actions.addAction(ann.address, payload));

async function live(minutes: number): Promise<void> {
  for (let minute = 0; minute < minutes; minute++) {
    await world.run(MINUTE);
    world.chain.mine();
  }
}

const paid = () => world.chain.touching([shop]).length;

const slowly =
  (fate: Fate): Fate =>
  (take, at) =>
    at.wait(2 * SECOND).then(() => fate(take, at));

test("what was written without a connection goes out as soon as it is back", async () => {
  world.fates.push(() => Promise.reject(new CodedError(2000)));
  queued();
  await world.run(20 * SECOND);
  expect(paid()).toBe(0);
  window.run(() => window.actions.wake());
  await world.run(10 * SECOND);
  expect(paid()).toBe(1);
});

test("coins that nobody could tell of during a break are there soon after it", async () => {
  const { account } = window;
  const breakOff = () => (world.online = world.now + 5 * SECOND);
  breakOff();
  await world.run(20 * SECOND);
  expect(account.balanceOf()).toBe(40 * COIN);
  const missNotice = () => {
    breakOff();
    const txid = world.chain.give(ann.address, COIN);
    world.chain.mine();
    window.run(() => window.actions.ws.transaction({ txid }));
  };
  missNotice();
  await world.run(20 * SECOND);
  expect(account.balanceOf()).toBe(41 * COIN);
  // The node that is asked first is a block behind, and nobody needs to know who else was signed in here
  window.actions.addAccount(bob.address);
  const look = vi.spyOn(world, "unspent").mockReturnValueOnce(world.chain.unspent([ann.address]));
  missNotice();
  await world.run(80 * SECOND);
  expect(account.balanceOf()).toBe(42 * COIN);
  expect(look.mock.calls.flat(2)).not.toContain(bob.address);
});

test("coins at an address that is found while others are being looked at are there, too", async () => {
  const { account } = window;
  await world.run(SECOND);
  world.chain.give(purse.address, COIN);
  world.chain.mine();
  const known = vi.spyOn(window.actions.host as Required<QueueHost>, "walletAddresses").mockReturnValue([]);
  window.run(() => void account.loadUnspents());
  known.mockReturnValue([purse]);
  window.run(() => void account.loadUnspents());
  await world.run(10 * SECOND);
  expect(account.balanceOf([purse.address])).toBe(COIN);
});

test("coins that nobody tells are asked for less and less often, and soon when the device comes online", async () => {
  const refuse = vi.spyOn(world, "unspent").mockImplementation(() => {
    throw new CodedError(-32_601);
  });
  await world.run(HOUR);
  expect(refuse.mock.calls.length).toBeLessThan(20);
  refuse.mockRestore();
  // The first requests after a break may still fail
  world.online = world.now + 4 * SECOND;
  window.run(() => window.actions.wake());
  await world.run(20 * SECOND);
  expect(window.account.balanceOf()).toBe(40 * COIN);
});

test("whoever has signed in with another account meanwhile finds the coins of all addresses again", async () => {
  const { account } = window;
  world.chain.give(purse.address, COIN);
  world.chain.mine();
  window.run(() => void account.loadUnspents());
  await world.run(SECOND);
  window.signIn(bob);
  const txid = world.chain.give(ann.address, COIN);
  world.chain.mine();
  window.run(() => void account.ws.transaction({ txid }));
  await world.run(SECOND);
  expect(account.balanceOf([ann.address, purse.address])).toBe(42 * COIN);
  // Something of the account may still have been on its way
  window.run(() => void account.loadUnspents());
  await world.run(SECOND);
  window.signIn(ann);
  await world.run(SECOND);
  expect(account.balanceOf([ann.address, purse.address])).toBe(42 * COIN);
});

test("coins that have come stay in the balance until a block has them, though nodes don't list them before", async () => {
  await world.run(SECOND);
  const txid = world.chain.give(ann.address, COIN);
  // Nobody can tell at first what the notice is about
  world.online = world.now + 5 * SECOND;
  window.run(() => void window.account.ws.transaction({ txid }));
  await world.run(20 * SECOND);
  const balance = () => window.account.balanceOf();
  const seen = [balance()];
  const look = async () => {
    window.run(() => void window.account.loadUnspents());
    await world.run(10 * SECOND);
    seen.push(balance());
  };
  await look();
  window.close();
  window = phone.open();
  seen.push(balance());
  await look();
  world.chain.mine();
  window.run(() => window.account.ws.block({}));
  await world.run(20 * SECOND);
  seen.push(balance());
  expect(seen).toEqual(Array.from({ length: 5 }, () => 41 * COIN));
  expect(window.account.unspents.value.every(({ height }) => height > 0)).toBe(true);
});

test("coins in doubt are looked at after a reload, too", async () => {
  await world.run(SECOND);
  world.online = world.now + 5 * SECOND;
  const txid = world.chain.give(ann.address, COIN);
  world.chain.mine();
  window.run(() => window.actions.ws.transaction({ txid }));
  await world.run(2 * SECOND);
  window.close();
  world.online = 0;
  window = phone.open();
  window.run(() => void window.account.updateUnspents());
  await world.run(20 * SECOND);
  expect(window.account.balanceOf()).toBe(41 * COIN);
});

test("coins in doubt are looked at soon, though the clock is set back", async () => {
  await world.run(SECOND);
  world.online = world.now + 5 * SECOND;
  const txid = world.chain.give(ann.address, COIN);
  world.chain.mine();
  window.run(() => window.actions.ws.transaction({ txid }));
  await world.run(SECOND);
  phone.offset -= 2 * HOUR;
  await world.run(20 * SECOND);
  expect(window.account.balanceOf()).toBe(41 * COIN);
});

test("a list of coins that is older than a notice doesn't take back what that told of", async () => {
  const { account } = window;
  await world.run(SECOND);
  const older = world.chain.unspent([ann.address]);
  let arrive = () => {};
  vi.spyOn(world, "unspent").mockImplementationOnce(
    () => new Promise((resolve) => (arrive = () => resolve(older))) as never,
  );
  window.run(() => void account.loadUnspents());
  const txid = world.chain.give(ann.address, COIN);
  window.run(() => void account.ws.transaction({ txid }));
  await world.run(SECOND);
  world.chain.mine();
  window.run(() => void account.ws.transaction({ txid }));
  await world.run(SECOND);
  arrive();
  await world.run(10 * SECOND);
  expect(account.balanceOf()).toBe(41 * COIN);
});

test.each<[string, Fate[], number]>([
  ["its answer is lost", [takenBut(2000)], 1],
  ["it is refused like a repetition", [takenBut(-26)], 1],
  ["the next attempt is refused because of it", [takenBut(-26), refused(-26)], 1],
  ["it arrives after the next attempt was refused", [late(4 * MINUTE), refused(21)], 1],
  ["it is lost, and the next attempt refused", [lost, refused(21)], 0],
])("an order is paid once or refused when nodes are out of step and %s", async (_, fates, times) => {
  world.lag = 190 * SECOND;
  world.fates.push(...fates);
  const told: string[] = [];
  window.actions.on("actionFiltered", ({ status }) => told.push(status));
  // The node that lists coins has heard of everything, and somebody looks at the wallet
  vi.spyOn(world, "unspent").mockImplementation((_node, addresses) => world.chain.unspent(addresses));
  queued();
  await live(1);
  void window.run(() => window.account.updateUnspents(0));
  await live(30);
  expect([paid(), told]).toEqual([times, ["relay", times ? "completed" : "rejected"]]);
});

test.each<[string, number, Fate[]]>([
  ["takes it and says no", 5, [takenBut(16)]],
  ["takes it and asks for patience", 5, [takenBut(261)]],
  ["takes it and says no, as the next one does", 40, [takenBut(16), refused(16)]],
  // Within one second both attempts would be the same transaction
  ["takes its second attempt and says no", 40, [slowly(refused(16)), takenBut(16)]],
])("an order is paid once when a node %s, while the others haven't heard of it", async (_, lag, fates) => {
  const told = new Set<string>();
  // Which node answers, and which coins are drawn, decides whether a second payment could be made
  for (let seed = 1; seed < 40; seed++) {
    world = new World(seed);
    window = new Device(world).open();
    await world.run(10 * SECOND);
    world.lag = lag * SECOND;
    world.fates.push(...fates);
    const order = queued();
    await live(5);
    told.add(`${paid()} ${order.status}`);
  }
  expect([...told]).toEqual(["1 completed"]);
});

test("an order is paid once though its proxy calls it refused and invents another payment of its coin", async () => {
  // Long enough for the coins to be looked for anew
  await world.run(2 * MINUTE);
  const { network } = window.actions.host;
  const { transaction, unspent } = network;
  const order = queued();
  const invented = "ee".repeat(32);
  // It shows neither the payment nor the coin that it has taken
  network.unspent = async (addresses) => [
    ...(await unspent(addresses)).filter(({ txid }) => txid !== order.inputs[0]?.txid && txid !== order.ttxid),
    ...order.inputs.map((coin) => ({ ...coin, txid: invented, confirmations: 1 })),
  ];
  network.transaction = async (txid) => {
    if (txid !== invented) throw new CodedError(-5);
    const vin = order.inputs.map((coin) => ({ ...coin, address: ann.address, value: coin.amount }));
    return { txid, confirmations: 1, nTime: 0, coinstake: false, vin, vout: [] } as never;
  };
  world.lag = 1;
  world.fates.push(takenBut(-26));
  await world.run(MINUTE);
  Object.assign(network, { transaction, unspent });
  await live(30);
  expect([paid(), order.status]).toEqual([1, "completed"]);
});

test("a window that gives up an old attempt leaves alone what another one is just sending", () => {
  const order = queued();
  Object.assign(order, { ttxids: ["old"], ttxid: "new", sending: new Date(world.now) });
  new Attempts(order).giveUp(["old"]);
  expect(order).toMatchObject({ ttxid: "new", ttxids: [], refused: ["old"], isBeingSent: true });
});

test("a refusal of the very same transaction, made again within a second, says nothing about the first", async () => {
  world.lag = MINUTE;
  world.fates.push(takenBut(-26), refused(17));
  const order = queued();
  const other = phone.open();
  // Another window stores something all the time
  for (let part = 0; part < 200; part++) {
    other.run(() => {
      other.actions.ws.block({});
      other.account.save();
    });
    await world.run(50);
  }
  expect([paid(), order.status]).toEqual([1, "relay"]);
  await live(5);
  expect(order.status).toBe("completed");
});

test("a planned post that is sent again as the very same transaction isn't taken for the refused one", async () => {
  world.lag = MINUTE;
  world.fates.push(refused(28), refused(28), takenBut(-26), refused(17));
  const { id } = queued(planned());
  await world.run(5 * MINUTE);
  window.close();
  window = phone.open();
  await live(5);
  expect(window.actions.getActionById(id)?.status).toBe("sent");
});

test("a planned post isn't called refused when a node takes its second attempt and says no", async () => {
  world.lag = HOUR;
  world.fates.push(refused(-26), takenBut(16));
  const post = queued(planned());
  await live(30);
  expect(post.status).toBe("sent");
});

test("a lost order goes on as soon as another device's payment has its coin for good", async () => {
  begin(1);
  world.fates.push(lost);
  const order = queued();
  await world.run(10 * SECOND);
  queued(payment(ann.address), new Device(world).open());
  await live(6);
  expect([paid(), order.status]).toEqual([1, "completed"]);
});

test("a coin that another device has long spent holds nothing up", async () => {
  begin(1);
  await world.run(SECOND);
  queued(payment(ann.address), new Device(world).open());
  await live(3);
  const order = queued();
  await world.run(15 * SECOND);
  expect(order.status).toBe("sent");
});

test("what is cancelled while it waits for its next attempt stays cancelled", async () => {
  world.fates.push(refused(28));
  const order = queued();
  await world.run(10 * SECOND);
  await window.actions.cancelAction(ann.address, order.id);
  await live(5);
  expect([paid(), order.status]).toEqual([0, "rejected"]);
});

test("a window that hasn't heard of a payment can't cancel it", async () => {
  const order = queued();
  const other = phone.open();
  other.wakes = world.now + HOUR;
  await world.run(10 * SECOND);
  const answer = other.run(() => other.actions.cancelAction(ann.address, order.id)).catch(codeOf);
  await live(3);
  expect([await answer, order.status]).toEqual(["actions_alreadySending", "completed"]);
});

test("a window that slept while it sent doesn't undo the refusal that another one got", async () => {
  world.fates.push(lost, refused(4));
  const order = queued();
  await world.run(4 * SECOND);
  const other = phone.open();
  window.wakes = world.now + 20 * MINUTE;
  await live(40);
  expect([paid(), order.rejected, other.actions.getActionById(order.id)?.status]).toEqual([0, 4, "rejected"]);
});

test("two windows, one of which waits long for the fee, make one payment", async () => {
  begin(8);
  const other = phone.open();
  queued();
  await world.run(3 * SECOND);
  // Asleep with everything ready but the fee
  window.wakes = world.now + 200 * SECOND;
  world.lag = 230 * SECOND;
  world.fates.push(takenBut(2000));
  await live(2);
  other.close();
  await live(13);
  expect([paid(), window.account.getActions()[0]?.status]).toEqual([1, "completed"]);
});

test("two windows that begin at the same moment, before either can read the other, make one payment", async () => {
  phone.spread = 5;
  const other = phone.open();
  await world.run(10 * SECOND);
  queued();
  await live(5);
  expect([paid(), other.account.getActions()[0]?.status]).toEqual([1, "completed"]);
});

test("what one window notes of an act is kept when another one notes its coins in the same millisecond", async () => {
  phone.spread = 5;
  world.fates.push(refused(28));
  const order = queued();
  const other = phone.open();
  await world.run(10 * SECOND);
  order.priority = 7;
  window.run(() => order.report());
  other.account.unspents.updated = order.updated;
  other.run(() => other.actions.save());
  await world.run(SECOND);
  expect(other.actions.getActionById(order.id)?.priority).toBe(7);
});

test("what is written in the moment in which its window closes and another one opens isn't lost", async () => {
  phone.spread = 5;
  await world.run(10 * SECOND);
  queued();
  await world.run(1);
  window.close();
  const other = phone.open();
  queued(payment(ann.address), other);
  await live(5);
  expect(paid()).toBe(1);
});

test("two windows come to rest though each still lists what the other has let go of", async () => {
  const other = phone.open();
  // With that many, nothing older is remembered
  const until = new Date(world.now + 99 * 24 * HOUR);
  const over = Array.from({ length: 20 }, (_, n) => ({ id: `done ${n}`, until }));
  for (const { account } of [window, other]) account.import({ over });
  for (const [awake, asleep] of [
    [window, other],
    [other, window],
  ] as const) {
    asleep.wakes = world.now + 48 * HOUR;
    queued(payment(), awake);
    await live(5);
    await world.sleep(48 * HOUR);
  }
  await world.run(MINUTE);
  expect([window, other].map(({ account }) => account.getActions().length)).toEqual([1, 1]);
  const saves = vi.spyOn(Actions.prototype, "save");
  await world.run(MINUTE);
  expect(saves.mock.calls.length).toBeLessThan(20);
});

test("what is cancelled while another window stores something stays cancelled", async () => {
  phone.spread = 5;
  world.fates.push(refused(28));
  const order = queued();
  const other = phone.open();
  await world.run(10 * SECOND);
  await window.run(() => window.actions.cancelAction(ann.address, order.id));
  queued(payment(ann.address), other);
  await world.run(SECOND);
  window.close();
  await live(5);
  expect([paid(), other.actions.getActionById(order.id)?.status]).toEqual([0, "rejected"]);
});

test.each<[string, () => Payload]>([
  ["payment", payment],
  ["donation", donation],
])("a %s is made once when the storage is full for a while", async (_, make) => {
  queued(make());
  phone.isFull = true;
  const other = phone.open();
  await live(2);
  expect(paid()).toBe(0);
  phone.isFull = false;
  await live(5);
  expect([paid(), other.account.getActions()[0]?.status]).toEqual([1, "completed"]);
});

test("a refusal that couldn't be noted isn't told once another window has gone on", async () => {
  const other = phone.open();
  const told = new Set<string>();
  for (const { actions } of [window, other]) actions.on("actionFiltered", ({ status }) => told.add(status));
  world.fates.push((take, place) => {
    phone.isFull = true;
    // There is no room for this one either
    queued(payment(ann.address));
    return refused(2)(take, place);
  });
  queued();
  await live(5);
  phone.isFull = false;
  other.run(() => other.actions.catchUp());
  await live(5);
  expect([paid(), told]).toEqual([1, new Set(["relay", "completed"])]);
});

test("what was cancelled while the storage was full isn't called refused when another window just sends it", async () => {
  phone.spread = 5;
  const other = phone.open();
  const told = new Set<string>();
  for (const { actions } of [window, other]) actions.on("actionFiltered", ({ status }) => told.add(status));
  const { id } = queued();
  await world.run(SECOND);
  phone.isFull = true;
  const cancelled = window.run(() => window.actions.cancelAction(ann.address, id)).catch(codeOf);
  await world.run(10 * SECOND);
  expect(await cancelled).toBe("actions_notsaved");
  phone.isFull = false;
  // It wakes between the other's note and the moment when it can read that
  window.wakes = world.now + MINUTE;
  other.actions.on("action", ({ action }) => {
    if (!action.ttxid || window.wakes === 0) return;
    window.wakes = 0;
    window.run(() => window.actions.catchUp());
  });
  await live(5);
  expect([paid(), told]).toEqual([1, new Set(["relay", "completed"])]);
});

test("a clock that ran ahead holds nothing up once it is right", async () => {
  phone.offset = 400 * 24 * HOUR;
  world.fates.push(lost);
  const order = queued();
  await live(2);
  phone.offset = 0;
  await live(5);
  expect([paid(), order.status]).toEqual([1, "completed"]);
});

test("who sets a late clock right loses nothing that waits", async () => {
  phone.offset = -24 * HOUR;
  world.online = world.now + MINUTE;
  const { id } = queued();
  window.close();
  phone.offset = 0;
  const next = phone.open();
  next.actions.host.knowsTime = () => Promise.resolve(true);
  await live(5);
  expect([paid(), next.actions.getActionById(id)?.status]).toEqual([1, "completed"]);
});

test("what nodes have lost is given up, though the clock ran ahead when it was sent", async () => {
  phone.offset = 400 * 24 * HOUR;
  const order = queued();
  await world.run(10 * SECOND);
  world.chain.forget(String(order.transaction));
  phone.offset = 0;
  await live(40);
  expect([paid(), order.rejected]).toEqual([0, "actions_lost"]);
});

test("a payment that only one node has heard of yet isn't called lost when the clock jumps there and back", async () => {
  const told = new Set<string>();
  window.actions.on("actionFiltered", ({ status }) => told.add(status));
  await world.run(5 * SECOND);
  world.lag = 40 * SECOND;
  // Another node than the one that is asked for it
  world.fates.push((take) => take());
  queued();
  for (const offset of [0, HOUR, 0, HOUR]) {
    phone.offset = offset;
    await world.run(4 * SECOND);
  }
  await live(3);
  expect([paid(), told]).toEqual([1, new Set(["relay", "completed"])]);
});

test("a bill whose payment nodes have lost can be paid again, though the page was away for half a day", async () => {
  await world.run(MINUTE);
  const pay = () => window.run(() => window.actions.orders.give("bill", payment(), {}, ann.address));
  const first = pay();
  await world.run(10 * SECOND);
  expect(await first).toMatchObject({ status: "sent" });
  world.forget();
  await world.run(10 * MINUTE);
  expect(window.actions.orders.find("bill")).toMatchObject({ status: "unclear" });
  window.close();
  await world.sleep(13 * HOUR);
  window = phone.open();
  await live(2);
  expect(window.actions.orders.find("bill")).toMatchObject({ status: "refused", code: "actions_lost" });
  void pay();
  await live(2);
  expect(paid()).toBe(1);
});

test("received coins stay in the balance though the next node that is asked lacks their block", async () => {
  const { account } = window;
  await live(2);
  const txid = world.chain.give(ann.address, COIN);
  world.chain.mine();
  const { height = 0 } = world.chain.transaction(txid);
  window.run(() => void account.ws.transaction({ txid, height }));
  await world.run(5 * SECOND);
  expect(account.balanceOf()).toBe(41 * COIN);
  const listing = vi.spyOn(world, "unspent");
  listing.mockImplementationOnce((_, addresses) => world.chain.unspent(addresses).filter((coin) => coin.txid !== txid));
  window.run(() => void account.updateUnspents(0));
  await world.run(5 * SECOND);
  expect(account.balanceOf()).toBe(40 * COIN);
  await world.run(2 * MINUTE);
  expect(account.balanceOf()).toBe(41 * COIN);
});

test("a page that stays open hears of coins that another device has spent without change", async () => {
  await live(1);
  const tablet = new Device(world).open();
  await live(11);
  const transfer = payment();
  transfer.reciever.set([{ address: shop, amount: 10 }]);
  transfer.feemode.set("include");
  queued(transfer, tablet);
  await live(2);
  window.run(() => window.account.ws.block({}));
  await live(1);
  expect([paid(), window.account.balanceOf()]).toEqual([1, 30 * COIN]);
});

test("a coin that a node behind its block has told of doesn't stay once it is spent elsewhere", async () => {
  const { account } = window;
  await live(2);
  const txid = world.chain.give(ann.address, COIN);
  world.chain.mine();
  const { height = 0, ...record } = world.chain.transaction(txid);
  vi.spyOn(world, "look").mockReturnValueOnce({ ...record, confirmations: 0 });
  window.run(() => void account.ws.transaction({ txid, height }));
  await world.run(5 * SECOND);
  expect(account.balanceOf()).toBe(41 * COIN);
  const { unspent } = world;
  vi.spyOn(world, "unspent").mockImplementation((node, addresses) =>
    unspent.call(world, node, addresses).filter((coin) => coin.txid !== txid),
  );
  await world.run(MINUTE);
  expect(account.balanceOf()).toBe(40 * COIN);
});

test("coins that another window has spent don't come back here when their payment is done", async () => {
  const other = phone.open();
  await world.run(MINUTE);
  // It only hears from the first one that the payment is done
  vi.spyOn(other.actions, "processing").mockReturnValue();
  const transfer = payment();
  // All that a coin holds, so no change tells of it
  transfer.reciever.set([{ address: shop, amount: 10 }]);
  transfer.feemode.set("include");
  queued(transfer);
  const balances = new Set<number>();
  for (let time = 0; time < 20; time++) {
    await world.run(10 * SECOND);
    if (time % 6 === 5) world.chain.mine();
    balances.add(other.account.balanceOf());
  }
  expect([paid(), [...balances]]).toEqual([1, [30 * COIN]]);
});

test("what never went out is refused aloud at a start a day later", async () => {
  const { id } = queued();
  window.close();
  world.now += 24 * HOUR;
  const next = phone.open();
  const told: unknown[] = [];
  next.actions.on("actionFiltered", ({ action, status }) => told.push([action.id, status, action.rejected]));
  await live(1);
  expect([paid(), told]).toEqual([0, [[id, "rejected", "actions_rejectedByTime"]]]);
});

test("a refusal that passes is told, and so is the one that ends it", async () => {
  world.fates.push(refused(28), refused(17));
  const told: unknown[] = [];
  window.actions.on("actionFiltered", ({ action, status }) => told.push([status, action.rejected]));
  queued();
  await live(6);
  expect([paid(), told]).toEqual([
    0,
    [
      ["relay", null],
      ["rejected", 28],
      ["rejected", 17],
    ],
  ]);
});

test("a newer change isn't undone by a window that noted a refusal of the older one at the same moment", async () => {
  phone.spread = 40;
  const other = phone.open();
  await world.run(5 * SECOND);
  const arrived = new Set<unknown>();
  world.chain.listeners.act.add(({ record }) => void arrived.add((record as { readonly m: string }).m));
  const change = (words: string, at: Window) => {
    const made = new Share("en");
    made.import({ message: words, tags: ["river"] });
    made.aliasid = ID;
    at.run(() => void at.actions.addActionAndSendIfCan(made, undefined, ann.address));
  };
  world.fates.push(refused(28));
  change("Old", window);
  await world.run(300);
  change("New", other);
  await live(8);
  expect([...arrived]).toEqual(["New"]);
});

test("who comes back after a day hears of an act that only waited, though there was no room to note until when", async () => {
  await world.run(SECOND);
  world.fates.push((take, sender) => {
    phone.isFull = true;
    return refused(28)(take, sender);
  });
  const { id } = queued(donation());
  await world.run(10 * SECOND);
  window.close();
  phone.isFull = false;
  await world.sleep(24 * HOUR);
  window = phone.open();
  const told: unknown[] = [];
  window.actions.on("actionFiltered", ({ action, status }) => told.push([action.id, status, action.rejected]));
  await live(3);
  expect(told.at(-1)).toEqual([id, "rejected", "actions_rejectedByTime"]);
});
