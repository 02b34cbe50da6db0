/** An act that the chain doesn't have for good yet: what it is, since when, why it waits, and the way to take it back. */
import type { ErrorCode } from "../base/coded-error";
import type { Application } from "../frame/application";
import type { LabelKey, Translate } from "../localization/texts";
import type { Action } from "../queue/action";
import { html, icon, nothing, type Template } from "../ui/html";
import type { IconName } from "../ui/icon-names";

export interface PendingActHost {
  readonly e: Translate;
  readonly app: Pick<Application, "reltime"> & {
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

export function pendingAct(act: Action, { e, app, cancel, copy }: PendingActHost): Template {
  const { object, status, sent, added, rejected, currentState, mayBeRefused, transaction } = act;
  const since = sent ?? added;
  const reason = rejected ?? (status === "relay" ? currentState : undefined);
  const usual = status === "completed" ? "actions_completed" : "actions_waitConfirmation";
  const words = (reason != null && app.platform.errorHandlerSimple(reason)) || e(usual);
  const name = e(`object_${object.type}` as LabelKey & "object_share");
  const shown = act.get();
  const said = shown.type === "comment" ? shown.message : "";
  return html`
    <div class="list-row" role="listitem">
      ${icon(SIGNS[status])}
      <div class="person-text">
        <span
          ><strong>${name}</strong> ·
          <time class="realtime" time="${since.toISOString()}">${app.reltime(since)}</time></span
        >
        ${said ? html`<span class="clamp" style="--lines: 2" dir="auto">${said}</span>` : nothing}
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
        cancel && mayBeRefused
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

function shortId(txid: string): string {
  return `${txid.slice(0, 8)}…${txid.slice(-4)}`;
}
