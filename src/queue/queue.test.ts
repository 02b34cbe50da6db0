import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { LocalChain } from "../../localnet/chain/chain";
import { Refusal } from "../../localnet/contract";
import { unitsOf } from "../base/amounts";
import { CodedError, codeOf } from "../base/coded-error";
import { ECPair } from "../chain/ecpair";
import { payments } from "../chain/payments";
import { UserInfo } from "../payloads/account";
import { Comment } from "../payloads/comment";
import { ContentBoost, UpvoteShare } from "../payloads/scores";
import { Share } from "../payloads/share";
import { Transaction } from "../payloads/transfer";
import { Actions } from "./actions";
import type { Action } from "./action";
import { chooseInputs, splitChange, takeFee } from "./coins";
import type { QueueHost } from "./host";

const COIN = 100_000_000;
const ID = "ab".repeat(32);
const person = (seed: number) => {
  const keyPair = ECPair.fromPrivateKey(new Uint8Array(32).fill(seed));
  return { keyPair, address: payments.p2pkh({ pubkey: keyPair.publicKey }).address ?? "" };
};
const ann = person(1);
const bert = person(2);

let now: number;
let chain: LocalChain;
let stored: Map<string, string>;
/** What the next calls do instead of what they should. */
let faults: Partial<
  Record<"send" | "transaction" | "unspent" | "bytes" | "coins", ((work: () => unknown) => unknown)[]>
>;
let prompts: string[];
let gifts: Set<string> | undefined;
let asked: () => Promise<string>;

const seconds = (count: number) => {
  now += count * 1000;
  vi.setSystemTime(now);
};
const coded = (work: () => unknown): unknown => {
  try {
    return work();
  } catch (error) {
    throw error instanceof Refusal ? new CodedError(error.code) : error;
  }
};
const call = async <Result>(name: keyof typeof faults, work: () => Result): Promise<Result> => {
  await Promise.resolve();
  const fault = faults[name]?.shift();
  return (fault ? fault(() => coded(work)) : coded(work)) as Result;
};
const lose = () => {
  throw new CodedError(2000);
};
const acceptAndLose = (work: () => unknown) => {
  work();
  return lose();
};
const refuse = (code: number) => () => {
  throw new CodedError(code);
};

function openWindow(random = () => 0.3): Actions {
  const host: QueueHost = {
    network: {
      unspent: (addresses) => call("unspent", () => chain.unspent(addresses)),
      transaction: (txid) => call("transaction", () => chain.transaction(txid)),
      async *bytes(txid) {
        yield await call("bytes", () => chain.bytes(txid));
      },
      transactionWide: async (txid) => [
        await call("transaction", () => chain.transaction(txid)).catch((error: CodedError) => error),
      ],
      send: (hex, _, record, kind) =>
        call("send", () => chain.send(hex, record && (JSON.parse(JSON.stringify(record)) as unknown), kind)),
      feeRate: () => Promise.resolve(0.000_01),
      proxyWithCoins: () => Promise.resolve("proxy"),
      requestCoins: (_, { address, key }) =>
        call("coins", () => {
          prompts.push(key);
          // Some proxies remember whom they have given any, others don't
          if (gifts?.has(address)) throw new CodedError("uniq");
          gifts?.add(address);
          chain.give(address, COIN);
          return "request";
        }),
    },
    storage: {
      getItem: (key) => stored.get(key) ?? null,
      setItem: (key, text) => {
        stored.set(key, text);
        return true;
      },
      removeItem: (key) => void stored.delete(key),
      listen: () => () => {},
      exclusively: (_, work) => Promise.resolve().then(work),
    },
    prompts: {
      captcha: () => asked(),
      support: (_, error) => void prompts.push(`support ${String(error)}`),
      changeUserName: () => Promise.reject(new CodedError("close")),
    },
    test: false,
    now: () => now,
    timeDifference: () => 0,
    random,
    signedIn: () => ann,
    walletAddresses: () => [],
    videoReady: () => Promise.resolve(true),
    log: () => {},
  };
  const actions = new Actions(host);
  actions.load();
  return actions;
}

async function pass(actions: Actions, wait = 4): Promise<void> {
  seconds(wait);
  await Promise.all([...actions.getAccounts().values()].map((account) => account.processing()));
}

async function signIn(actions: Actions): Promise<void> {
  const account = actions.addAccount(ann.address);
  account.setStatus(true);
  await account.updateUnspents(0);
}

const payment = (address: string, amount = 1) => {
  const transfer = new Transaction();
  transfer.reciever.set([{ address, amount }]);
  transfer.source.set([ann.address]);
  return transfer;
};
const received = (address: string) => chain.unspent([address]).map(({ amount }) => amount);

let queue: Actions;
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ["Date", "setInterval", "clearInterval"] });
  now = 1_767_000_000_000;
  vi.setSystemTime(now);
  chain = new LocalChain({ clock: () => Math.floor(now / 1000), check: () => {} });
  stored = new Map();
  faults = {};
  prompts = [];
  gifts = new Set();
  asked = () => Promise.resolve("captcha");
  for (let piece = 0; piece < 6; piece++) chain.give(ann.address, 2 * COIN);
  chain.mine();
  queue = openWindow();
  await signIn(queue);
});
afterEach(() => {
  vi.useRealTimers();
});

test("an act goes out at once, is told three times, and is done when a block has it", async () => {
  const told: string[] = [];
  queue.on("actionFiltered", ({ status }) => told.push(status));
  const post = new Share("en");
  post.message.set("Hello");
  post.tags.set(["first"]);
  const action = await queue.addActionAndSendIfCan(post);
  expect([action.status, action.transaction?.length]).toEqual(["sent", 64]);
  for (let look = 0; look < 4; look++) await pass(queue, 20);
  expect(action.status).toBe("sent");
  chain.mine();
  await pass(queue, 20);
  expect(action.status).toBe("sent");
  await pass(queue, 20);
  expect([action.status, told]).toEqual(["completed", ["relay", "completed"]]);
  expect(openWindow().getActionById(action.id)).toBeNull();
});

test("a scheduled post is held until its time", async () => {
  const post = new Share("en");
  post.message.set("Later");
  post.tags.set(["first"]);
  post.settings.t = Math.floor(now / 1000) + 3600;
  const action = await queue.addActionAndSendIfCan(post);
  chain.mine();
  await pass(queue, 60);
  expect(action.status).toBe("sent");
  seconds(3600);
  chain.mine();
  await pass(queue);
  expect(action.status).toBe("completed");
});

test.each<[string, () => void, string]>([
  ["the answer to an accepted payment is lost", () => (faults.send = [acceptAndLose]), "sent"],
  ["its repetition is refused", () => (faults.send = [(work) => (work(), refuse(-25)())]), "sent"],
  ["the payment never arrives", () => (faults.send = [lose]), "relay"],
  [
    "nobody can tell whether it arrived",
    () => (faults = { send: [acceptAndLose], transaction: [lose, lose] }),
    "relay",
  ],
  ["the answer is an empty page", () => (faults.send = [() => ({})]), "relay"],
  ["a node knows its coins as spent", () => (faults.send = [refuse(-26)]), "sent"],
])("nobody is paid twice when %s", async (_, prepare, status) => {
  prepare();
  const action = await queue.addActionAndSendIfCan(payment(bert.address));
  expect(action.status).toBe(status);
  // The page is closed in the middle, and another window goes on
  const next = openWindow();
  for (let round = 0; round < 8; round++) {
    await pass(next, 40);
    chain.mine();
  }
  expect([next.getActionById(action.id)?.status, received(bert.address)]).toEqual(["completed", [1]]);
});

test("damaged entries among the stored ones hurt no others", async () => {
  faults.send = [lose];
  const { id } = await queue.addActionAndSendIfCan(payment(bert.address));
  const text = stored.get("actions_v0") ?? "";
  stored.set(
    "actions_v0",
    text.replace("{", '{"nobody":null,').replace(`{"id":"${id}"`, (act) => `null,${act}`),
  );
  expect(openWindow().getActionById(id)?.id).toBe(id);
});

test("thousands of coins leave the device its room, and what was lost on the way is paid once after the next start", async () => {
  const text = JSON.stringify([...stored]);
  for (let coin = 0; coin < 2500; coin++) chain.give(ann.address, 2 * COIN);
  chain.mine();
  await queue.getCurrentAccount()?.updateUnspents(0);
  faults.send = [acceptAndLose];
  faults.transaction = [lose, lose];
  const action = await queue.addActionAndSendIfCan(payment(bert.address));
  expect(JSON.stringify([...stored]).length).toBeLessThan(text.length + 5000);
  const next = openWindow();
  await pass(next, 40);
  expect(next.getCurrentAccount()?.unspents.updated).toBeNull();
  next.getCurrentAccount()?.setKeys(ann.keyPair);
  for (let round = 0; round < 8; round++) {
    await pass(next, 40);
    chain.mine();
  }
  expect([next.getActionById(action.id)?.status, received(bert.address)]).toEqual(["completed", [1]]);
});

test.each([
  [17, "rejected", 17],
  [29, "rejected", 29],
  [28, "rejected", 28],
])("a refusal with %s", async (code, status, rejected) => {
  faults.send = [refuse(code)];
  const score = new UpvoteShare();
  score.import({ share: ID, value: 5, vsaddress: bert.address });
  const outcome = await queue.addActionAndSendIfCan(score).then((action) => action.status, codeOf);
  const action = queue.getCurrentAccount()?.getActions()[0] as Action;
  expect([action.status, action.rejected, [status, code].includes(outcome as never)]).toEqual([status, rejected, true]);
  await pass(queue, 130);
  expect(action.status).toBe(code === 28 ? "sent" : "rejected");
  expect(queue.getCurrentAccount()?.getTempActions().length).toBe(code === 17 ? 0 : 1);
});

test("a newcomer gets first coins once, and then registers", async () => {
  const newcomer = person(7);
  const other = openWindow();
  Object.assign(other.host, { signedIn: () => newcomer });
  const profile = new UserInfo();
  profile.name.set("New");
  const action = await other.addActionAndSendIfCan(profile);
  const account = other.addAccount(newcomer.address);
  expect(account.getStatus()).toBe("not_in_progress");
  await pass(other);
  await pass(other);
  expect([prompts, account.getStatus()]).toEqual([["registration"], "in_progress_wait_unspents"]);
  // After such a refusal the queue sends it again by itself
  action.rejected = 28;
  expect(account.getStatus()).toBe("in_progress_wait_unspents");
  action.rejected = null;
  chain.mine();
  await pass(other, 61);
  expect([action.status, account.getStatus()]).toEqual(["sent", "in_progress_transaction"]);
  chain.mine();
  await pass(other, 40);
  expect([action.status, account.getStatus(), prompts]).toEqual(["completed", "registered", ["registration"]]);
});

test("a newcomer's next act waits until their coins have rested, and a payment is refused", async () => {
  const newcomer = person(12);
  Object.assign(queue.host, { signedIn: () => newcomer });
  await queue.addActionAndSendIfCan(new UserInfo());
  for (let round = 0; round < 4; round++) {
    chain.mine();
    await pass(queue, 61);
  }
  const account = queue.getCurrentAccount();
  expect(account?.getStatus()).toBe("registered");
  const score = new UpvoteShare();
  score.share.set(ID);
  score.value.set(5);
  const post = await queue.addActionAndSendIfCan(score);
  expect([post.status, post.currentState]).toEqual(["relay", "actions_noinputs_wait"]);
  const transfer = payment(ann.address, 0.1);
  transfer.source.set([newcomer.address]);
  await expect(queue.addActionAndSendIfCan(transfer)).rejects.toThrow("actions_noinputs_wait");
  for (let block = 0; block < 15; block++) chain.mine();
  await pass(queue, 61);
  expect(post.status).toBe("sent");
});

test.each([
  { what: "a request for first coins", fault: lose, asked: 1, coins: 1 },
  { what: "the answer to one", fault: acceptAndLose, asked: 2, coins: 1 },
  { what: "the answer of a proxy that gives them twice", fault: acceptAndLose, isForgetful: true, asked: 2, coins: 2 },
  { what: "the page between request and answer", fault: acceptAndLose, isClosed: true, asked: 2, coins: 1 },
])("whoever loses $what registers once", async ({ fault, isForgetful, isClosed, asked: requests, coins }) => {
  const newcomer = person(10);
  if (isForgetful) gifts = undefined;
  const open = () => {
    const opened = openWindow();
    Object.assign(opened.host, { signedIn: () => newcomer });
    return opened;
  };
  let here = open();
  // A page that is closed never learns that its request has failed
  faults.coins = [(work) => (isClosed ? (coded(work), new Promise(() => {})) : fault(work))];
  await here.addActionAndSendIfCan(new UserInfo());
  void pass(here);
  await vi.advanceTimersByTimeAsync(0);
  if (isClosed) {
    here.leave();
    here = open();
  }
  for (let round = 0; round < 6; round++) await pass(here, 10);
  expect(prompts).toEqual(Array(requests).fill("registration"));
  expect(chain.unspent([newcomer.address]).length).toBe(0);
  for (let round = 0; round < 4; round++) {
    chain.mine();
    await pass(here, 61);
  }
  const { [0]: profile, length } = [...(here.getCurrentAccount()?.getActions("userInfo") ?? [])];
  expect([profile?.status, length, prompts.length]).toEqual(["completed", 1, requests]);
  const fee = 0.01;
  expect(received(newcomer.address).reduce((sum, amount) => sum + amount, 0)).toBeGreaterThan(coins - fee);
});

test("coins that one window has asked for are awaited in all", async () => {
  const newcomer = person(11);
  const other = openWindow();
  for (const { host } of [queue, other]) Object.assign(host, { signedIn: () => newcomer });
  await queue.addActionAndSendIfCan(new UserInfo());
  await pass(queue);
  seconds(1);
  // It has looked for coins later than the one that has asked for them
  await other.addAccount(newcomer.address).loadUnspents();
  for (let round = 0; round < 5; round++) {
    await pass(other);
    await pass(queue);
  }
  expect(prompts).toEqual(["registration"]);
});

test("who closes the captcha is asked again only if they want that, and then at once", async () => {
  const newcomer = person(8);
  Object.assign(queue.host, { signedIn: () => newcomer });
  asked = () => {
    prompts.push("captcha");
    return Promise.reject(new CodedError("close"));
  };
  await queue.addActionAndSendIfCan(new UserInfo());
  for (let round = 0; round < 5; round++) await pass(queue, 70);
  expect(prompts).toEqual(["captcha"]);
  const account = queue.getCurrentAccount();
  account?.releaseCheckInAnotherSession();
  await account?.processing();
  expect(prompts).toEqual(["captcha", "captcha"]);
});

test("a newcomer who is somebody else for a while is asked for the captcha when they come back", async () => {
  const newcomer = person(13);
  let here = newcomer;
  Object.assign(queue.host, { signedIn: () => here });
  await queue.addActionAndSendIfCan(new UserInfo());
  here = ann;
  for (let round = 0; round < 3; round++) await pass(queue, 70);
  expect(prompts).toEqual([]);
  here = newcomer;
  await pass(queue, 70);
  expect(prompts).toEqual(["registration"]);
});

test("who never heard of their coins asks the same proxy again, and waits when it has given them", async () => {
  const newcomer = person(14);
  const proxies: (string | undefined)[] = [];
  Object.assign(queue.host, { signedIn: () => newcomer });
  Object.assign(queue.host.network, {
    proxyWithCoins: (_: boolean, before?: string) => Promise.resolve(proxies.push(before) && "proxy"),
  });
  const refuseCaptcha = () => {
    throw new CodedError("captcha");
  };
  // One captcha brings coins once
  faults.coins = [acceptAndLose, refuseCaptcha];
  await queue.addActionAndSendIfCan(new UserInfo());
  for (let round = 0; round < 6; round++) await pass(queue, 10);
  expect([proxies, prompts]).toEqual([
    [undefined, "proxy"],
    ["registration", "registration"],
  ]);
  expect(queue.getCurrentAccount()?.getStatus()).toBe("in_progress_wait_unspents");
});

test.each<[string, (window: Actions) => Promise<Actions> | Actions]>([
  [
    "storage is full and the window crashes",
    async (window) => {
      const { storage } = window.host;
      Object.assign(storage, { setItem: () => false });
      await pass(window);
      return openWindow();
    },
  ],
  [
    "the answer is lost and the clock jumps",
    async (window) => {
      faults.coins = [acceptAndLose];
      await pass(window);
      seconds(5 * 3600);
      return window;
    },
  ],
  [
    "no block comes for long",
    async (window) => {
      for (let round = 0; round < 12; round++) await pass(window, 60);
      return window;
    },
  ],
])("two proxies that know nothing of each other give coins once when %s", async (_, accident) => {
  const newcomer = person(15);
  const given: string[] = [];
  const prepare = (window: Actions): Actions => {
    const proxyWithCoins = (__: boolean, before = `proxy ${given.length}`) => Promise.resolve(before);
    const requestCoins = (proxy: string) =>
      call("coins", () => {
        if (given.includes(proxy)) throw new CodedError("uniq");
        given.push(proxy);
        return chain.give(newcomer.address, COIN);
      });
    Object.assign(window.host, { signedIn: () => newcomer });
    Object.assign(window.host.network, { proxyWithCoins, requestCoins });
    return window;
  };
  await prepare(queue).addActionAndSendIfCan(new UserInfo());
  const window = prepare(await accident(queue));
  for (let round = 0; round < 4; round++) await pass(window, 30);
  for (let round = 0; round < 4; round++) {
    chain.mine();
    await pass(window, 61);
  }
  expect([window.getCurrentAccount()?.getStatus(), given]).toEqual(["registered", ["proxy 0"]]);
});

test("a question that stays open for long isn't put by a second window", async () => {
  const newcomer = person(9);
  const other = openWindow();
  for (const { host } of [queue, other]) Object.assign(host, { signedIn: () => newcomer });
  asked = () => {
    prompts.push("captcha");
    return new Promise(() => {});
  };
  await queue.addActionAndSendIfCan(new UserInfo());
  void pass(queue);
  for (let minute = 0; minute < 10; minute++) {
    await vi.advanceTimersByTimeAsync(60_000);
    await pass(other, 60);
  }
  expect(prompts).toEqual(["captcha"]);
});

test("a boost on its way names its post; one that takes coins back is none", async () => {
  const boost = (amount: number) => {
    const made = new ContentBoost(ID);
    made.amount.set(amount);
    return queue.addActionAndSendIfCan(made);
  };
  await expect(boost(-3)).rejects.toThrow("amount");
  const { transaction } = await boost(3);
  expect(queue.getCurrentAccount()?.getTempActions()).toEqual([
    expect.objectContaining({ content: ID, txid: transaction, temp: true }),
  ]);
});

test("a newer score takes the place of one that waits, but of none that may be out", async () => {
  const score = (value: number) => {
    const made = new UpvoteShare();
    made.import({ share: ID, value, vsaddress: bert.address });
    return made;
  };
  const [first, second] = [queue.addAction(ann.address, score(1)), queue.addAction(ann.address, score(5))];
  expect([first.rejected, second.status]).toEqual(["actions_collision", "relay"]);
  faults.send = [lose];
  await second.processingWithIteractions().catch(() => {});
  queue.addAction(ann.address, score(3));
  expect(second.rejected).toBeNull();
  await expect(queue.cancelAction(ann.address, second.id)).rejects.toThrow("actions_alreadySending");
});

const changed = (words: string) => {
  const made = new Share("en");
  made.import({ message: words, tags: ["river"] });
  made.aliasid = ID;
  return made;
};
const corrected = (words: string) => {
  const made = new Comment(ID);
  made.id = ID;
  made.message.set(words);
  return made;
};
/** What nodes have taken, in that order. */
const follow = (): ReadonlySet<unknown> => {
  const arrived = new Set<unknown>();
  chain.listeners.act.add(({ record }) => {
    const { m, msg } = record as { readonly m?: string; readonly msg?: string };
    arrived.add(m ?? (JSON.parse(msg ?? "{}") as { readonly message?: string }).message);
  });
  return arrived;
};
const live = async () => {
  for (let round = 0; round < 12; round++) {
    await pass(queue, 40);
    chain.mine();
  }
};

test.each([
  ["was lost on its way", lose],
  ["waits after a refusal", refuse(28)],
])("an older change never comes after a newer one when it %s", async (_, fate) => {
  const arrived = follow();
  faults.send = [fate];
  const older = await queue.addActionAndSendIfCan(changed("Old"));
  const newer = await queue.addActionAndSendIfCan(changed("New"));
  const shown = queue.getCurrentAccount()?.getTempActions("share");
  expect(shown?.map(({ actionId }) => actionId)).toEqual([newer.id]);
  await live();
  expect([older.rejected, newer.status]).toEqual(["actions_collision", "completed"]);
  expect([...arrived]).toEqual(["New"]);
});

test("an older change that a proxy offers late can't arrive any more once the newer one has", async () => {
  let offer: () => unknown = () => {};
  faults.send = [(work) => ((offer = work), lose())];
  await queue.addActionAndSendIfCan(changed("Old"));
  const newer = await queue.addActionAndSendIfCan(changed("New"));
  for (let round = 0; round < 5; round++) await pass(queue, 40);
  expect(newer.status).toBe("sent");
  expect(offer).toThrow("-26");
});

test("a newer change whose coin the older one has taken unheard goes out after it", async () => {
  const arrived = follow();
  const coins = chain.unspent([ann.address]);
  faults.send = [acceptAndLose];
  faults.transaction = [refuse(-5)];
  await queue.addActionAndSendIfCan(changed("Old"));
  seconds(130);
  faults.unspent = [() => coins, () => coins];
  const newer = await queue.addActionAndSendIfCan(changed("New"));
  expect(newer.status).toBe("relay");
  await live();
  expect([newer.status, ...arrived]).toEqual(["completed", "Old", "New"]);
});

test("a newer change waits for an older one that is still being sent when the connection comes back", async () => {
  const arrived = follow();
  let go = () => {};
  const gate = new Promise<void>((resolve) => (go = resolve));
  faults.send = [(work) => gate.then(work)];
  const older = queue.addActionAndSendIfCan(changed("Old"));
  await new Promise(setImmediate);
  await queue.addActionAndSendIfCan(changed("New"));
  seconds(4);
  queue.wake();
  await new Promise(setImmediate);
  go();
  await older;
  await live();
  expect([...arrived]).toEqual(["Old", "New"]);
});

test.each([
  ["change", "was lost", lose, changed, [refuse(17)], {}],
  ["change", "waits", refuse(28), changed, [refuse(17)], {}],
  ["comment", "was lost", lose, corrected, [], { rejectIfError: true }],
] as const)("an older %s that %s goes on when the newer one is refused", async (_, __, fate, make, next, settings) => {
  const arrived = follow();
  faults.send = [fate];
  await queue.addActionAndSendIfCan(make("Old"), undefined, ann.address, settings);
  faults.send = [...next];
  await queue.addActionAndSendIfCan(make("New"), undefined, ann.address, settings).catch(() => {});
  await live();
  expect([...arrived]).toEqual(["Old"]);
});

test.each([
  ["is taken back", (id: string) => queue.cancelAction(ann.address, id)],
  ["is refused", () => Promise.resolve((faults.send = [refuse(17)]))],
])("an older change that nobody has sent yet is over, also when the newer one %s", async (_, end) => {
  const arrived = follow();
  queue.addAction(ann.address, changed("Old"));
  await end(queue.addAction(ann.address, changed("New")).id);
  await live();
  expect([...arrived]).toEqual([]);
});

test("an older change that may be out doesn't come back when the newest is refused, but another newer one is there", async () => {
  const arrived = follow();
  faults.send = [lose];
  await queue.addActionAndSendIfCan(changed("Old"));
  seconds(130);
  await queue.addActionAndSendIfCan(changed("New"));
  faults.send = [refuse(17)];
  await queue.addActionAndSendIfCan(changed("Newest")).catch(() => {});
  await live();
  expect([...arrived]).toEqual(["New"]);
});

test("a profile that nodes have lost doesn't go out again over a newer one", async () => {
  const profile = (about: string) => {
    const made = new UserInfo();
    made.name.set("Ann");
    made.about.set(about);
    return made;
  };
  const older = await queue.addActionAndSendIfCan(profile("Old"));
  chain.forget(older.transaction ?? "");
  for (let round = 0; round < 4; round++) await pass(queue, 66);
  expect(older.rejected).toBe("actions_rejectedFromNodes");
  const newer = await queue.addActionAndSendIfCan(profile("New"));
  for (let round = 0; round < 3; round++) await live();
  expect([older.rejected, newer.status]).toEqual(["actions_collision", "completed"]);
});

test("a newcomer who has chosen another name elsewhere isn't asked for one at the next start", async () => {
  const newcomer = person(9);
  chain.give(newcomer.address, COIN);
  chain.mine();
  const open = (actions: Actions) => {
    const changeUserName = vi.fn(() => Promise.reject(new CodedError("close")));
    Object.assign(actions.host, { signedIn: () => newcomer, prompts: { ...actions.host.prompts, changeUserName } });
    return changeUserName;
  };
  const question = open(queue);
  await queue.addAccount(newcomer.address).updateUnspents(0);
  faults.send = [refuse(18)];
  const taken = await queue.addActionAndSendIfCan(new UserInfo());
  await pass(queue);
  await pass(queue);
  expect([question.mock.calls.length, taken.rejected]).toEqual([1, 18]);
  await queue.addActionAndSendIfCan(new UserInfo());
  await live();
  const later = openWindow();
  const again = open(later);
  await pass(later);
  expect([later.getCurrentAccount()?.getStatus(), again.mock.calls.length]).toEqual(["registered", 0]);
});

test("a change for which there is just one coin doesn't wait for the older one that has it", async () => {
  const [coin] = queue.getCurrentAccount()?.unspents.value ?? [];
  const { host } = queue;
  Object.assign(host.network, { unspent: () => Promise.resolve([coin]) });
  await queue.getCurrentAccount()?.updateUnspents(0);
  faults.send = [lose];
  await queue.addActionAndSendIfCan(changed("Old"));
  const newer = await queue.addActionAndSendIfCan(changed("New"));
  for (let round = 0; round < 5; round++) await pass(queue, 40);
  expect(newer.status).toBe("sent");
});

test("a window that slept while others finished a payment doesn't make it again", async () => {
  const { id } = queue.addAction(ann.address, payment(bert.address));
  const sleeping = openWindow();
  for (let round = 0; round < 3; round++) {
    await pass(queue, 40);
    chain.mine();
  }
  expect(received(bert.address)).toEqual([1]);
  // Whoever comes now leaves out what is done
  openWindow().save();
  for (let round = 0; round < 5; round++) {
    await pass(sleeping, 70);
    chain.mine();
  }
  expect([sleeping.getActionById(id)?.status, received(bert.address)]).toEqual(["completed", [1]]);
});

test("a payment that can't be noted down isn't made", async () => {
  queue.host.storage.setItem = () => false;
  const action = await queue.addActionAndSendIfCan(payment(bert.address)).catch((error: unknown) => error);
  chain.mine();
  expect([action, received(bert.address)]).toEqual([expect.objectContaining({ code: "actions_notsaved" }), []]);
});

test.each([
  ["full", true, "actions_notsaved"],
  ["forbidden", false, undefined],
])(
  "where storage is %s from the first act on, nobody hears of a post as sent that goes with the page",
  async (_, isUsed, code) => {
    stored = new Map();
    const window = openWindow();
    Object.assign(window.host.storage, { setItem: () => false, isUsed: () => isUsed });
    await signIn(window);
    const post = new Share("en");
    post.message.set("Not a word of this may get lost");
    post.tags.set(["test"]);
    const action = await window.addActionAndSendIfCan(post).catch((error: unknown) => error);
    expect((action as { code?: string }).code).toBe(code);
  },
);

test("whatever amounts a proxy tells, nothing is given away", async () => {
  const { network } = queue.host;
  const tell = network.unspent;
  network.unspent = async (addresses) =>
    (await tell(addresses)).map((coin) => ({ ...coin, amount: coin.amount / 100 }));
  await queue.getCurrentAccount()?.updateUnspents(0);
  const boost = new ContentBoost(ID);
  boost.amount.set(0.01);
  const score = new UpvoteShare();
  score.import({ share: ID, value: 5, vsaddress: bert.address });
  // More than all coins hold, if one believes it
  const acts = [payment(bert.address, 0.01), payment(bert.address, 3), boost, score];
  for (const act of acts) await queue.addActionAndSendIfCan(act);
  chain.mine();
  const left = chain.unspent([ann.address]).reduce((sum, { amount }) => sum + amount, 0);
  expect(received(bert.address)).toEqual([0.01, 3]);
  expect(left).toBeCloseTo(12 - 3.02, 1);
});

test("nor is anything of the wallet's coins: attempts with other lies would have true halves that fit together", async () => {
  const { keyPair } = person(3);
  const wallet = payments.p2sh({ redeem: payments.p2wpkh({ pubkey: keyPair.publicKey }) }).address ?? "";
  const { host } = queue;
  Object.assign(host, { walletAddresses: () => [{ address: wallet, keyPair }] });
  for (let coin = 0; coin < 2; coin++) chain.give(wallet, 10 * COIN);
  chain.mine();
  const tell = host.network.unspent;
  host.network.unspent = async (addresses) =>
    (await tell(addresses)).map((coin, place) => (place === 0 ? { ...coin, amount: 1 } : coin));
  await queue.getCurrentAccount()?.updateUnspents(0);
  await queue.addActionAndSendIfCan(Transaction.to([{ address: bert.address, amount: unitsOf(10.5) }], [wallet]));
  chain.mine();
  expect(received(bert.address)).toEqual([10.5]);
  expect(chain.unspent([wallet]).reduce((sum, { amount }) => sum + amount, 0)).toBeCloseTo(9.5, 1);
});

test("an act waits for coins that nobody proves, and the balance counts them", async () => {
  const { network } = queue.host;
  const tell = network.bytes;
  const [one, other] = chain.unspent([ann.address]).map(({ txid }) => chain.bytes(txid));
  const answers = [undefined, "", "no bytes", `${one}00`, "00".repeat(2_000_000)];
  network.bytes = async function* (txid) {
    yield* [...answers, chain.bytes(txid) === one ? other : one];
  };
  const action = await queue.addActionAndSendIfCan(payment(bert.address));
  expect([action.status, queue.getCurrentAccount()?.balanceOf()]).toEqual(["relay", 12 * COIN]);
  network.bytes = tell;
  await pass(queue, 61);
  expect(action.status).toBe("sent");
});

test("a coin that is gone stays gone when the notice of its coming is heard last", async () => {
  const action = await queue.addActionAndSendIfCan(payment(bert.address));
  const [coin] = action.inputs;
  chain.mine();
  await pass(queue, 40);
  const account = queue.getCurrentAccount();
  const balance = account?.balanceOf();
  expect(action.status).toBe("completed");
  for (const txid of [action.transaction, coin?.txid]) await account?.ws.transaction({ txid: txid ?? "" });
  expect(account?.balanceOf()).toBe(balance);
});

test("a coin that is gone doesn't come back with the notices that a page has missed, which ask for the coins once", async () => {
  const action = await queue.addActionAndSendIfCan(payment(bert.address));
  const others = [chain.give(ann.address, COIN), chain.give(ann.address, COIN)];
  chain.mine();
  await pass(queue, 40);
  queue.destroy();
  const balance = queue.getCurrentAccount()?.balanceOf() ?? 0;
  const account = openWindow().addAccount(ann.address);
  const look = vi.spyOn(chain, "unspent");
  const missed = [action.inputs[0]?.txid, ...others];
  await Promise.all(missed.map((txid) => account.ws.transaction({ txid: txid ?? "" })));
  expect([account.balanceOf(), look.mock.calls.length]).toEqual([balance + 2 * COIN, 1]);
});

test("coins at a wallet's address, of which no notice tells, are there soon after a block while somebody waits for them", async () => {
  const { keyPair } = person(3);
  const wallet = payments.p2sh({ redeem: payments.p2wpkh({ pubkey: keyPair.publicKey }) }).address ?? "";
  Object.assign(queue.host, { walletAddresses: () => [{ address: wallet, keyPair }] });
  const account = queue.getCurrentAccount();
  const afterBlocks = async () => {
    chain.give(wallet, COIN);
    for (let block = 0; block < 4; block++) {
      chain.mine();
      account?.ws.block({});
      await pass(queue, 30);
    }
    return account?.balanceOf([wallet]);
  };
  expect(await afterBlocks()).toBe(0);
  account?.expectCoins();
  expect(await afterBlocks()).toBe(2 * COIN);
  seconds(3600);
  account?.unspents.updated?.setTime(now);
  expect(await afterBlocks()).toBe(2 * COIN);
});

test("each coin is proven once, a few of them before anybody spends them", async () => {
  for (let piece = 0; piece < 50; piece++) chain.give(ann.address, COIN / 100);
  chain.mine();
  const read = vi.spyOn(chain, "bytes");
  stored.clear();
  queue = openWindow();
  queue.prepare();
  await signIn(queue);
  await expect.poll(() => queue.proofs.among(chain.unspent([ann.address]))).toHaveLength(8);
  expect(read).toHaveBeenCalledTimes(8);
  await queue.addActionAndSendIfCan(payment(bert.address, 3));
  queue.destroy();
  await queue.proofs.ahead([]);
  const proven = read.mock.calls.length;
  expect(proven).toBeLessThan(12);
  // Its change needs no proof, and a later start knows what this one has learnt
  chain.mine();
  const later = openWindow();
  const coins = (await later.addAccount(ann.address).updateUnspents(0)) ?? [];
  expect(later.proofs.among(coins)).toHaveLength(proven - 2 + 1);
  await later.proofs.prove(coins);
  await later.proofs.prove(coins);
  expect(read).toHaveBeenCalledTimes(56);
});

test("what an act costs", async () => {
  const boost = new ContentBoost(ID);
  boost.amount.set(3);
  const comment = new Comment(ID);
  comment.message.set("Thanks");
  comment.donate.set([{ address: bert.address, amount: 0.5 }]);
  const sent = [await queue.addActionAndSendIfCan(boost), await queue.addActionAndSendIfCan(comment)];
  chain.mine();
  const costs = sent.map(({ transaction }) => {
    const { vin, vout } = chain.transaction(transaction ?? "");
    const sum = (list: readonly ({ readonly value: number } | undefined)[]) =>
      list.reduce((total, output) => total + Math.round((output?.value ?? 0) * COIN), 0);
    return sum(vin.map((input) => chain.transaction(input.txid ?? "").vout[input.vout ?? 0])) - sum(vout);
  });
  expect(costs[0]).toBe(3 * COIN + 1);
  expect([costs[1], received(bert.address)]).toEqual([expect.closeTo(300_000, -5), [0.5]]);

  const all = payment(bert.address, 1);
  all.feemode.set("include");
  const { calculatedFee } = await queue.addAccount(ann.address).prepareAction(all).prepareTransaction();
  await queue.addActionAndSendIfCan(all);
  chain.mine();
  expect(received(bert.address)[1]).toBeCloseTo(1 - calculatedFee, 5);
});

test("who lacks only the fee isn't told to wait", async () => {
  const account = queue.addAccount(ann.address);
  const codeOfPaying = (amount: number) =>
    account.prepareAction(payment(bert.address, amount)).prepareTransaction().then(String, codeOf);
  expect(await codeOfPaying(12)).toBe("actions_totalAmountSmaller_amount_fee");
  await queue.addActionAndSendIfCan(payment(bert.address));
  expect(await codeOfPaying(10.5)).toBe("actions_totalAmountSmaller_amount_fee_wait");
});

test("coins are chosen, split and charged to the unit", () => {
  const coins = (...units: number[]) =>
    units.map(
      (value, vout) => ({ txid: ID, vout, amount: value / COIN }) as Parameters<typeof chooseInputs>[0][number],
    );
  const chosen = (candidates: ReturnType<typeof coins>, amount: number) =>
    chooseInputs(candidates, amount, () => 0).length;
  expect([
    chosen(coins(500, 300), 1),
    chosen(coins(300), 1),
    chosen(coins(...Array<number>(301).fill(COIN)), 1),
  ]).toEqual([2, 1, 5]);
  const values = (outputs: readonly { readonly value: number }[]) => outputs.map(({ value }) => value);
  expect(values(splitChange(49_999_999, "", 3, true))).toEqual([25_000_000, 24_999_999]);
  expect([splitChange(60_000_000, "", 3, true).length, splitChange(60_000_000, "", 3, false).length]).toEqual([10, 2]);
  expect(values(splitChange(60_000_000, "", 80, true))).toEqual([60_000_000]);
  expect(
    values(
      takeFee(
        [
          { address: "a", value: 100 },
          { address: "b", value: 100 },
        ],
        5,
      ),
    ),
  ).toEqual([97, 98]);
});
