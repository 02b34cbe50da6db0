/** Who has to hear of an act, and what: the messages that proxies send to the people concerned. */
import type { TransactionRecord } from "../../src/net/wire/records";
import type { MissedBlocks, MissedEvents, Notice } from "../../src/net/wire/socket";
import type { Act, World } from "../contract";
import { fields, text } from "../records/reading";
import { ask } from "./ask";

/** Somebody who hears of things. */
export interface Listener {
  readonly address: string;
  readonly follows: ReadonlySet<string>;
  /** Followed people whose every post brings a notice of its own. */
  readonly bells: ReadonlySet<string>;
}

const COIN = 100_000_000;
const POSTS: ReadonlySet<string> = new Set(["share", "video", "audio", "article"]);
/** Kinds that blocks count by language. */
const COUNTED: ReadonlySet<string> = new Set(["share", "video", "article"]);

export function listenerAt(address: string, world: World): Listener {
  const followed = ask(world, "getusersubscribes", address);
  const bells = followed.filter((relation) => relation.private === "true");
  return {
    address,
    follows: new Set(followed.map(({ adddress }) => adddress)),
    bells: new Set(bells.map(({ adddress }) => adddress)),
  };
}

/** Receivers hear of coins at once and again when they are in a block; everything else is told from blocks. */
export function noticesOf(
  act: Act,
  height: number | undefined,
  listener: Listener,
  world: World,
  node?: string,
): readonly Notice[] {
  const payment = paymentNotice(world.chain.transaction(act.txid), act, listener.address, height);
  const social = height !== undefined && socialNotice(act, height, listener, world);
  // Clients take only the first notice of a transaction, and only this one says that the profile is confirmed
  const inOrder = act.tag === "userInfo" ? [social, payment] : [payment, social];
  return inOrder.flatMap((notice) => (notice ? [{ ...notice, ...(node && { node }) }] : []));
}

function paymentNotice(
  { vout, nTime }: TransactionRecord,
  { txid, tag, author, payments }: Pick<Act, "txid" | "tag" | "author" | "payments">,
  addr: string,
  height: number | undefined,
): Notice | undefined {
  const received = vout.filter(({ scriptPubKey }) => scriptPubKey.addresses[0] === addr);
  const [first] = received;
  // People hear of their own change only when it is in a block
  if (!first || (author === addr && height === undefined)) return undefined;
  return {
    msg: "transaction",
    addr,
    txid,
    time: nTime,
    nout: String(first.n),
    amount: String(received.reduce((sum, { value }) => sum + Math.round(value * COIN), 0)),
    ...(height !== undefined && { height }),
    ...(tag === "userInfo" && { mesType: tag }),
    // Clients leave this notice out: that of the comment shows the coins, too
    ...(tag === "comment" && payments.size > 0 && { donation: true }),
  };
}

/** Nobody hears of their own acts, but that their profile is in a block. */
function socialNotice(act: Act, height: number, listener: Listener, world: World): Notice | undefined {
  const { txid, tag, author, time, payments } = act;
  const { address: addr, bells } = listener;
  const record = fields(act.record);
  const common = { addr, txid, time: String(time), nblock: height, addrFrom: author };
  if (author === addr) return tag === "userInfo" ? { msg: "event", mesType: tag, ...common } : undefined;

  const event = (): typeof common & { readonly msg: "event" } => {
    const [profile] = ask(world, "getuserprofile", [author], "1");
    return { msg: "event", ...common, ...(profile && { nameFrom: profile.name, avatarFrom: profile.i }) };
  };
  switch (tag) {
    case "comment": {
      const { postid, parentid } = record;
      const isAnswer = addr === authorOfComment(world, record["answerid"]);
      if (!isAnswer && addr !== authorOfPost(world, postid)) return undefined;
      const amount = payments.get(addr);
      return {
        msg: "comment",
        ...(isAnswer ? { mesType: "answer", reason: "answer" } : { mesType: "post", reason: "post", commentid: txid }),
        ...common,
        posttxid: text(postid),
        parentid: text(parentid),
        ...(amount !== undefined && { donation: true, amount: String(amount) }),
      };
    }
    case "upvoteShare": {
      const posttxid = text(record["share"]);
      if (addr !== authorOfPost(world, posttxid)) return undefined;
      return { ...event(), mesType: tag, posttxid, upvoteVal: Number(record["value"]) };
    }
    case "cScore": {
      const commentid = text(record["commentid"]);
      if (addr !== authorOfComment(world, commentid)) return undefined;
      return { ...event(), mesType: tag, commentid, upvoteVal: Number(record["value"]) };
    }
    case "subscribe":
    case "subscribePrivate":
    case "unsubscribe":
      return addr === record["address"] ? { ...event(), mesType: tag } : undefined;
    default: {
      const { txidEdit, txidRepost } = record;
      if (!POSTS.has(tag) || txidEdit) return undefined;
      if (txidRepost && addr === authorOfPost(world, txidRepost))
        return { mesType: "reshare", ...common, txidRepost: text(txidRepost) };
      // This message doesn't name the author: clients know who speaks for the network
      if (author === world.official) return { msg: "sharetessarine", addr, time: common.time, txids: txid };
      return bells.has(author) ? { ...event(), mesType: "postfromprivate", postsCnt: 1 } : undefined;
    }
  }
}

function authorOfPost(world: World, txid: unknown): string | undefined {
  return txid ? ask(world, "getrawtransactionwithmessagebyid", [text(txid)])[0]?.address : undefined;
}

function authorOfComment(world: World, id: unknown): string | undefined {
  return id ? ask(world, "getcomments", "", "", "", [text(id)])[0]?.address : undefined;
}

/** What a block, or several, brings: new posts by language, by kind and language, and from people whom somebody follows. */
export function newsOf(acts: readonly Act[], listeners: readonly Listener[], world: World): MissedBlocks {
  const sharesLang: Record<string, number> = {};
  const contentsLang: Record<string, Record<string, number>> = {};
  let sharesSubscr = 0;
  for (const { tag, author, record } of acts) {
    const { l, txidEdit } = fields(record);
    if (!POSTS.has(tag) || txidEdit) continue;
    const language = text(l);
    sharesLang[language] = (sharesLang[language] ?? 0) + 1;
    if (COUNTED.has(tag)) {
      const ofKind = (contentsLang[tag] ??= {});
      ofKind[language] = (ofKind[language] ?? 0) + 1;
    }
    if (listeners.some(({ follows }) => follows.has(author))) sharesSubscr += 1;
  }
  const moderators = ask(world, "getjurymoderators", "");
  const moderator = listeners.find(({ address }) => moderators.includes(address));
  const jury = moderator && { jury: ask(world, "getjuryassigned", moderator.address).length };
  return { sharesSubscr, sharesLang, contentsLang, ...jury };
}

/** What the socket would have said in blocks above a height, in one. */
export function missedBy(address: string, from: number, count: number, world: World): MissedEvents {
  const { chain, records } = world;
  if (from >= chain.height) return [];
  const listener = listenerAt(address, world);
  const filed = records.since(from);
  const notices: (Notice & { readonly nblock: number })[] = [];
  for (const [act, nblock] of filed) {
    if (notices.length >= count) break;
    const notice = socialNotice(act, nblock, listener, world);
    if (notice) notices.push({ ...notice, nblock });
  }
  const acts = new Map(filed.map(([act]) => [act.txid, act]));
  for (const transaction of chain.touching([address])) {
    const { txid, height: nblock = 0, vin } = transaction;
    const author = vin[0]?.address ?? "";
    if (nblock <= from || author === address) continue;
    const act = acts.get(txid) ?? { txid, tag: "", author, payments: new Map() };
    const notice = paymentNotice(transaction, act, address, nblock);
    if (notice) notices.push({ ...notice, nblock });
  }
  // Sorted together, so that many stars don't hide that coins have come
  const newest = notices.toSorted((one, other) => other.nblock - one.nblock).slice(0, count);
  const news = newsOf([...acts.values()], [listener], world);
  return [{ block: chain.height, ...news }, ...newest];
}
