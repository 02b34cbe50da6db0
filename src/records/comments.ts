/** Comments, with what their author or the reader is changing right now. */
import type { RecordOf } from "../payloads/payload";
import { listOf, text } from "../payloads/reading";
import { pComment } from "../payloads/shown-comment";
import type { ShownAct } from "../queue/action";
import { Answers, type AskOptions, type Key } from "./answers";
import { cleanComment } from "./cleaning";
import type { RecordStoreHost } from "./host";
import { PendingActs, pick, RecordsOf, withChanges } from "./records-of";

const CONTENT = ["message", "url", "images", "info"] as const;
const MARKS = ["temp", "relay", "actionId", "actor", "optype", "rejected"] as const;
const MINUTE = 60;
/** Feeds bring the last one of each post. */
const AT_HAND = 100;

export class Comments extends RecordsOf<"comment", pComment> {
  readonly #answers: Answers;
  readonly #scores: PendingActs<"cScore">;

  constructor(host: RecordStoreHost) {
    super(host, "comment", {
      kind: "comment",
      fresh: 10 * MINUTE,
      most: AT_HAND,
      fetch: async (ids) => {
        const records = await host.api.rpc("getcomments", ["", "", host.address(), ids]);
        return new Map(this.cleanData(listOf(records)).map((one) => [this.idOf(one), one]));
      },
      read: (record, known) => {
        const comment = pComment.from(record);
        comment.myScore ||= known?.myScore ?? 0;
        return comment;
      },
    });
    this.#answers = new Answers(host.cache, "commentRequest", MINUTE);
    this.#scores = new PendingActs(host, "cScore");
  }

  /** Runs the request for a list unless it was answered a moment ago. Its comments are here when it settles. */
  async request<Answer extends readonly unknown[]>(
    fetch: () => Promise<Answer>,
    key: Key,
    options?: AskOptions,
  ): Promise<Answer> {
    return this.#take(await this.#answers.request(fetch, key, options));
  }

  /** What an earlier visit got for the same request. */
  async last<Answer extends readonly unknown[]>(key: Key): Promise<Answer | undefined> {
    const list = await this.#answers.last<Answer>(key);
    return list && this.#take(list);
  }

  setMyScore(id: string, value: number): void {
    this.shelf.change(id, (comment) => (comment.myScore = value));
  }

  /** The chain has the act now, so the record changes for good. */
  settle(act: ShownAct): void {
    if (act.type === "comment") {
      if (act.optype === "comment") this.shelf.putNew(act.txid, { ...act.export(), id: act.txid });
      else {
        this.shelf.change(act.id, (known) => Object.assign(known, changesOf(act)));
        this.shelf.outdate(act.id);
      }
      this.#answers.outdate();
    }
    if (act.type === "cScore") {
      this.shelf.change(act.comment.v, (known) => Object.assign(known, scored(known, act.value.v)));
      this.shelf.outdate(act.comment.v);
    }
  }

  outdateAnswers(): void {
    this.#answers.outdate();
  }

  protected clean(record: unknown): RecordOf | undefined {
    return cleanComment(record);
  }

  protected idOf({ id }: RecordOf): string {
    return text(id);
  }

  protected overlaid(id: string, known: pComment | undefined): pComment | undefined {
    const acts = this.tempGet((act) => act.id === id || act.actionId === id);
    if (!known) return acts.find(({ optype }) => optype === "comment");
    const change = acts.findLast(({ rejected }) => !rejected);
    const [score] = this.#scores.expected(({ comment }) => comment.v === id);
    if (!change && !score) return known;
    return withChanges(known, {
      ...(change && { ...(change.optype !== "comment" && changesOf(change)), ...pick(change, MARKS) }),
      ...(score && scored(known, score.value.v)),
    });
  }

  #take<Answer extends readonly unknown[]>(list: Answer): Answer {
    this.insertFromResponseSmall(Array.isArray(list) ? list : []);
    return list;
  }
}

function changesOf(change: pComment): Partial<pComment> {
  if (change.deleted) return { deleted: true };
  return { ...pick(change, CONTENT), timeUpd: change.timeUpd };
}

function scored({ myScore, scoreUp, scoreDown }: pComment, value: number): Partial<pComment> {
  if (myScore) return {};
  return value > 0 ? { myScore: value, scoreUp: scoreUp + 1 } : { myScore: value, scoreDown: scoreDown + 1 };
}
