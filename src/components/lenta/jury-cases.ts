/**
 * The jury's feed: what people have complained about, and a moderator's verdict on it. The chain takes one verdict for
 * each case, and it can't be changed.
 */
import { CodedError } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import type { ActionOutcome } from "../../payloads/acts";
import type { JuryItem } from "../../records/requests";
import { html, nothing, type Template } from "../../ui/html";
import type { LongList } from "../../ui/long-list";
import { notReached } from "../../ui/not-reached";
import { working } from "../../ui/working";
import type { FeedCards } from "./cards";
import type { FeedEntry, JuryEntry } from "./entries";
import "./jury-cases.css";

const QUESTIONS = {
  share: "juryCaptionPost",
  comment: "juryCaptionComment",
  channel: "juryCaptionUser",
  collection: "juryCaptionCollection",
} as const satisfies Readonly<Record<JuryItem["type"], LabelKey>>;

/** Makes the jury's cases, once for each feed. `changed` is called when a case has gone or come back. */
export async function openCases(
  cards: FeedCards,
  scope: Scope,
  list: LongList<FeedEntry>,
  changed: () => void,
): Promise<void> {
  const { localization, sdk } = cards.screen;
  await localization.more("interface");
  if (cards.cases) return;
  cards.cases = new JuryCases(cards.screen, scope, list, changed);
  void sdk.jury.updatejurycount().catch(() => {});
}

export class JuryCases {
  readonly #screen: Screen<"lenta">;
  readonly #list: LongList<FeedEntry>;
  readonly #changed: () => void;
  /** Whether what is judged could be shown. Until then the buttons are disabled: nobody judges what they can't read. */
  readonly #states = new Map<string, "shown" | "failed">();
  /** Cases whose verdict the moderator is asked to confirm, or whose verdict is being sent. */
  readonly #busy = new Set<string>();
  readonly #judged = new Map<string, JuryEntry>();

  constructor(screen: Screen<"lenta">, scope: Scope, list: LongList<FeedEntry>, changed: () => void) {
    this.#screen = screen;
    this.#list = list;
    this.#changed = changed;
    scope.hear(screen.platform.actionListeners, (outcome) => this.#follow(outcome));
    scope.hear(screen.errors.clbks, () => {
      if (screen.errors.connection()) return;
      for (const entry of list.entries)
        if (entry.kind === "jury" && this.#states.get(entry.id) === "failed") this.#again(entry);
    });
  }

  draw(entry: JuryEntry): Template {
    const { e } = this.#screen;
    const { id, item } = entry;
    const state = this.#states.get(id);
    const answer = (verdict: 0 | 1) => html`
      <button
        class="button"
        deliberate
        ?disabled=${state !== "shown"}
        @click=${({ currentTarget }: Event) => void this.#judge(entry, verdict, currentTarget as Element)}
      >
        ${e(verdict ? "juryYes" : "juryNo")}
      </button>
    `;
    return html`
      <article class="card jury-case" id="${id}" aria-labelledby="question-${id}" tabindex="-1">
        <div class="jury-matter" ?hidden=${state === "failed"}></div>
        ${state === "failed" ? notReached(e, () => this.#again(entry)) : nothing}
        <div class="jury-question">
          <h2 id="question-${id}">${e(QUESTIONS[item.type])}</h2>
          <div class="row">${answer(1)}${answer(0)}</div>
        </div>
      </article>
    `;
  }

  /** Puts what is judged into its card. */
  show(entry: JuryEntry, el: Element, life?: Scope): void {
    const { id, item } = entry;
    const place = el.querySelector<HTMLElement>(".jury-matter");
    if (!place) return;
    const settle = (state: "shown" | "failed") => {
      if (life?.closed || !place.isConnected) return;
      // After a reload the cases may come before the queue has said which verdicts are on their way
      if (this.#isPending(id) && !this.#busy.has(id)) return this.#take(id);
      this.#states.set(id, state);
      this.#list.redraw([id]);
    };
    this.#states.delete(id);
    this.#load(item)
      .then(() => this.#embed(item, place))
      .then(
        () => settle("shown"),
        () => settle("failed"),
      );
  }

  #again(entry: JuryEntry): void {
    const el = this.#list.elementOf(entry.id);
    if (el) this.show(entry, el);
  }

  /**
   * Loads what is judged, and fails if it is gone. The screen that shows it wouldn't fail: it only says that it has
   * found nothing.
   */
  async #load({ type, key }: JuryItem): Promise<void> {
    const { share, comment, collection, userInfo } = this.#screen.zsdk;
    const kinds = { share, comment, collection, channel: userInfo };
    await kinds[type].load(key);
    if (!kinds[type].get(key)) throw new CodedError("notfound");
  }

  #embed({ type, key, txid, commentPs }: JuryItem, place: HTMLElement): Promise<unknown> {
    const { papi } = this.#screen.platform;
    switch (type) {
      case "share":
        return papi.post(key, place, { eid: "lenta", comments: "no", jury: true });
      case "comment":
        return papi.comment(txid, place, { jury: true, ...(commentPs && { commentPs }) });
      case "channel":
        return papi.channel(key, place, { eid: "lenta", jury: true });
      case "collection":
        return papi.collection(key, place, { jury: true });
    }
  }

  async #judge(entry: JuryEntry, verdict: 0 | 1, button: Element): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const { id, item } = entry;
    if (this.#busy.has(id)) return;
    this.#busy.add(id);
    // The window repeats the verdict: its "Yes" alone could be taken for the answer to the jury's question in its
    // header
    const question = html`<strong>${e(verdict ? "juryYes" : "juryNo")}</strong><br />${e("juryconfirm")}`;
    const answers = { header: e(QUESTIONS[item.type]), btn1text: e("dyes"), btn2text: e("dno") };
    try {
      if (!(await widgets.ask(question, answers))) return;
      await working(button, sdk.jury.sendverdict(item, verdict));
      this.#take(id);
      void sdk.jury.updatejurycount().catch(() => {});
    } catch {
      // The service has said why; the case stays, unless others have judged it meanwhile
      if (await this.#isClosed(id)) {
        this.#take(id);
        // Nothing brings it back
        this.#judged.delete(id);
      }
    } finally {
      this.#busy.delete(id);
    }
  }

  /** Enough verdicts of other moderators close a case. */
  async #isClosed(id: string): Promise<boolean> {
    const { user, zsdk } = this.#screen;
    const open = await zsdk.jury.getjuryassigned(user.address.value).catch(() => undefined);
    return open?.every((item) => item.id !== id) ?? false;
  }

  /**
   * Takes away cases that were judged in another tab or at an earlier visit, and brings back those whose verdict the
   * chain refuses.
   */
  #follow({ type, alias }: ActionOutcome): void {
    if (type !== "modVote") return;
    const id = alias.s2.v;
    // `judge` waits for this verdict and deals with its case
    if (this.#busy.has(id)) return;
    if (this.#isPending(id)) return this.#take(id);
    const judged = this.#judged.get(id);
    if (!judged) return;
    this.#judged.delete(id);
    this.#list.insert(judged);
    this.#changed();
  }

  #isPending(id: string): boolean {
    return this.#screen.zsdk.jury.expected(({ s2 }) => s2.v === id).length > 0;
  }

  #take(id: string): void {
    const { entries } = this.#list;
    const index = entries.findIndex((entry) => entry.id === id);
    const entry = entries[index];
    if (entry?.kind !== "jury") return;
    this.#judged.set(id, entry);
    const next = entries[index + 1] ?? entries[index - 1];
    const isHere = this.#list.elementOf(id)?.contains(document.activeElement);
    this.#list.remove([id]);
    // Whoever judges with the keyboard goes on at the next case
    const following = isHere && next && this.#list.elementOf(next.id);
    if (following instanceof HTMLElement) following.focus({ preventScroll: true });
    this.#changed();
  }
}
