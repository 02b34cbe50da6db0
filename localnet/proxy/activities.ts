/** What a person has done, newest first: the log that nodes keep for everybody. */
import type { ActivityRecord, PersonInShort } from "../../src/net/wire/records";
import type { Act, Filed, World } from "../contract";
import { fields, text } from "../records/reading";
import { ask } from "./ask";

interface Kind {
  /** The node's own word, which filters name, too. */
  readonly type: string;
  readonly txType: number;
}

/** By the word in the data output; "" is a payment. */
const KINDS: ReadonlyMap<string, Kind> = new Map([
  ["", { type: "transaction", txType: 1 }],
  ["comment", { type: "comment", txType: 204 }],
  ["contentBoost", { type: "boost", txType: 208 }],
  ["upvoteShare", { type: "contentscore", txType: 300 }],
  ["cScore", { type: "commentscore", txType: 301 }],
  ["subscribe", { type: "subscriber", txType: 302 }],
  ["subscribePrivate", { type: "subscriber", txType: 303 }],
  ["unsubscribe", { type: "subscriber", txType: 304 }],
  ["blocking", { type: "blocking", txType: 305 }],
  ["unblocking", { type: "blocking", txType: 306 }],
]);
const PAGE = 20;
const COIN = 100_000_000;

/** The next page lies below the last activity's height, so each one ends with a whole block. */
export function activitiesOf(
  address: string,
  below: number,
  filters: readonly string[],
  world: World,
): readonly ActivityRecord[] {
  const said = world.records.since(0).filter(([{ author }]) => author === address);
  const done = [...said, ...paymentsOf(address, new Set(said.map(([{ txid }]) => txid)), world)]
    .flatMap(([act, height]) => {
      const kind = kindOf(act);
      const isWanted = height < below && kind && (filters.length === 0 || filters.includes(kind.type));
      return isWanted ? { act, height, kind } : [];
    })
    .toSorted((one, other) => other.height - one.height);
  const end = done[PAGE - 1]?.height ?? 0;
  return done
    .filter(({ height }) => height >= end)
    .map(({ act, height, kind }) => ({
      ...kind,
      hash: act.txid,
      height,
      time: act.time,
      ...flowOf(act),
      ...contentOf(act, world),
    }));
}

function kindOf({ tag, record }: Act): Kind | undefined {
  const kind = KINDS.get(tag);
  return kind && tag === "comment" && text(fields(record)["answerid"]) !== "" ? { ...kind, type: "answer" } : kind;
}

function paymentsOf(author: string, others: ReadonlySet<string>, { chain }: World): readonly Filed[] {
  return chain.touching([author]).flatMap(({ txid, height, nTime: time, vin, vout }): readonly Filed[] => {
    if (height === undefined || others.has(txid) || vin[0]?.address !== author) return [];
    const paid = vout.flatMap(({ value, scriptPubKey }) => {
      const [receiver = ""] = scriptPubKey.addresses;
      return receiver === "" || receiver === author ? [] : [[receiver, Math.round(value * COIN)] as const];
    });
    return [[{ txid, tag: "", record: {}, author, time, burnt: 0, payments: new Map(paid) }, height]];
  });
}

/** Only where coins have moved. */
function flowOf({ tag, author, burnt, payments }: Act): Pick<ActivityRecord, "inputs" | "outputs"> {
  const lost = tag === "contentBoost" ? burnt : 0;
  const outputs = [...payments].map(([addresshash, value]) => ({ addresshash, value }));
  const value = outputs.reduce((sum, output) => sum + output.value, lost);
  return value === 0 ? {} : { inputs: [{ addresshash: author, value }], outputs };
}

function contentOf(act: Act, world: World): Partial<ActivityRecord> {
  const { txid, tag, payments } = act;
  const record = fields(act.record);
  switch (tag) {
    case "comment": {
      const [postid, answered] = [text(record["postid"]), text(record["answerid"])];
      const relatedContent = answered === "" ? postAt(postid, world) : commentAt(answered, world);
      return { description: text(record["msg"]), postHash: postid, rootTxHash: txid, ...relatedContent };
    }
    case "contentBoost":
      return postAt(text(record["content"]), world);
    case "upvoteShare":
      return { val: text(record["value"]), ...postAt(text(record["share"]), world) };
    case "cScore":
      return { val: text(record["value"]), ...commentAt(text(record["commentid"]), world) };
    default: {
      const address = text(record["address"]) || ([...payments.keys()][0] ?? "");
      const account = personAt(address, world);
      return { account, relatedContent: { address, account } };
    }
  }
}

type Related = Pick<ActivityRecord, "relatedContent">;

function postAt(hash: string, world: World): Related {
  const [post] = ask(world, "getrawtransactionwithmessagebyid", [hash]);
  if (!post) return {};
  const { address, c } = post;
  const description = c || ("m" in post ? post.m : "");
  return { relatedContent: { hash, rootTxHash: hash, address, description, account: personAt(address, world) } };
}

function commentAt(hash: string, world: World): Related {
  const [comment] = ask(world, "getcomments", "", "", "", [hash]);
  if (!comment) return {};
  const { address, postid: postHash, msg: description } = comment;
  const account = personAt(address, world);
  return { relatedContent: { hash, rootTxHash: hash, postHash, address, description, account } };
}

function personAt(address: string, world: World): PersonInShort {
  const [profile] = ask(world, "getuserprofile", [address], "1");
  return { n: profile?.name ?? "", a: profile?.i ?? "" };
}
