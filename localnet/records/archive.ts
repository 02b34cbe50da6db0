/** Everything that people have said, sorted by kind. Acts are filed here; answers are drawn from it. */
import type { MiniappRecord, PostType } from "../../src/net/wire/records";
import type { Act, Clock } from "../contract";
import { Accounts } from "./accounts";
import { Comments } from "./comments";
import { Posts, readContent } from "./posts";
import { fields, text } from "./reading";
import { Scores } from "./scores";

/** What the records ask the chain. */
export interface ChainView {
  height(): number;
  /** Base units. */
  balance(address: string): number;
}

export interface Collection {
  readonly txid: string;
  readonly id: number;
  readonly author: string;
  readonly time: number;
  height: number | undefined;
  record: unknown;
  deleted: boolean;
}

export interface JuryCase {
  readonly target: string;
  /** Verdicts of the moderators who have voted: "1" when the rules are broken. */
  readonly votes: Map<string, string>;
}

interface Boost {
  readonly txid: string;
  readonly author: string;
  readonly time: number;
  readonly post: string;
  readonly amount: number;
  height: number;
}

/** So many complaints make a case. */
const FOR_THE_JURY = 3;
/** So many equal verdicts close it. */
const VERDICTS = 3;

export class Archive {
  readonly clock: Clock;
  readonly chain: ChainView;
  readonly posts = new Posts((post) => this.accounts.isDeleted(post.author));
  readonly accounts: Accounts;
  readonly comments = new Comments();
  readonly scores = new Scores();
  readonly collections = new Map<string, Collection>();
  readonly miniapps = new Map<string, MiniappRecord>();
  /** Who sells, by the id of a marketplace offer. */
  readonly offers = new Map<string, string>();
  readonly boosts: Boost[] = [];
  /** Complaints about a post, comment or collection by reason. */
  readonly complaints = new Map<string, Map<string, number>>();
  /** Who has complained about it. */
  readonly complainers = new Map<string, Set<string>>();
  /** What the jury has to judge, by the complaint that was one too many. */
  readonly jury = new Map<string, JuryCase>();
  /** How high the chain was at the last edit of a text. */
  readonly edits = new Map<string, number>();
  readonly #filed = new Set<string>();
  #lastId = 0;

  constructor(clock: Clock, chain: ChainView) {
    this.clock = clock;
    this.chain = chain;
    this.accounts = new Accounts(clock, (address) => this.posts.by(address).length);
  }

  /** Who wrote a post, comment, collection, mini-app or offer. */
  ownerOf(id: string): string | undefined {
    const content = this.posts.get(id) ?? this.comments.get(id) ?? this.collections.get(id);
    return content?.author ?? this.miniapps.get(id)?.s1 ?? this.offers.get(id);
  }

  /** Files an act when it comes, and once more with its height when it is in a block. */
  file(act: Act, height?: number): void {
    if (!this.#filed.has(act.txid)) {
      // A post for later stays unseen until its block
      if (height === undefined && Number(fields(fields(act.record)["s"])["t"]) > this.clock()) return;
      this.#filed.add(act.txid);
      this.accounts.count(act);
      this.#take(act, height ?? this.chain.height());
    }
    if (height !== undefined) this.#confirm(act, height);
  }

  #confirm({ txid, tag, author, time }: Act, height: number): void {
    const record = this.posts.get(txid) ?? this.collections.get(txid);
    if (record) record.height = height;
    const boost = tag === "contentBoost" ? this.boosts.findLast((one) => one.txid === txid) : undefined;
    if (boost) boost.height = height;
    if (tag === "userInfo") this.accounts.register(author, time);
  }

  #take(act: Act, seen: number): void {
    const { txid, tag, author } = act;
    const record = fields(act.record);
    const address = text(record["address"]);
    switch (tag) {
      case "share":
      case "video":
      case "audio":
      case "article":
        return this.#post(act, tag, seen);
      case "collection":
        return this.#collection(act, seen);
      case "contentDelete":
        return void this.#remove(text(record["txidEdit"]));
      case "comment":
      case "commentEdit":
      case "commentDelete":
        return this.#comment(act, seen);
      case "upvoteShare":
        return this.#score(author, text(record["share"]), Number(record["value"]), Number(record["value"]) - 3);
      case "cScore":
        return this.#score(author, text(record["commentid"]), Number(record["value"]), Number(record["value"]) / 10);
      case "complainShare": {
        const share = text(record["share"]);
        return this.#complain(act, share, this.ownerOf(share) ?? "", text(record["reason"]));
      }
      case "modFlag":
        return this.#complain(act, text(record["s2"]), text(record["s3"]), text(record["i1"]));
      case "modVote":
        return this.#judge(author, text(record["s2"]), text(record["i1"]));
      case "contentBoost":
        this.boosts.push({
          txid,
          author,
          time: act.time,
          post: text(record["content"]),
          amount: act.burnt,
          // While it waits for a block, no list as of a certain height has it
          height: Infinity,
        });
        return;
      case "subscribe":
        return this.accounts.follow(author, address, "false");
      case "subscribePrivate":
        return this.accounts.follow(author, address, "true");
      case "unsubscribe":
        return this.accounts.unfollow(author, address);
      case "blocking":
        return this.accounts.block(author, address);
      case "unblocking":
        return this.accounts.unblock(author, address);
      case "userInfo":
        return this.accounts.saveProfile(act);
      case "accSet":
        return this.accounts.saveSettings(author, text(record["d"]));
      case "accDel":
        return this.accounts.delete(author);
      case "miniapp": {
        const registration = text(record["s2"]) || txid;
        const p = fields(record["p"]);
        this.miniapps.delete(registration);
        this.miniapps.set(registration, { s1: author, s2: registration, p: { s1: text(p["s1"]), s2: text(p["s2"]) } });
        return;
      }
      case "vdxoffer":
        return void this.offers.set(text(record["s2"]) || txid, author);
      // No transactions can say these: only the seeded history does
      case "tired":
        return this.accounts.tire(author);
      case "appointed":
        return this.accounts.appoint(author);
      case "banned":
        return this.accounts.ban(author, seen);
    }
  }

  #post({ txid, author, time, record }: Act, type: PostType, seen: number): void {
    const content = readContent(type, record);
    const target = text(fields(record)["txidEdit"]);
    const edited = this.posts.get(target);
    if (edited) {
      edited.content = { ...content, repost: edited.content.repost };
      edited.edited = true;
      this.edits.set(target, seen);
    } else {
      const id = this.#nextId();
      this.posts.add({ txid, id, author, time, seen, height: undefined, content, edited: false, deleted: false });
    }
  }

  #collection({ txid, author, time, record }: Act, seen: number): void {
    const target = text(fields(record)["txidEdit"]);
    const edited = this.collections.get(target);
    if (edited) {
      edited.record = record;
      this.edits.set(target, seen);
    } else
      this.collections.set(txid, { txid, id: this.#nextId(), author, time, height: undefined, record, deleted: false });
  }

  #comment({ txid, tag, author, time, record, payments }: Act, seen: number): void {
    const { id, postid, parentid, answerid, msg } = fields(record);
    const known = this.comments.get(text(id));
    if (tag === "comment") {
      const donation = [...payments.values()].reduce((sum, amount) => sum + amount, 0);
      this.comments.add({
        id: txid,
        target: text(postid),
        parent: text(parentid),
        answered: text(answerid),
        author,
        time,
        message: text(msg),
        changed: time,
        donation,
        deleted: false,
      });
    } else if (known && tag === "commentDelete") known.deleted = true;
    else if (known) {
      known.message = text(msg);
      known.changed = time;
      this.edits.set(known.id, seen);
    }
  }

  #score(author: string, target: string, value: number, points: number): void {
    this.scores.give(target, author, value);
    const owner = this.ownerOf(target);
    if (owner !== undefined) this.accounts.praise(owner, author, points);
  }

  #complain({ txid, author }: Act, target: string, owner: string, reason: string): void {
    this.complainers.set(target, (this.complainers.get(target) ?? new Set()).add(author));
    const reasons = this.complaints.get(target) ?? new Map<string, number>();
    reasons.set(reason, (reasons.get(reason) ?? 0) + 1);
    this.complaints.set(target, reasons);
    if ([...reasons.values()].reduce((sum, count) => sum + count, 0) === FOR_THE_JURY)
      this.jury.set(txid, { target, votes: new Map() });
    if (owner !== "") this.accounts.complain(owner, reason);
  }

  #judge(author: string, id: string, verdict: string): void {
    const { target = "", votes } = this.jury.get(id) ?? {};
    if (!votes) return;
    votes.set(author, verdict);
    if ([...votes.values()].filter((vote) => vote === verdict).length < VERDICTS) return;
    this.jury.delete(id);
    if (verdict === "1" && !this.#remove(target))
      this.accounts.ban(this.accounts.byHash(target) ?? target, this.chain.height());
  }

  /** Answers whether there was such a thing. */
  #remove(id: string): boolean {
    const content = this.posts.get(id) ?? this.comments.get(id) ?? this.collections.get(id);
    if (content) content.deleted = true;
    return content !== undefined || this.miniapps.delete(id) || this.offers.delete(id);
  }

  #nextId(): number {
    this.#lastId += 1;
    return this.#lastId;
  }
}
