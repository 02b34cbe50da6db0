/**
 * Reports something to those who look after the rules: moderators put it before the jury, everybody else tells the
 * makers.
 */
import { CodedError } from "../../base/coded-error";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { notShown } from "../../frame/module";
import type { ActionId } from "../../page/logger";
import type { ModFlag } from "../../payloads/scores";
import { html, type Template } from "../../ui/html";
import type { WindowDescriptor } from "../../ui/widgets";
import { working } from "../../ui/working";
import type { Complaint } from "./options";
import "./index.css";
import "../../ui/kit/choices.css";

interface Data {
  readonly reasons: readonly Reason[];
  readonly chosen: Reason | undefined;
  readonly on: {
    choose(reason: Reason): void;
    send(event: Event): void;
    cancel(): void;
  };
}

/**
 * Reasons by their numbers, which go to the chain. These words go into reports; people read the texts of the catalogue.
 */
const REASONS = {
  1: "Erotic/Porn",
  2: "Child exploitation",
  3: "Direct threat of violence",
  4: "Illegal narcotics",
  5: "Copyrighted content",
  6: "Spam",
} as const;
type Reason = keyof typeof REASONS;

const ALL = [1, 2, 3, 4, 5, 6] as const;
/** A violation of copyright can be reported only of accounts and of what mini-apps show. */
const OFFERED = {
  post: [1, 2, 3, 4, 6],
  collection: [1, 2, 3, 4, 6],
  miniapp: [1, 2, 3, 4, 6],
  user: ALL,
  miniapp_entity: ALL,
} as const satisfies Readonly<Record<Complaint["item"], readonly Reason[]>>;

export default nModule("complain", { create: (screen) => new ComplaintWindow(screen), index });

class ComplaintWindow {
  readonly #screen: Screen<"complain">;
  #complaint: Complaint | undefined;
  #chosen: Reason | undefined;
  #show = () => {};

  constructor(screen: Screen<"complain">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", header: this.#screen.e("complain"), noButtons: true };
  }

  getdata({ essenseData }: OpeningOf<"complain">): Data {
    if (!essenseData.obj) throw notShown();
    // The opener may leave out that it is about a post
    this.#complaint = { item: "post", ...essenseData } as Complaint;
    this.#chosen = undefined;
    return this.#data;
  }

  init({ draw }: Started<"complain", Data>): void {
    this.#show = () => draw(this.#data);
  }

  get #data(): Data {
    return { reasons: OFFERED[this.#complaint?.item ?? "post"], chosen: this.#chosen, on: this.#on };
  }

  readonly #on: Data["on"] = {
    choose: (reason) => {
      this.#chosen = reason;
      this.#show();
    },
    send: ({ currentTarget }) => void working(currentTarget as Element, this.#send()),
    cancel: () => this.#screen.close(),
  };

  async #send(): Promise<void> {
    const { Actions } = this.#screen.app;
    const { platform, widgets, e, sdk, user } = this.#screen;
    // Another account may sign in before all is known
    const me = user.address.value;
    const complaint = this.#complaint;
    const reason = this.#chosen;
    if (!complaint || !reason) return;
    const state = await sdk.ustate.me().catch(() => undefined);
    const isFlag = state?.badges?.includes("shark") && complaint.item !== "miniapp_entity";
    try {
      if (isFlag) {
        await Actions.addActionAndSendIfCan(await flagOf(complaint, reason), undefined, me);
        widgets.successCheck();
      } else this.#report(complaint, reason);
      widgets.sitemessage(e("complain_success"));
    } catch (error) {
      platform.errorHandler(error);
      // A report can be tried again; of a flag the chain has the last word
      if (!isFlag) return;
    }
    this.#screen.close();
  }

  #report(complaint: Complaint, reason: Reason): void {
    const { Logger, app, e } = this.#screen;
    // Without a server for reports nobody would ever read it
    if (!app.meta.metrics) throw new CodedError("node");
    const [actionId, actionSubType] = subjectOf(complaint);
    const words = complaint.item === "miniapp" ? e(`lowstar_reason_${reason}`) : REASONS[reason];
    Logger.info({ actionId, actionSubType, actionValue: words, active: true });
  }
}

function flagOf({ obj }: Exclude<Complaint, { item: "miniapp_entity" }>, reason: Reason): Promise<ModFlag> {
  return obj.modFlag(reason);
}

function subjectOf({ item, obj }: Complaint): readonly [ActionId, string] {
  switch (item) {
    case "post":
      return ["POST_COMPLAIN", obj.type === "comment" ? obj.id : obj.txid];
    case "collection":
      return ["COLLECTION_COMPLAIN", obj.txid];
    case "user":
      return ["USER_COMPLAIN", obj.address];
    case "miniapp":
      return ["MINIAPP_COMPLAIN", obj.hash];
    case "miniapp_entity": {
      const { entityLink: link, entityTxid: txid, entityType: type } = obj;
      return ["MINIAPP_COMPLAIN", JSON.stringify({ link, txid, type })];
    }
  }
}

function index({ reasons, chosen, on, e }: TemplateData<Data, "complain">): Template {
  return html`
    <form class="stack" method="dialog">
      <div role="radiogroup" aria-label="${e("complain")}">
        ${reasons.map(
          (reason) => html`
            <label class="choice">
              <input
                class="radio"
                type="radio"
                name="reason"
                .checked=${reason === chosen}
                @change=${() => on.choose(reason)}
              />
              <span>${e(`lowstar_reason_${reason}`)}</span>
            </label>
          `,
        )}
      </div>
      <div class="complaint-buttons">
        <button class="button" type="button" @click=${on.cancel}>${e("ucancel")}</button>
        <button class="button button-strong" type="button" ?disabled=${!chosen} @click=${on.send}>${e("next")}</button>
      </div>
    </form>
  `;
}
