/** Asks people to support the makers: why, who has done so, and the ways to give something. */
import { codeOf } from "../../base/coded-error";
import { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { copycleartext } from "../../page/clipboard";
import { record, text as textOf } from "../../payloads/reading";
import { isDepositAddress } from "../../platform/money/deposit-addresses";
import type { DepositStatus } from "../../platform/money/exchanges.service";
import { LETTERS } from "../../platform/posts/letter-drafts";
import { Manuscript } from "../../platform/posts/manuscript";
import { Form } from "../../ui/forms/form";
import { number } from "../../ui/forms/number-fields";
import { line, text } from "../../ui/forms/text-fields";
import { index, type Data, type Step } from "./templates";
import { waysOf, type Way } from "./ways";
import "../../ui/kit/money.css";
import "./index.css";

const LOOK = 60_000;
const WAITING = ["AWAITINGFUNDS", "AWAITINGDONATION"];
const OVER = "EXPIREDAWAITINGFUNDS";

export default nModule("donations", { create: (screen) => new Donations(screen), index });

class Donations {
  readonly #screen: Screen<"donations">;
  #scope = new Scope();
  /** Lasts as long as the screen looks whether a deposit has come. */
  #watch = new Scope();
  #step: Step = { name: "start" };
  #isBusy = false;
  #hasLetter = false;
  #started: Started<"donations", Data> | undefined;
  #forms = this.#makeForms();
  #manuscript: Manuscript | undefined;

  constructor(screen: Screen<"donations">) {
    this.#screen = screen;
  }

  getdata({ scope }: OpeningOf<"donations">): Data {
    this.#scope = scope;
    this.#watch = scope.child();
    this.#step = { name: "start" };
    this.#isBusy = this.#hasLetter = false;
    this.#manuscript = undefined;
    const forms = (this.#forms = this.#makeForms());
    this.#manuscript = new Manuscript(
      this.#screen,
      { kind: LETTERS, name: "donations" },
      {
        read: () => {
          const { text: message, ...more } = forms.letter.values;
          return { message, more };
        },
        show: (draft) => {
          if (!draft) return forms.letter.clear();
          const { email, subject } = record(draft["more"]);
          forms.letter.set({ subject: textOf(subject), email: textOf(email), text: textOf(draft["message"]) });
        },
        draw: () => this.#draw(),
      },
      scope,
    );
    return this.#data;
  }

  async init(started: Started<"donations", Data>): Promise<void> {
    this.#started = started;
    void this.#manuscript?.open();
    await this.#screen.sdk.users.get(this.#supporters, true).catch(() => {});
    this.#draw();
  }

  get #supporters(): readonly string[] {
    return this.#screen.app.meta.makers?.supporters ?? [];
  }

  #makeForms() {
    const e = ((...words: Parameters<Screen["e"]>) => this.#screen.e(...words)) as Screen["e"];
    const host = { draw: () => this.#draw() };
    return {
      thanks: new Form(
        e,
        () => ({ amount: number({ label: e("wsamount"), placeholder: e("wsamountof"), decimals: 6 }) }),
        host,
      ),
      letter: new Form(
        e,
        () => ({
          subject: line({ label: e("subject"), placeholder: e("subject") }, { without: /(?!)/u }),
          email: line({ label: e("shareviagroupemail"), autocomplete: "email" }, { type: "email" }),
          text: text({ label: e("message"), placeholder: e("message") }),
        }),
        {
          draw: () => {
            this.#manuscript?.changed();
            this.#draw();
          },
        },
      ),
    };
  }

  #go(step: Step): void {
    this.#watch.close();
    this.#watch = this.#scope.child();
    this.#step = step;
    this.#draw();
    if (step.name === "ways" || step.name === "thanks") this.#started?.el.scrollIntoView({ block: "start" });
  }

  #draw(): void {
    this.#started?.draw(this.#data);
  }

  async #choose(way: Way): Promise<void> {
    if (this.#isBusy) return;
    const { app, nav, sdk } = this.#screen;
    if (way.leads === "letter") {
      this.#hasLetter = !this.#hasLetter;
      return this.#draw();
    }
    if (way.leads === "fixed") return this.#go({ name: "fixed", way, address: app.meta.makers?.monero ?? "" });
    if (way.leads === "wallet") {
      const essenseData = { simple: true, action: "send", address: app.meta.makers?.zelt ?? "" } as const;
      const open = () => void nav.api.load({ id: "wallet", inWnd: true, history: true, essenseData }).catch(() => {});
      return void sdk.user.stateAction(open).catch(() => {});
    }
    this.#isBusy = true;
    this.#draw();
    await this.#deposit(way).catch(reportError);
    this.#isBusy = false;
    this.#draw();
  }

  /** Shows an address for a deposit. If an earlier one still waits for coins, that is shown again. */
  async #deposit(way: Way): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const scope = this.#scope;
    const known = this.#stored[way.id];
    if (known && isDepositAddress(way.id, known)) {
      const status = await sdk.exchanges.status(way.id, known).catch(() => undefined);
      if (scope.closed) return;
      if (status && WAITING.includes(status.status)) return this.#wait(way, known, status);
      if (status && status.status !== OVER) {
        this.#store(way, undefined);
        return this.#thank(way, true, status);
      }
    }
    try {
      const address = await sdk.exchanges.address(way.id);
      const status = await sdk.exchanges.status(way.id, address).catch(() => undefined);
      if (!scope.closed) this.#wait(way, address, status);
    } catch (error) {
      if (!scope.closed)
        widgets.sitemessage(codeOf(error) === "notavailable" ? e("addrNotAvailable", way.id) : e("e13094"));
    }
  }

  #wait(way: Way, address: string, status: DepositStatus | undefined): void {
    this.#store(way, address);
    this.#go({ name: "deposit", way, address, isOver: status?.status === OVER });
    const watch = this.#watch;
    watch.interval(() => {
      void this.#screen.sdk.exchanges.status(way.id, address).then(
        (news) => {
          if (watch.closed || WAITING.includes(news.status)) return;
          if (news.status === OVER) return this.#go({ name: "deposit", way, address, isOver: true });
          this.#store(way, undefined);
          this.#thank(way, false, news);
        },
        // If this look fails, the next one may tell
        () => {},
      );
    }, LOOK);
  }

  async #reactivate({ way, address }: Extract<Step, { name: "deposit" }>): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const watch = this.#watch;
    try {
      const status = await sdk.exchanges.reactivate({ currency: way.id, address });
      if (!watch.closed) this.#wait(way, address, status);
    } catch {
      if (!watch.closed) widgets.sitemessage(e("e13097"));
    }
  }

  #thank(way: Way, returns: boolean, status?: DepositStatus): void {
    this.#forms.thanks.clear();
    this.#forms.thanks.set({ amount: Number(status?.Amount) || 0 });
    this.#go({ name: "thanks", way, returns });
  }

  /** Puts the donation on the makers' list. */
  async #tell({ way }: Extract<Step, { name: "thanks" }>): Promise<void> {
    const values = this.#forms.thanks.check();
    if (!values || this.#isBusy) return;
    const { e, sdk, user, widgets } = this.#screen;
    if (values.amount <= 0) return void widgets.sitemessage(e("e13096"));
    this.#isBusy = true;
    this.#draw();
    const scope = this.#scope;
    const letter = { address: user.address.value, name: `${way.name}, ${values.amount}` };
    const failure = await sdk.letters.send("donation", letter).then(() => undefined, codeOf);
    if (failure !== undefined) widgets.sitemessage(e(failure === "unclear" ? "letterUnclear" : "letterRefused"));
    if (scope.closed) return;
    this.#isBusy = false;
    if (failure !== undefined) return this.#draw();
    this.#go({ name: "start" });
    widgets.dialog({ html: e("e13095"), btn1text: e("close"), class: "one" });
  }

  async #write(): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const manuscript = this.#manuscript;
    const values = this.#forms.letter.check();
    if (!values || !manuscript || manuscript.isBusy) return;
    if (!values.subject || !values.email || !values.text.trim()) return void widgets.sitemessage(e("e13057"));
    try {
      // Another account may have signed in since
      await manuscript.sendAlone(() => sdk.exchanges.support({ paddress: manuscript.author, ...values }));
      void manuscript.open();
      widgets.sitemessage(e("supportTicketSuccess"));
      widgets.successCheck();
    } catch {
      widgets.sitemessage(e("e13230"));
    }
  }

  #copy(address: string): void {
    const { e, widgets } = this.#screen;
    void copycleartext(address).then((isCopied) => isCopied && widgets.sitemessage(e("waddresswascop")));
  }

  // ---------- Deposit addresses outlast the visit ----------

  get #stored(): Readonly<Record<string, string>> {
    try {
      const kept = this.#screen.settings.get("donations", "storage");
      const stored: unknown = typeof kept === "string" ? JSON.parse(kept) : {};
      return (stored ?? {}) as Record<string, string>;
    } catch {
      return {};
    }
  }

  #store({ id }: Way, address: string | undefined): void {
    const { [id]: _, ...others } = this.#stored;
    const stored = address === undefined ? others : { ...others, [id]: address };
    this.#screen.settings.set("donations", "storage", JSON.stringify(stored));
  }

  get #data(): Data {
    const { app, e, zsdk } = this.#screen;
    const step = this.#step;
    const back = () => {
      if (step.name === "thanks" && step.returns) return void this.#choose(step.way);
      this.#go({ name: step.name === "ways" || step.name === "thanks" ? "start" : "ways" });
    };
    return {
      step,
      ways: waysOf(app.meta, e("anotherSupport")),
      supporters: this.#supporters.map((address) => zsdk.userInfo.getShortForm(address)),
      isBusy: this.#isBusy || (this.#manuscript?.isBusy ?? false),
      letter: this.#hasLetter ? this.#forms.letter.draw() : undefined,
      amount: app.meta.letters ? this.#forms.thanks.draw() : undefined,
      on: {
        start: () => this.#go({ name: "ways" }),
        back,
        choose: (way) => void this.#choose(way),
        copy: (address) => this.#copy(address),
        reactivate: () => step.name === "deposit" && void this.#reactivate(step),
        next: () => step.name === "deposit" && this.#thank(step.way, true),
        tell: this.#forms.thanks.submit(() => step.name === "thanks" && void this.#tell(step)),
        write: this.#forms.letter.submit(() => void this.#write()),
      },
    };
  }
}
