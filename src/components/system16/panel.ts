/**
 * What the console's panels stand on. The console holds one record for the server that is watched; each panel draws
 * itself from that record and gives its commands to that server alone. When another server is watched, all panels are
 * made anew.
 *
 *     export const adminsPanel: MakePanel = ({ orders, record }) => ({
 *       draw: () => html`<section class="card">…${record().report.admins.length}…</section>`,
 *     });
 */
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { Forks, ServerReport, ServerSettings } from "../../net/administration";
import type { ServerOrders } from "../../platform/settings/server-orders";
import type { Content } from "../../ui/html";

export interface Watched {
  readonly report: ServerReport;
  /** The person may administer this server. */
  readonly isAdmin: boolean;
  /** Only administrators get them; missing until they have come. */
  readonly settings: ServerSettings | undefined;
  readonly bots: readonly string[];
  /** Posts that the server's feeds make use of. */
  readonly transactions: readonly string[];
  readonly forks: Forks | undefined;
}

export interface PanelHost {
  readonly screen: Screen<"system16">;
  /**
   * Closes when another server is watched, and with the console. Questions that are open then still belong to their
   * server.
   */
  readonly scope: Scope;
  /** Closes with the console, whatever is watched meanwhile: changes that wait for a server live as long. */
  readonly visit: Scope;
  /** The server, and the way to ask people about it. */
  readonly orders: ServerOrders;
  /** What the server has told, as it is now. */
  record(): Watched;
  /** The server hasn't answered lately. */
  readonly isSilent: boolean;
  /** Shows the console with what has changed, in the next frame. */
  draw(): void;
  /** Reads state, settings and lists again. */
  reload(): Promise<void>;
  /** Shows lists as a command has changed them, until the server is asked again. */
  put(change: Partial<Pick<Watched, "bots" | "transactions">>): void;
  /** The panel's chart, with the control that hides it and the menu of its kinds. */
  chart(panel: "server" | "nodes" | "wallets" | "peertube" | "translateapi" | "chain"): Content;
  /** A part with a caption that folds. It stays as it was left, also over a `reload`. */
  folding(id: string, caption: Content, body: () => Content): Content;
}

export interface Panel {
  /** Answers nothing if there is nothing to show. */
  draw(): Content;
}

export type MakePanel = (host: PanelHost) => Panel;
