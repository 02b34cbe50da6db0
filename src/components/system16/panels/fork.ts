/** Whether the nodes that the watched server knows agree on the chain. */
import { html, nothing } from "../../../ui/html";
import { CONSOLE } from "../captions";
import type { MakePanel } from "../panel";
import { written } from "./written";

export const forkPanel: MakePanel = (host) => ({
  draw() {
    if (host.orders.server.kind === "gateway") return nothing;
    const { forks } = host.record();
    return html`
      <section class="card stack">
        ${host.chart("chain")}
        ${forks?.commonHeight ? html`<p class="note">${CONSOLE.agreed(written(forks.commonHeight))}</p>` : nothing}
      </section>
    `;
  },
});
