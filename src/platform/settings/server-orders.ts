/**
 * How people give commands to a server: the console of proxies, the node's screen and Tor's settings ask and tell in the same way. Each
 * question and form names the server that it concerns and stays with it, whatever is watched or used meanwhile. A lost answer is neither a yes
 * nor a no: the person hears that, and the server's state is read again.
 *
 *     if (!(await orders.ask("Do you really want to clear cache?"))) return;
 *     await orders.run(() => orders.server.order("clearcache", { data: {} }));
 */
import type { Translate } from "../../localization/texts";
import { CANCELLED, Refused, type Administration } from "../../net/administration";
import type { ButtonKind } from "../../ui/button";
import type { Fields, ValuesOf } from "../../ui/forms/form";
import { askForm, type FormQuestion } from "../../ui/forms/form-dialog";
import { html, type Content, type Template } from "../../ui/html";
import type { Widgets } from "../../ui/widgets";

export interface OrderHost {
  readonly e: Translate;
  readonly widgets: Widgets;
  /** Reads the server's state again and shows it. Called after each command, whatever came of it. */
  refresh(): Promise<unknown>;
}

interface Telling {
  /** The spinner over the page, for what takes a moment. */
  readonly isLong?: boolean;
  /** A refusal shows the server's own words, if it has any. */
  readonly inItsWords?: boolean;
}

export class ServerOrders {
  readonly server: Administration;
  readonly #host: OrderHost;
  #isAsking = false;
  /** True from the press on. The spinner itself comes with the next frame, and a double press is faster. */
  #isCovered = false;

  constructor(server: Administration, host: OrderHost) {
    this.server = server;
    this.#host = host;
  }

  /** The server's name, written in its own direction. */
  get title(): Template {
    return html`<bdi>${this.server.name}</bdi>`;
  }

  async ask(question: Content, kind: ButtonKind = "strong"): Promise<boolean> {
    const { e, widgets } = this.#host;
    const answers = { header: this.title, btn1text: e("dyes"), btn2text: e("dno"), btn1kind: kind };
    return (await this.#once(() => widgets.ask(question, answers))) ?? false;
  }

  fill<Of extends Fields>(question: Omit<FormQuestion<Of>, "note">): Promise<ValuesOf<Of> | undefined> {
    const note = html`<p class="note">${this.title}</p>`;
    return this.#once(() => askForm(this.#host, { ...question, note }));
  }

  /** Asks one question at a time: the code of the first has to load, and people may press again meanwhile. */
  async #once<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
    if (this.#isAsking) return undefined;
    this.#isAsking = true;
    try {
      return await ask();
    } finally {
      this.#isAsking = false;
    }
  }

  /** Reads the server's state again and shows it. Never fails. */
  async refresh(): Promise<void> {
    await this.#host.refresh().catch(() => {});
  }

  /** Answers nothing when it wasn't done, or nobody knows whether it was; the person has been told then. */
  async run<Answer>(
    command: () => Promise<Answer>,
    { isLong = false, inItsWords = false }: Telling = {},
  ): Promise<{ readonly answer: Answer } | undefined> {
    const { e, widgets } = this.#host;
    if (isLong) {
      if (this.#isCovered) return undefined;
      this.#isCovered = true;
      widgets.globalpreloader(true, false, true);
    }
    try {
      return { answer: await command() };
    } catch (error) {
      if (!(error instanceof Refused)) widgets.sitemessage(e("serverNoAnswer", this.server.name));
      // People who have cancelled it themselves know that
      else if (error.code !== CANCELLED) widgets.sitemessage((inItsWords && error.words) || e("e13293"));
      return undefined;
    } finally {
      if (isLong) {
        this.#isCovered = false;
        widgets.globalpreloader(false);
      }
      // What the server shows now counts, not what was hoped for
      await this.refresh();
    }
  }
}
