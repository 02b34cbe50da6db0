/** An act that the chain doesn't have for good yet: what it is, since when, why it waits, and the way to take it back. */
import type { ErrorCode } from "../base/coded-error";
import type { Application } from "../frame/application";
import type { Translate } from "../localization/texts";
import type { ActKind } from "../payloads/acts";
import type { Action } from "../queue/action";
import { isPassing } from "../queue/refusals";
import type { ShownAct } from "../queue/shown-act";
import { html, icon, nothing, type Template } from "../ui/html";
import type { IconName } from "../ui/icon-names";
import { nameOf } from "./person";

export interface PendingActHost {
  readonly e: Translate;
  readonly app: Pick<Application, "reltime" | "zsdk"> & {
    readonly platform: { errorHandlerSimple(error: ErrorCode): string };
  };
  /** Absent where acts are only looked at. What may be out already can't be taken back. */
  readonly cancel?: (act: Action) => void;
  /** Shows the transaction's id as well, to be copied. */
  readonly copy?: (txid: string) => void;
}

const SIGNS = {
  relay: "hourglass-medium",
  sent: "paper-plane-tilt",
  completed: "check-circle",
  rejected: "warning-circle",
} as const satisfies Readonly<Record<Action["status"], IconName>>;

/**
 * With these reasons the act of a registered account only waits for its coins. One of them dates from before the
 * registration and stays until the act's next attempt.
 */
const WITHOUT_COINS: readonly unknown[] = [undefined, "actions_noinputs_wait", "actions_waitUserStatus"];

export function pendingAct(act: Action, { e, app, cancel, copy }: PendingActHost): Template {
  const { object, status, sent, added, rejected, currentState, mayBeCancelled, transaction } = act;
  const since = sent ?? added;
  // People would pay again if an act in doubt were shown as refused
  const reason = act.isInDoubt
    ? "actions_alreadySending"
    : (rejected ?? (status === "relay" ? currentState : undefined));
  const usual = status === "completed" ? "actions_completed" : "actions_waitConfirmation";
  const { minutesOfRest, status: standing } = act.account;
  const isForCoins = act.mayBeRefused && standing.value === true && WITHOUT_COINS.includes(reason);
  const words =
    isForCoins && minutesOfRest !== undefined
      ? e("actionGoesOut", minutesOfRest)
      : isPassing(reason)
        ? e("actionGoesOutSoon")
        : (reason != null && app.platform.errorHandlerSimple(reason)) || e(usual);
  const name = e(`object_${object.type as ActKind}`);
  const about = aboutOf(act.get(), app);
  return html`
    <div class="list-row" role="listitem">
      ${icon(SIGNS[status])}
      <div class="person-text">
        <span
          ><strong>${name}</strong> ·
          <time class="realtime" time="${since.toISOString()}">${app.reltime(since)}</time></span
        >
        ${about ? html`<span class="clamp" style="--lines: 2" dir="auto">${about}</span>` : nothing}
        <span class="note">${words}</span>
        ${copy && transaction ? html`<span class="person-note number">${shortId(transaction)}</span>` : nothing}
      </div>
      ${
        copy && transaction
          ? html`<button class="icon-button" aria-label="${e("copyTransaction")}" @click=${() => copy(transaction)}>
              ${icon("copy")}
            </button>`
          : nothing
      }
      ${
        cancel && mayBeCancelled
          ? html`<button
              class="icon-button"
              aria-label="${e("labelled", { label: e("dcancel"), value: name })}"
              @click=${() => cancel(act)}
            >
              ${icon("x")}
            </button>`
          : nothing
      }
    </div>
  `;
}

/** What it says, or whom or what it is about. */
function aboutOf(act: ShownAct, { zsdk }: PendingActHost["app"]): string {
  const nameAt = (address: string) => (address ? nameOf(zsdk.userInfo.getShortForm(address)) : "");
  const post = (txid: string) => zsdk.share.get(txid)?.renders.messagec() ?? "";
  switch (act.type) {
    case "comment":
      return act.message;
    case "share":
      return act.renders.messagec();
    case "collection":
      return act.renders.caption();
    case "userInfo":
      return act.name;
    case "upvoteShare":
      return post(act.share.v) || nameAt(act.address.v);
    case "complainShare":
      return post(act.share.v);
    case "cScore":
      return zsdk.comment.get(act.comment.v)?.message || nameAt(act.address.v);
    case "subscribe":
    case "subscribePrivate":
    case "unsubscribe":
    case "blocking":
    case "unblocking":
      return nameAt(act.address.v);
    case "transaction":
      return act.reciever.v.map(({ address }) => nameAt(address)).join(", ");
    case "htls":
      return nameAt(act.reciever.v);
    default:
      return "";
  }
}

function shortId(txid: string): string {
  return `${txid.slice(0, 8)}…${txid.slice(-4)}`;
}
