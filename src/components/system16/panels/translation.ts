/** The watched server's translation service: whose it is, and how much it has translated. */
import { secret, line } from "../../../ui/forms/text-fields";
import { html, nothing, type Content } from "../../../ui/html";
import { SERVICES } from "../captions";
import type { MakePanel, PanelHost } from "../panel";
import { written } from "./written";
import "../../../ui/kit/desk.css";
import "../../../ui/kit/figures.css";

export const translationPanel: MakePanel = (host) => ({
  draw(): Content {
    const { isAdmin, report } = host.record();
    const { translation } = report;
    if (!translation || host.orders.server.kind === "gateway") return nothing;
    const figures = [
      [SERVICES.service, translation.api || "–"],
      [SERVICES.texts, written(translation.texts)],
      [SERVICES.symbols, written(translation.symbols)],
    ] as const;
    return html`
      <section class="card stack" aria-label="${SERVICES.translation}">
        <div class="desk-head">
          <h3>${SERVICES.translation}</h3>
          ${
            isAdmin
              ? html`<button class="button button-small push" @click=${() => void change(host)}>
                  ${SERVICES.settings}
                </button>`
              : nothing
          }
        </div>
        <div class="figures">
          ${figures.map(
            ([name, figure]) =>
              html`<div class="stat">
                <span class="note">${name}</span><strong class="clamp"><bdi>${figure}</bdi></strong>
              </div>`,
          )}
        </div>
        ${host.chart("translateapi")}
      </section>
    `;
  },
});

/** Asks for the service and its key. Nobody gets to see the key again, not even the server's administrators. */
async function change({ orders, record }: PanelHost): Promise<void> {
  const values = await orders.fill({
    header: SERVICES.editing,
    fields: () => ({
      api: line({ label: SERVICES.api, value: record().report.translation?.api ?? "", required: true }),
      key: secret({ label: SERVICES.key, placeholder: SERVICES.enterKey, required: true }),
    }),
  });
  if (values) await orders.run(() => orders.server.command("set.translateapi.settings", values));
}
