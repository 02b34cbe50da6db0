/**
 * Coins for one post. They come with a comment, go to the author as a plain payment, or lift the post up, where the
 * window says what that is likely to bring.
 */
import { coinsOf, unitsOf, type Units } from "../../base/amounts";
import { Scope } from "../../base/scope";
import { nModule, notShown } from "../../frame/module";
import type { LoadRecord } from "../../frame/load-record";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { Comment } from "../../payloads/comment";
import type { Payload } from "../../payloads/payload";
import { ContentBoost } from "../../payloads/scores";
import type { pShare } from "../../payloads/shown-post";
import { OnePayment } from "../../platform/money/one-payment";
import { Drafts } from "../../platform/posts/comment-drafts";
import { tellRefusal, Untold } from "../../platform/money/untold";
import { showAddress } from "../../platform/posts/donation-dialog";
import { Form } from "../../ui/forms/form";
import { amount, number } from "../../ui/forms/number-fields";
import { text } from "../../ui/forms/text-fields";
import type { WindowDescriptor } from "../../ui/widgets";
import { amountFor, chanceOf, readersOf, type Boosted } from "./chance";
import type { Way } from "./options";
import { index, type Data, type Prospect } from "./templates";
import "../../ui/kit/choices.css";
import "../../ui/kit/figures.css";
import "../../ui/kit/money.css";
import "../../ui/kit/tabs.css";
import "./index.css";

/** Coins. */
const LEAST = 2.5;
const LONGEST = 915;
/**
 * Milliseconds after the last letter until the fee is worked out, and until the window closes after what it has opened
 * or done.
 */
const PAUSE = 250;
const FAREWELL = 200;

interface Gift {
  readonly post: string;
  readonly way: Way;
  readonly amount: Units;
}

export default nModule("zelt", { create: (screen) => new CoinWindow(screen), index });

class CoinWindow {
  readonly #screen: Screen<"zelt">;
  readonly #untold: Untold<Gift>;
  #scope = new Scope();
  #id = "";
  #author = "";
  #way: Way = "zeltComment";
  /** The window was opened to lift the post up, so that way is always offered. */
  #lifts = false;
  #post: pShare | undefined;
  #isLoading = false;
  /** The posts that are boosted now; missing until a node has answered. */
  #boosts: readonly Boosted[] | "unknown" | undefined;
  #prospect: Prospect | undefined;
  #form = this.#makeForm();
  /** What the amount and the chance held last: the one that has changed decides about the other. */
  #written: { amount?: string | undefined; chance?: string | undefined } = {};
  #isAnswering = false;
  #payment: OnePayment | undefined;
  /** The gift that is shown, if it was on its way when the window was left. */
  #earlier: Gift | undefined;
  #planned = "";
  #forget = () => {};
  #draw = () => {};

  constructor(screen: Screen<"zelt">) {
    this.#screen = screen;
    this.#untold = new Untold("post", screen);
  }

  get wnd(): WindowDescriptor {
    const header = this.#screen.e(this.#isOwn ? "liftUpThePost" : "encourageAuthor");
    return { class: "normalizedmobile", type: "zelt", header, noButtons: true };
  }

  async getdata({ essenseData, scope }: OpeningOf<"zelt">): Promise<Data> {
    const { id = "", format = "zeltComment", userinfo } = essenseData;
    if (!id) throw notShown();
    this.#scope = scope;
    this.#id = id;
    this.#author = userinfo?.address ?? "";
    this.#way = format;
    this.#lifts = format === "liftUpThePost";
    this.#post = undefined;
    this.#boosts = undefined;
    this.#prospect = undefined;
    this.#written = {};
    this.#form = this.#makeForm();
    this.#begin();
    // Right after the start the queue doesn't know the account yet
    await Promise.allSettled([this.#load(), this.#screen.Actions.prepare()]);
    if (!this.#ways.includes(this.#way)) this.#way = this.#ways[0] ?? "liftUpThePost";
    await this.#resume();
    return this.#data;
  }

  async init({ draw, scope }: Started<"zelt", Data>): Promise<void> {
    const { Actions } = this.#screen;
    this.#draw = () => draw(this.#data);
    scope.own(Actions.on("change", () => this.#draw()));
    if (this.#way === "liftUpThePost") void this.#askForBoosts();
    await Actions.getCurrentAccount()
      ?.updateUnspents(60)
      .catch(() => {});
    this.#draw();
  }

  async #load(): Promise<void> {
    const { sdk } = this.#screen;
    this.#isLoading = true;
    this.#draw();
    const [post] = await sdk.node.shares.getbyid(this.#id).catch(() => []);
    this.#post = post;
    this.#author = post?.address ?? this.#author;
    if (post) await sdk.users.get([this.#author], true).catch(() => {});
    this.#isLoading = false;
    this.#draw();
  }

  // ---------- Which ways there are ----------

  get #isOwn(): boolean {
    return this.#screen.user.isItMe(this.#author);
  }

  get #ways(): readonly Way[] {
    const { app, sdk } = this.#screen;
    const gifts: readonly Way[] = this.#isOwn ? [] : ["zeltComment", "sendToAuthor"];
    const canLift = app.boost && !app.zeltdisable && !sdk.user.reputationBlocked(this.#author);
    return canLift && (this.#lifts || this.#isOwn) ? [...gifts, "liftUpThePost"] : gifts;
  }

  #choose(way: Way): void {
    this.#way = way;
    this.#typed();
    if (way === "liftUpThePost") void this.#askForBoosts();
  }

  // ---------- What a boost brings ----------

  async #askForBoosts(): Promise<void> {
    const language = this.#post?.language;
    if (!language) return;
    const { shares } = this.#screen.sdk.node;
    const isFirst = this.#boosts === undefined || this.#boosts === "unknown";
    const boosts = await shares.getboost({ lang: language }, !isFirst).catch(() => "unknown" as const);
    if (this.#scope.closed) return;
    this.#boosts = boosts;
    this.#reckon();
    this.#draw();
  }

  #reckon(): void {
    const { language = "" } = this.#post ?? {};
    if (this.#boosts === undefined) this.#prospect = undefined;
    else if (this.#boosts === "unknown") this.#prospect = { language };
    else {
      const chance = chanceOf(this.#form.values.amount, this.#id, this.#boosts);
      this.#prospect = { language, chance, readers: readersOf(chance, language) };
    }
  }

  // ---------- Fields ----------

  #makeForm() {
    return new Form(
      ((...words: Parameters<Screen["e"]>) => this.#screen.e(...words)) as Screen["e"],
      () => {
        const { e, platform } = this.#screen;
        const { actual, free } = this.#balance;
        const isKnown = this.#screen.Actions.getCurrentAccount()?.unspents.updated;
        const chance = this.#prospect?.chance;
        const isFixed = this.#payment?.isPaying === true;
        return {
          amount: amount({
            label: e("wsamount"),
            placeholder: "0",
            required: true,
            isFixed,
            hint: e("minZelt", LEAST) + (isKnown ? ` · ${e("walletAvailable", platform.mp.coin(coinsOf(free)))}` : ""),
            // Something has to be left for the fee
            check: (sum) =>
              isKnown && (actual <= 0 || sum >= free)
                ? e("incoins")
                : sum < unitsOf(LEAST)
                  ? e("minZelt", LEAST)
                  : undefined,
          }),
          chance: number({
            label: e("probability"),
            placeholder: "0",
            decimals: 2,
            most: 100,
            unit: "%",
            value: Math.floor((chance ?? 0) * 10_000) / 100,
            disabled: chance === undefined,
            isFixed,
          }),
          comment: text({ label: e("commentYours"), most: LONGEST, required: true, isFixed }),
        };
      },
      { draw: () => this.#typed() },
    );
  }

  get #balance(): { readonly actual: Units; readonly free: Units } {
    const { Actions, user } = this.#screen;
    const { actual = 0, tempbalance = 0 } = Actions.getCurrentAccount()?.actualBalance([user.address.value]) ?? {};
    return { actual: unitsOf(actual), free: unitsOf(Math.max(0, actual - tempbalance)) };
  }

  /** Works out the fee for what is written, and the other one of the two fields that depend on each other. */
  #typed(): void {
    if (this.#isAnswering) return;
    this.#answer();
    this.#draw();
    this.#forget();
    this.#forget = this.#scope.timeout(() => void this.#plan(), PAUSE);
  }

  #answer(): void {
    const { amount: sum, chance } = this.#form.entries;
    this.#isAnswering = true;
    if (chance && chance.words !== this.#written.chance && Array.isArray(this.#boosts)) {
      const wished = this.#form.values.chance / 100;
      this.#form.set({ amount: amountFor(wished, this.#id, this.#boosts as readonly Boosted[]) });
    } else if (sum?.words !== this.#written.amount) this.#form.clear("chance");
    this.#isAnswering = false;
    this.#reckon();
    const { entries } = this.#form;
    this.#written = { amount: entries["amount"]?.words, chance: entries["chance"]?.words };
  }

  // ---------- Paying ----------

  #begin(): void {
    if (this.#payment) this.#untold.remove(this.#payment.order);
    this.#earlier = undefined;
    this.#planned = "";
    this.#payment = new OnePayment(this.#screen, {
      scope: this.#scope,
      changed: () => this.#draw(),
      untold: {
        add: (order) => this.#untold.add(order, { post: this.#id, way: this.#way, amount: this.#form.values.amount }),
        remove: (order) => this.#untold.remove(order),
      },
      settled: (txid) => this.#settled(txid),
    });
  }

  async #resume(): Promise<void> {
    const orders = [...this.#untold.orders].filter(([, { post }]) => post === this.#id);
    for (const [order, gift] of orders.toReversed()) {
      this.#earlier = gift;
      if (await this.#payment?.resume(order).catch(() => false)) return;
      await tellRefusal(this.#untold, order, this.#screen);
    }
    this.#earlier = undefined;
  }

  /** The payment for what stands in the fields; nothing if that can't be paid. */
  get #payload(): Payload | undefined {
    const { amount: sum, comment } = this.#form.values;
    if (sum < unitsOf(LEAST) || this.#way === "sendToAuthor") return undefined;
    if (this.#way === "liftUpThePost") {
      const boost = new ContentBoost(this.#id);
      boost.amount.set(coinsOf(sum));
      return boost;
    }
    if (!comment.trim() || !this.#author) return undefined;
    const words = new Comment(this.#id);
    words.message.set(comment);
    words.donate.set([{ address: this.#author, amount: coinsOf(sum) }]);
    return words;
  }

  get #isReady(): boolean {
    const payload = this.#payload;
    return payload !== undefined && this.#planned === contentOf(payload) && this.#payment?.fee !== undefined;
  }

  async #plan(): Promise<void> {
    const payload = this.#payload;
    if (!payload || this.#isReady) return;
    this.#planned = contentOf(payload);
    await this.#payment?.plan(payload);
  }

  #send(): void {
    const { sdk, widgets, e, Actions } = this.#screen;
    if (!Actions.getCurrentAccount() || this.#payment?.isPaying) return;
    const checked = this.#way === "zeltComment" ? this.#form.check("amount", "comment") : this.#form.check("amount");
    if (!checked) return;
    if (this.#way === "sendToAuthor") {
      const essenseData = {
        simple: true,
        action: "send",
        address: this.#author,
        amount: coinsOf(checked.amount),
      } as const;
      return this.#leaveFor({ id: "wallet", inWnd: true, history: true, essenseData });
    }
    if (sdk.user.reputationBlockedMe()) return void widgets.sitemessage(e("lockedaccount"));
    // The button works out the fee first: only what has been seen with its fee is sent
    if (this.#isReady) void this.#payment?.pay("refuse");
    else void this.#plan();
  }

  #settled(txid: string | undefined): void {
    const { platform, widgets } = this.#screen;
    if (!txid) {
      // For a refused payment of an earlier visit there is no form that could say why
      if (!this.#earlier) return;
      widgets.sitemessage(this.#payment?.problem ?? "");
      return this.#begin();
    }
    if (this.#way === "zeltComment") this.#forgetWords();
    if (this.#scope.closed || this.#earlier) return;
    platform.sounds?.play("donate");
    widgets.successCheck();
    this.#scope.timeout(() => this.#screen.close(), FAREWELL);
  }

  /**
   * The comment is out. After an earlier refusal its words were also put into the field under the post: they go from
   * there.
   */
  #forgetWords(): void {
    const drafts = new Drafts(this.#screen.settings, this.#screen.user.address.value, this.#id);
    if (drafts.get("new")?.words === this.#form.values.comment) drafts.drop("new");
  }

  #leaveFor(record: LoadRecord): void {
    void this.#screen.nav.api.load(record).catch(() => {});
    this.#scope.timeout(() => this.#screen.close(), FAREWELL);
  }

  readonly #on: Data["on"] = {
    choose: (way) => this.#choose(way),
    send: (event) => {
      event.preventDefault();
      this.#send();
    },
    again: () => {
      this.#begin();
      this.#draw();
    },
    load: () =>
      void this.#load().then(() => {
        if (this.#way === "liftUpThePost") void this.#askForBoosts();
      }),
    askForBoosts: () => void this.#askForBoosts(),
    buy: () =>
      this.#leaveFor({ id: "wallet", inWnd: true, history: true, essenseData: { simple: true, action: "buy" } }),
    explain: () =>
      void this.#screen.nav.api
        .load({ id: "boost", inWnd: true, history: true, essenseData: { autoplay: true, minimal: true } })
        .catch(() => {}),
    showAddress: () => showAddress(this.#screen.app, this.#author),
  };

  get #data(): Data {
    const way = this.#way;
    return {
      post: this.#post,
      isLoading: this.#isLoading,
      isOwn: this.#isOwn,
      isVisitor: !this.#screen.Actions.getCurrentAccount(),
      ways: this.#ways,
      way,
      fields: way === "liftUpThePost" ? this.#form.draw("amount", "chance") : this.#form.draw("amount"),
      comment: this.#form.draw("comment"),
      amount: this.#form.values.amount,
      prospect: this.#prospect,
      payment: this.#payment,
      isReady: this.#isReady,
      isPlanning: this.#payload !== undefined && !this.#isReady && !this.#payment?.problem,
      earlier: this.#earlier?.amount,
      on: this.#on,
    };
  }
}

function contentOf(payload: Payload): string {
  return JSON.stringify(payload.export(true));
}
