/**
 * The watched server's settings. What somebody changes waits until they save it: so several changes reach the server
 * together, and only after they have been looked through.
 */
import { live } from "lit-html/directives/live.js";
import { Refused, type ServerSettings } from "../../../net/administration";
import type { SettingsChange, TorMode } from "../../../net/wire/administration";
import { tellTorMode } from "../../../platform/settings/proxy-choice";
import { html, icon, nothing, type Content, type Template } from "../../../ui/html";
import { SERVER } from "../captions";
import type { PanelHost } from "../panel";
import { followToPorts } from "./new-ports";
import { changesFor, isPort, tidyPort, type ChangeName, type ServerChanges } from "./server-changes";
import { askForBridges, askForCertificate, askForFirebase } from "./setting-forms";
import "../../../ui/kit/choices.css";
import "../../../ui/kit/fields.css";
import "../../../ui/kit/figures.css";
import "../../../ui/kit/settings.css";
import "../../../ui/kit/tabs.css";
import "../../../ui/kit/tag-fields.css";

const { names: NAMES } = SERVER;
const MODES = Object.entries(SERVER.tor) as readonly (readonly [TorMode, string])[];
/** Changes that are asked about first: they may cut people off, or change whom the server trusts. */
const ASKED: readonly ChangeName[] = ["torenabled3", "enabled", "https", "wss", "ssl"];

let editors = 0;

export class SettingsEditor {
  readonly #host: PanelHost;
  readonly #id = `server-settings-${++editors}`;

  constructor(host: PanelHost) {
    this.#host = host;
  }

  get #changes(): ServerChanges {
    const { orders, screen, visit } = this.#host;
    return changesFor(orders.server.proxy, visit, screen.user.address.value);
  }

  draw(): Content {
    const { isAdmin, settings } = this.#host.record();
    if (!isAdmin || !settings) return nothing;
    const changes = this.#changes;
    if (!changes.isSaving) changes.compare(settings);
    const { server } = this.#host.orders;
    const { name } = server;
    return html`
      <section class="card stack server-settings" aria-labelledby="${this.#id}">
        <h3 id="${this.#id}">${SERVER.settings(name)}</h3>
        <div class="list">
          ${this.#toggle("enabled", settings.isOn, server.kind === "server" ? SERVER.offMeans : undefined)}
          ${this.#toggle("hexCaptcha", settings.hexCaptcha)}
        </div>
        ${this.#torMode(settings)}
        <div class="list">${this.#toggle("useSnowFlake2", settings.useSnowFlake2)}</div>
        ${this.#bridges(settings)} ${this.#line("domain", settings.domain)}
        ${this.#line("https", String(settings.https || ""))} ${this.#line("wss", String(settings.wss || ""))}
        ${this.#certificate()} ${this.#firebase(settings)} ${this.#waiting(name)}
      </section>
    `;
  }

  // ---------- Rows ----------

  #toggle(name: "enabled" | "hexCaptcha" | "useSnowFlake2", now: boolean, note?: string): Template {
    const isOn = this.#changes.get(name) ?? now;
    const choose = ({ currentTarget }: Event) => this.#put(name, (currentTarget as HTMLInputElement).checked);
    return html`
      <label class="choice list-row ${this.#mark(name)}">
        <span>${NAMES[name]}${note ? html`<span class="note">${note}</span>` : nothing}</span>
        <input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} @change=${choose} />
      </label>
    `;
  }

  #torMode({ tor }: ServerSettings): Template {
    const chosen = this.#changes.get("torenabled3") ?? tor;
    const isWaiting = chosen !== tor;
    return html`
      <fieldset class="field setting ${this.#mark("torenabled3")}">
        <legend class="visually-hidden">${NAMES.torenabled3}</legend>
        <span aria-hidden="true"
          >${NAMES.torenabled3}${isWaiting && tor ? this.#note(SERVER.now(SERVER.tor[tor].toLowerCase())) : nothing}</span
        >
        <span class="segments">
          ${MODES.map(
            ([mode, words]) =>
              html`<label class="segment">
                <input
                  type="radio"
                  name="${this.#id}-tor"
                  .checked=${live(mode === chosen)}
                  @change=${() => this.#put("torenabled3", mode)}
                />${words}
              </label>`,
          )}
        </span>
      </fieldset>
    `;
  }

  #line(name: "domain" | "https" | "wss", now: string): Template {
    const id = `${this.#id}-${name}`;
    const written = this.#changes.get(name);
    const isWrong = name !== "domain" && written !== undefined && !isPort(written);
    const type = ({ currentTarget }: Event) => this.#put(name, (currentTarget as HTMLInputElement).value.trim());
    const leave = ({ currentTarget }: Event) => {
      const words = (currentTarget as HTMLInputElement).value.trim();
      if (name === "domain") return;
      if (words === "") this.#drop(name);
      else this.#put(name, tidyPort(words));
    };
    return html`
      <div class="setting ${this.#mark(name)}">
        <label for="${id}"
          >${NAMES[name]}${written === undefined || !now ? nothing : this.#note(SERVER.now(now))}</label
        >
        <input
          class="input"
          id="${id}"
          inputmode=${name === "domain" ? "url" : "numeric"}
          autocomplete="off"
          autocapitalize="none"
          spellcheck="false"
          .value=${live(String(written ?? now))}
          aria-invalid=${isWrong ? "true" : nothing}
          aria-describedby=${isWrong ? `${id}-note` : nothing}
          @input=${type}
          @change=${leave}
        />
        ${
          isWrong
            ? html`<span class="field-error" id="${id}-note" role="alert"
                >${icon("warning-circle")}${SERVER.wrongPort}</span
              >`
            : nothing
        }
      </div>
    `;
  }

  #bridges({ bridges }: ServerSettings): Template {
    const written = this.#changes.get("customObfs4");
    const change = async () => {
      const list = await askForBridges(this.#host, written === undefined ? bridges : written || []);
      if (list !== undefined) this.#put("customObfs4", list);
    };
    const note =
      written === undefined ? SERVER.now(counted(bridges)) : SERVER.instead(counted(written), counted(bridges));
    return this.#act("customObfs4", note, html`${this.#button("customObfs4", SERVER.change, change)}`);
  }

  #certificate(): Template {
    const replace = async () => {
      const certificate = await askForCertificate(this.#host);
      if (certificate) this.#put("ssl", certificate);
    };
    const note = this.#changes.names.includes("ssl") ? SERVER.waits : "";
    return this.#act(
      "ssl",
      note,
      html`${this.#button("ssl", SERVER.toDefault, () => this.#useDefaultCertificate())}
      ${this.#button("ssl", SERVER.replace, replace)}`,
    );
  }

  #firebase({ firebaseId }: ServerSettings): Template {
    const written = this.#changes.get("firebase");
    const change = async () => {
      const firebase = await askForFirebase(this.#host, written?.id ?? firebaseId);
      if (firebase) this.#put("firebase", firebase);
    };
    const clear = async () => {
      if (!(await this.#host.orders.ask(SERVER.clearingFirebase))) return;
      await this.#run("set.server.firebase.clear");
    };
    return this.#act(
      "firebase",
      written ? SERVER.instead(written.id, firebaseId || SERVER.none) : SERVER.now(firebaseId || SERVER.none),
      html`${this.#button("firebase", SERVER.clear, clear)} ${this.#button("firebase", SERVER.change, change)}`,
    );
  }

  #act(name: ChangeName, note: string, buttons: Template): Template {
    return html`
      <div class="setting ${this.#mark(name)}">
        <span>${NAMES[name]}${note ? this.#note(note) : nothing}</span>
        <span class="row">${buttons}</span>
      </div>
    `;
  }

  #button(name: ChangeName, words: string, press: () => Promise<void>): Template {
    return html`<button class="button button-small" aria-label="${NAMES[name]}: ${words}" @click=${() => void press()}>
      ${words}
    </button>`;
  }

  #note(words: string): Template {
    return html`<span class="note"><bdi>${words}</bdi></span>`;
  }

  #mark(name: ChangeName): string {
    return this.#changes.names.includes(name) ? "waits" : "";
  }

  // ---------- What waits ----------

  /** Lists what waits to be saved. Only names are shown, since there are keys among the values. */
  #waiting(server: string): Content {
    const changes = this.#changes;
    const { isSaving, names } = changes;
    if (names.length === 0) return nothing;
    const discard = () => {
      changes.clear();
      this.#host.draw();
    };
    return html`
      <div class="server-changes" role="group" aria-label="${SERVER.waiting(names.length)}">
        <strong role="status">${SERVER.waiting(names.length)}</strong>
        <div class="row">
          ${names.map(
            (name) =>
              html`<span class="tag"
                >${NAMES[name]}<button
                  class="icon-button"
                  aria-label="${SERVER.drop(NAMES[name])}"
                  ?disabled=${isSaving}
                  @click=${() => this.#drop(name)}
                >
                  ${icon("x", "small")}
                </button></span
              >`,
          )}
        </div>
        <div class="row">
          <button
            class="button button-strong"
            aria-disabled=${isSaving ? "true" : nothing}
            aria-busy=${isSaving ? "true" : nothing}
            @click=${() => void this.#save()}
          >
            ${SERVER.save(server)}
          </button>
          <button class="button button-plain" ?disabled=${isSaving} @click=${discard}>${SERVER.discard}</button>
        </div>
      </div>
    `;
  }

  #put<Name extends ChangeName>(name: Name, value: NonNullable<SettingsChange[Name]>): void {
    this.#changes.put(name, value);
    this.#host.draw();
  }

  #drop(name: ChangeName): void {
    this.#changes.drop(name);
    this.#host.draw();
  }

  // ---------- What reaches the server ----------

  async #save(): Promise<void> {
    const host = this.#host;
    const changes = this.#changes;
    if (changes.isSaving) return;
    if (changes.hasWrongPort) return this.#showWrongPort();
    const sent = changes.copy();
    const isAsked = ASKED.some((name) => sent[name] !== undefined);
    if (isAsked && !(await host.orders.ask(this.#question(sent)))) return;
    // While the question stood the server may have moved to another host, or another account may have signed in: then
    // these changes are no longer theirs
    if (changes !== this.#changes || changes.isSaving) return;
    changes.isSaving = true;
    host.draw();
    try {
      const outcome = await this.#send(sent);
      // If the server has just been silent, it isn't asked for its state: that would take as long again
      if (!host.scope.closed && !host.isSilent) await host.reload().catch(() => {});
      if (outcome === "saved") {
        changes.settle(sent);
        host.screen.widgets.sitemessage(SERVER.saved);
      }
      const { settings } = host.record();
      if (outcome === "unclear" && settings && !host.scope.closed) changes.settleBy(settings);
    } finally {
      changes.isSaving = false;
      host.draw();
    }
  }

  async #send(sent: SettingsChange): Promise<"saved" | "refused" | "unclear"> {
    const { orders, screen } = this.#host;
    const { server } = orders;
    const { proxy } = server;
    const before = { https: proxy.port, wss: proxy.wss };
    const next = { https: Number(sent.ports?.https ?? before.https), wss: Number(sent.ports?.wss ?? before.wss) };
    let outcome: "saved" | "refused" | "unclear" = "unclear";
    const save = async () => {
      try {
        await server.command("set.server.settings", { settings: sent });
        outcome = "saved";
        if (sent.torenabled3) tellTorMode(screen.app, proxy, sent.torenabled3);
      } catch (error) {
        if (error instanceof Refused) outcome = "refused";
        throw error;
      } finally {
        // The answer may be lost because the server has moved to its new ports
        const isReached = server.kind === "server" && sent.enabled !== false;
        if (sent.ports && outcome !== "refused" && isReached) await followToPorts(screen.api, proxy, before, next);
      }
    };
    await orders.run(save, { isLong: true });
    return outcome;
  }

  #question(sent: SettingsChange): Content {
    const { orders } = this.#host;
    const { settings } = this.#host.record();
    const isOn = (value: boolean | undefined) => (value ? SERVER.on : SERVER.off);
    const tor = (mode: TorMode | "" | undefined) => (mode ? SERVER.tor[mode].toLowerCase() : SERVER.none);
    const values: { readonly [Name in ChangeName]?: string } = {
      enabled: SERVER.instead(isOn(sent.enabled), isOn(settings?.isOn)),
      hexCaptcha: SERVER.instead(isOn(sent.hexCaptcha), isOn(settings?.hexCaptcha)),
      torenabled3: SERVER.instead(tor(sent.torenabled3), tor(settings?.tor)),
      useSnowFlake2: SERVER.instead(isOn(sent.useSnowFlake2), isOn(settings?.useSnowFlake2)),
      customObfs4: SERVER.instead(counted(sent.customObfs4), counted(settings?.bridges)),
      domain: SERVER.instead(sent.domain || SERVER.none, settings?.domain || SERVER.none),
      https: SERVER.instead(String(sent.https), String(settings?.https)),
      wss: SERVER.instead(String(sent.wss), String(settings?.wss)),
      ...(sent.firebase?.key === undefined && {
        firebase: SERVER.instead(sent.firebase?.id ?? "", settings?.firebaseId || SERVER.none),
      }),
    };
    const names = (Object.keys(NAMES) as ChangeName[]).filter((name) => sent[name] !== undefined);
    const isLost = sent.enabled === false && orders.server.kind === "server";
    return html`
      <div class="stack">
        <p>${SERVER.saving}</p>
        <dl class="facts">
          ${names.map(
            (name) =>
              html`<dt>${NAMES[name]}</dt>
                <dd><bdi>${values[name] ?? SERVER.fresh}</bdi></dd>`,
          )}
        </dl>
        ${isLost ? html`<p class="note">${SERVER.switchesOff}</p>` : nothing}
      </div>
    `;
  }

  #showWrongPort(): void {
    const name = (["https", "wss"] as const).find((port) => {
      const written = this.#changes.get(port);
      return written !== undefined && !isPort(written);
    });
    document.getElementById(`${this.#id}-${name}`)?.focus();
  }

  async #useDefaultCertificate(): Promise<void> {
    const { orders } = this.#host;
    const question = html`
      <div class="stack">
        <p>${SERVER.defaultCertificate}</p>
        ${orders.server.kind === "server" ? html`<p class="note">${SERVER.browsersRefuse}</p>` : nothing}
      </div>
    `;
    if (await orders.ask(question)) await this.#run("set.server.defaultssl");
  }

  async #run(command: "set.server.defaultssl" | "set.server.firebase.clear"): Promise<void> {
    const { orders, scope } = this.#host;
    await orders.run(() => orders.server.command(command, {}), { isLong: true });
    if (!scope.closed) await this.#host.reload().catch(() => {});
  }
}

function counted(bridges: readonly string[] | false | undefined): string {
  return bridges && bridges.length > 0 ? SERVER.bridges(bridges.length) : SERVER.none;
}
