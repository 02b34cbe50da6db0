/** The window for sharing: the link with its ways, and the other services by their kind. */
import type { LabelKey } from "../../localization/texts";
import type { TemplateData } from "../../frame/screen";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import type { Choices, Setting } from "./embedding";
import type { Group, Service } from "./services";
import "../../ui/kit/fields.css";

export interface View {
  readonly shows: "ways" | "services" | "embedding";
  readonly link: string;
  /** CSS for the window's body. */
  readonly style: string | undefined;
  /** Whether the link names who has sent it; nothing where that can't be chosen. */
  readonly isReferring: boolean | undefined;
  readonly services: readonly Service[];
  /** Only those that can be taken. */
  readonly ways: Readonly<Partial<Record<Way, () => void>>>;
  readonly refer: () => void;
  readonly copy: (field: HTMLInputElement | null) => void;
  readonly back: () => void;
  readonly send: (service: Service) => void;
  /** The code for other sites. */
  readonly embedding?: Embedding;
}

interface Embedding {
  /** Missing while nobody wants to see it. */
  readonly code: string | undefined;
  readonly settings: readonly Setting[];
  readonly choices: Choices;
  readonly choose: (setting: Setting, value: Choices[Setting]) => void;
  readonly showCode: () => void;
  readonly copy: () => Promise<void>;
}

export interface Data {
  readonly view: View;
}

const WAYS = {
  others: ["share-fat", "shareVia"],
  write: ["pencil-simple", "createPost"],
  repost: ["repeat", "repost"],
  chat: ["paper-plane-tilt", "sendMessenger"],
  save: ["download-simple", "saveimage"],
  embed: ["frame-corners", "embedding"],
} as const satisfies Readonly<Record<string, readonly [IconName, LabelKey]>>;
type Way = keyof typeof WAYS;

const SETTINGS = {
  black: "blackTheme",
  comments: "includeComments",
  fullscreenvideo: "removeDescription",
  onlyvideo: "onlyVideo",
} as const satisfies Readonly<Record<Setting, LabelKey>>;
const COMMENTS = { last: "showOnlyLast", all: "showAll", no: "dontShow" } as const;

const GROUPS = {
  messenger: "shareviagroupmessenger",
  social: "shareviagroupsocial",
  email: "shareviagroupemail",
  blog: "shareviagroupblog",
} as const satisfies Readonly<Record<Group, LabelKey>>;

export function index(data: TemplateData<Data, "socialshare2">): Template {
  const { shows, style } = data.view;
  return html`<div class="stack sharing" style="${style ?? nothing}">
    ${shows === "ways" ? ways(data) : shows === "services" ? services(data) : embedding(data)}
  </div>`;
}

function ways({ e, view }: TemplateData<Data, "socialshare2">): Template {
  const { link, isReferring, refer, copy } = view;
  const press = ({ currentTarget }: Event) =>
    copy((currentTarget as Element).parentElement?.querySelector("input") ?? null);
  const offered = Object.entries(WAYS).filter(([way]) => view.ways[way as Way]);
  return html`
    ${
      link
        ? html`<div class="sharing-link">
            <input
              class="input"
              readonly
              value="${link}"
              aria-label="${e("shareLink")}"
              @focus=${({ currentTarget }: Event) => (currentTarget as HTMLInputElement).select()}
            />
            <button class="button button-strong" @click=${press}>${icon("copy")}${e("copyLink")}</button>
          </div>`
        : nothing
    }
    ${
      isReferring === undefined
        ? nothing
        : html`<label class="choice">
            <span>${e("includeRefLink")}</span>
            <input class="switch" type="checkbox" role="switch" .checked=${isReferring} @change=${refer} />
          </label>`
    }
    ${
      offered.length > 0
        ? html`<div class="sharing-ways">
            ${offered.map(
              ([way, [sign, words]]) => html`
                <button class="menu-item" @click=${view.ways[way as Way]}>${icon(sign)}<span>${e(words)}</span></button>
              `,
            )}
          </div>`
        : nothing
    }
  `;
}

function services({ e, view }: TemplateData<Data, "socialshare2">): Template {
  const { back, send } = view;
  return html`
    ${Object.entries(GROUPS).map(([group, caption]) => {
      const members = view.services.filter((service) => service.group === group);
      return members.length === 0
        ? nothing
        : html`<section class="stack" style="--gap: var(--space-2)">
            <h3 class="field-label">${e(caption)}</h3>
            <div class="row" style="--gap: var(--space-2)">
              ${members.map(
                (service) => html`
                  <button class="button s_${service.key}" @click=${() => send(service)}>${service.name}</button>
                `,
              )}
            </div>
          </section>`;
    })}
    <div><button class="button button-plain" @click=${back}>${icon("arrow-left")}${e("back")}</button></div>
  `;
}

function embedding({ e, view }: TemplateData<Data, "socialshare2">): Content {
  if (!view.embedding) return nothing;
  const { code, settings, choices, choose, showCode, copy } = view.embedding;
  const isOn = (setting: Setting) => Boolean(choices[setting]);
  return html`
    <section class="stack" style="--gap: var(--space-2)" aria-label="${e("embeddingSettings")}">
      ${settings.map((setting) =>
        setting === "comments"
          ? html`<label class="choice">
              <span>${e(SETTINGS[setting])}</span>
              <select
                class="input sharing-choice"
                @change=${({ currentTarget }: Event) =>
                  choose(setting, (currentTarget as HTMLSelectElement).value as keyof typeof COMMENTS)}
              >
                ${Object.entries(COMMENTS)
                  .toReversed()
                  .map(([value, label]) => html`<option value="${value}">${e(label)}</option>`)}
              </select>
            </label>`
          : html`<label class="choice">
              <span>${e(SETTINGS[setting])}</span>
              <input
                class="switch"
                type="checkbox"
                role="switch"
                .checked=${isOn(setting)}
                @change=${() => choose(setting, isOn(setting) ? 0 : 1)}
              />
            </label>`,
      )}
    </section>
    ${
      code === undefined
        ? nothing
        : html`<textarea
            class="input sharing-code"
            readonly
            rows="6"
            aria-label="${e("showCode")}"
            .value=${code}
          ></textarea>`
    }
    <div class="row">
      <button class="button button-strong" @click=${() => void copy()}>${icon("copy")}${e("copyEmbeddingCode")}</button>
      <button class="button" aria-pressed="${code !== undefined}" @click=${showCode}>${e("showCode")}</button>
    </div>
    <div><button class="button button-plain" @click=${view.back}>${icon("arrow-left")}${e("back")}</button></div>
  `;
}
