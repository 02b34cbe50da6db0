/** Collections of posts, with what their author is changing right now. */
import type { RecordOf } from "../payloads/payload";
import { text } from "../payloads/reading";
import { pCollection } from "../payloads/shown-collection";
import type { ShownAct } from "../queue/action";
import { Answers, type AskOptions, type Key } from "./answers";
import { cleanCollection } from "./cleaning";
import type { RecordStoreHost } from "./host";
import { authorsChanges, PendingActs, pick, RecordsOf, withChanges } from "./records-of";

const CONTENT = ["caption", "settings", "contentIds", "language", "image"] as const;
const MINUTE = 60;

export class Collections extends RecordsOf<"collection", pCollection> {
  readonly #answers: Answers;
  readonly #removals: PendingActs<"contentDelete">;

  constructor(host: RecordStoreHost) {
    super(host, "collection", {
      kind: "collection",
      fresh: 10 * MINUTE,
      fetch: async (ids) => {
        const records = await host.api.rpc("getrawtransactionwithmessagebyid", [ids, host.address()]);
        return new Map(this.cleanData(Array.isArray(records) ? records : []).map((one) => [this.idOf(one), one]));
      },
      read: (record) => pCollection.from(record),
    });
    this.#answers = new Answers(host.cache, "collectionRequest", 5 * MINUTE);
    this.#removals = new PendingActs(host, "contentDelete");
  }

  async request<Answer extends { readonly contents?: readonly unknown[] }>(
    fetch: () => Promise<Answer>,
    key: Key,
    options?: AskOptions,
  ): Promise<Answer> {
    const answer = await this.#answers.request(fetch, key, options);
    this.insertFromResponseSmall(answer.contents ?? []);
    return answer;
  }

  /** The chain has the act now, so the record changes for good. */
  settle(act: ShownAct): void {
    if (act.type === "collection") {
      if (act.editing) this.shelf.change(act.txid, (known) => Object.assign(known, pick(act, CONTENT)));
      else this.shelf.putNew(act.txid, { ...act.export(), txid: act.txid });
    }
    if (act.type === "contentDelete")
      this.shelf.change(act.txid, (collection) => {
        collection.deleted = true;
      });
    if (act.type === "collection" || act.type === "contentDelete") {
      this.shelf.outdate(act.txid);
      this.#answers.outdate();
    }
  }

  outdateAnswers(): void {
    this.#answers.outdate();
  }

  protected clean(record: unknown): RecordOf | undefined {
    return cleanCollection(record);
  }

  protected idOf({ txid }: RecordOf): string {
    return text(txid);
  }

  protected overlaid(txid: string, known: pCollection | undefined): pCollection | undefined {
    const acts = this.tempGet((act) => act.txid === txid || act.actionId === txid);
    if (!known) return acts.find(({ editing }) => !editing);
    const changes = authorsChanges(txid, CONTENT, acts, this.#removals);
    return changes ? withChanges(known, changes) : known;
  }
}
