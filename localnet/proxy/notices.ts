/** Who has to hear of an act, and what: the messages that proxies send to the people concerned. */
import type { SocketMessage } from "../../src/net/wire";
import type { Act, World } from "../contract";

/** Kinds have more fields than all of them share. */
export type Notice = SocketMessage & { readonly [field: string]: unknown };

type Fields = Readonly<Record<string, unknown>>;

const COIN = 100_000_000;
const POSTS: ReadonlySet<string> = new Set(["share", "video", "audio", "article"]);

/** Receivers hear of coins at once and again when they are in a block; everything else is told from blocks. */
export function noticesOf(act: Act, height: number | undefined, world: World): readonly Notice[] {
  const social = height === undefined ? [] : socialNotices(act, height, world);
  return [...paymentNotices(act, height, world), ...social];
}

function paymentNotices(act: Act, height: number | undefined, { chain }: World): readonly Notice[] {
  const { txid, tag, author, time } = act;
  const received = new Map<string, { readonly nout: number; readonly amount: number }>();
  for (const { n, value, scriptPubKey } of chain.transaction(txid).vout) {
    const [addr = ""] = scriptPubKey.addresses;
    const { nout, amount } = received.get(addr) ?? { nout: n, amount: 0 };
    received.set(addr, { nout, amount: amount + Math.round(value * COIN) });
  }
  received.delete("");
  // Change is worth a word only once it can be relied on
  if (height === undefined) received.delete(author);
  return [...received].map(([addr, { nout, amount }]) => ({
    msg: "transaction",
    addr,
    txid,
    time,
    nout: String(nout),
    amount: String(amount),
    ...(height !== undefined && { height }),
    // The notice of the comment tells of it
    ...(tag === "comment" && { donation: true }),
  }));
}

function socialNotices(act: Act, height: number, world: World): readonly Notice[] {
  const { txid, tag, author, time, payments } = act;
  const record = (act.record ?? {}) as Fields;
  const common = { addrFrom: author, txid, time, nblock: height };
  /** Nobody hears of their own acts. */
  const tell = (addr: string, message: Fields): readonly Notice[] =>
    addr === "" || addr === author ? [] : [{ ...common, ...message, addr } as unknown as Notice];

  switch (tag) {
    case "comment": {
      const { postid, parentid, answerid } = record;
      const answered = ownerOf(world, "getcomments", ["", "", "", [answerid]]);
      const owner = ownerOf(world, "getrawtransactionwithmessagebyid", [[postid]]);
      const comment = (reason: "post" | "answer", addr: string): readonly Notice[] => {
        const amount = payments.get(addr);
        const donation = amount !== undefined && { donation: true, amount: String(amount) };
        const place = { commentid: txid, posttxid: postid, parentid, answerid };
        return tell(addr, { msg: "comment", mesType: reason, reason, ...place, ...donation });
      };
      return [...comment("answer", answered), ...(owner === answered ? [] : comment("post", owner))];
    }
    case "upvoteShare": {
      const owner = ownerOf(world, "getrawtransactionwithmessagebyid", [[record["share"]]]);
      return tell(owner, { msg: "event", mesType: tag, posttxid: record["share"], upvoteVal: Number(record["value"]) });
    }
    case "cScore": {
      const { commentid, value } = record;
      const owner = ownerOf(world, "getcomments", ["", "", "", [commentid]]);
      return tell(owner, { msg: "event", mesType: tag, commentid, upvoteVal: Number(value) });
    }
    case "subscribe":
    case "subscribePrivate":
    case "unsubscribe":
      return tell(String(record["address"]), { msg: "event", mesType: tag });
    case "userInfo":
      return [{ ...common, msg: "event", mesType: tag, addr: author }];
    default:
      return [];
  }
}

/** The author of the first record that a node finds; "" when there is none. */
function ownerOf({ records }: World, method: string, parameters: readonly unknown[]): string {
  const found = records.answer(method, parameters)?.data as readonly { readonly address: string }[] | undefined;
  return found?.[0]?.address ?? "";
}

/** Counts a block's new posts: by language, by kind and language, and those of `followed` people. */
export function countNews(acts: readonly Act[], followed: readonly string[]): Fields {
  const sharesLang: Record<string, number> = {};
  const contentsLang: Record<string, Record<string, number>> = {};
  let sharesSubscr = 0;
  for (const { tag, author, record } of acts) {
    const { l, txidEdit } = (record ?? {}) as Fields;
    if (!POSTS.has(tag) || txidEdit) continue;
    const language = String(l);
    const ofKind = (contentsLang[tag] ??= {});
    sharesLang[language] = (sharesLang[language] ?? 0) + 1;
    ofKind[language] = (ofKind[language] ?? 0) + 1;
    if (followed.includes(author)) sharesSubscr += 1;
  }
  return { sharesSubscr, sharesLang, contentsLang };
}
