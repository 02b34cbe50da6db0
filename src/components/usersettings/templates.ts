/** How the settings look: a card for each group, and beside them on wide pages the way to each. */
import { live } from "lit-html/directives/live.js";
import { pendingAct } from "../../cards/pending-act";
import type { OpeningOf, TemplateData } from "../../frame/screen";
import type { ThemeKey } from "../../platform/settings/theme";
import type { ScaleKey } from "../../platform/settings/ui-scale";
import type { SettingGroup } from "../../platform/settings/setting-groups";
import { settingMeta, type SettingMeta } from "../../platform/settings/setting-choice";
import type { SettingKey } from "../../platform/settings/user-settings";
import type { Action } from "../../queue/action";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { IconName } from "../../ui/icon-names";
import type { PinLock } from "./pin-lock";

export interface Data {
  readonly stands: OpeningOf["stands"];
  readonly groups: readonly SettingGroup[];
  /** Missing where no PIN can be set. */
  readonly pin: PinLock | undefined;
  readonly acts: readonly Action[];
  /** How many videos lie on the device; missing where none can. */
  readonly savedVideos: number | undefined;
  readonly on: {
    choose(key: SettingKey, value: boolean | string): void;
    theme(key: ThemeKey): void;
    scale(key: ScaleKey): void;
    openKeypad(mode: "set" | "change" | "disable"): void;
    copy(text: string): void;
    clearActs(): void;
    clearDevice(): void;
    deleteVideos(): void;
    removeAccount(): void;
  };
}

type View = TemplateData<Data, "usersettings">;

interface Section {
  readonly id: string;
  readonly icon: IconName;
  readonly title: string;
  readonly body: Content;
}

export function index(view: View): Template {
  const { stands, e } = view;
  const sections = sectionsOf(view);
  const cards = sections.map(
    ({ id, title, body }) => html`
      <section class="card stack settings-group" id="settings-${id}" aria-labelledby="settings-${id}-title">
        <h2 id="settings-${id}-title" tabindex="-1">${title}</h2>
        ${body}
      </section>
    `,
  );
  if (stands !== "page") return html`<div class="stack settings-part">${cards}</div>`;
  const show = (event: Event, id: string) => {
    event.preventDefault();
    document.getElementById(`settings-${id}`)?.scrollIntoView({ block: "start" });
    document.getElementById(`settings-${id}-title`)?.focus({ preventScroll: true });
  };
  return html`
    <div class="columns">
      <div class="column-main">
        <h1 class="page-title">${e("rsettings")}</h1>
        ${cards}
      </div>
      <nav class="column-right" aria-label="${e("rsettings")}">
        <div>
          ${sections.map(
            ({ id, icon: sign, title }) =>
              html`<a class="side-link" href="#settings-${id}" @click=${(event: Event) => show(event, id)}>
                ${icon(sign)}<span>${title}</span>
              </a>`,
          )}
        </div>
      </nav>
    </div>
  `;
}

function sectionsOf(view: View): readonly Section[] {
  const { e, groups, on } = view;
  // Three small groups share a card, the reports last
  const [posts, notices, video, reports, ...others] = groups;
  const rows = (...shown: readonly (SettingGroup | undefined)[]) =>
    options(
      view,
      shown.flatMap((group) => group?.options ?? []),
    );
  const pin = view.pin && security(view, view.pin);
  return [
    { id: "look", icon: "sun", title: e("settingsLook"), body: look(view) },
    { id: "posts", icon: "article", title: posts?.name ?? "", body: rows(posts) },
    { id: "notifications", icon: "bell", title: notices?.name ?? "", body: rows(notices) },
    { id: "video", icon: "video-camera", title: video?.name ?? "", body: rows(video) },
    { id: "system", icon: "sliders-horizontal", title: e("settingsSystem"), body: rows(...others, reports) },
    ...(pin ? [{ id: "security", icon: "shield-check", title: e("pinlock_security"), body: pin } as const] : []),
    { id: "device", icon: "hard-drives", title: e("settingsDevice"), body: device(view) },
    {
      id: "remove",
      icon: "trash",
      title: e("removeaccount"),
      body: html`
        <p class="note">${e("settingsRemoveHint")}</p>
        <div class="row">
          <button class="button button-danger" @click=${on.removeAccount}>${e("removeaccount")}</button>
        </div>
      `,
    },
  ];
}

const SIGNS: Readonly<Partial<Record<ThemeKey, IconName>>> = { white: "sun", black: "moon" };

function look({ app, e, on }: View): Content {
  const { theme, uiScale } = app.sdk;
  const themes = Object.entries(theme.all).map(([key, { name }]) => ({ key: key as ThemeKey, name }));
  const scales = () => Object.entries(uiScale.all).map(([key, { name }]) => ({ key: key as ScaleKey, name }));
  return html`
    ${segments("theme", e("settingsTheme"), themes, theme.current, on.theme, (key) => SIGNS[key])}
    ${
      // Without this plugin the browser or the phone decides about the size
      app.shell.plugins.zoom ? segments("scale", e("uiScaleSetting"), scales(), uiScale.current, on.scale) : nothing
    }
  `;
}

function segments<Key extends string>(
  name: string,
  label: string,
  choices: readonly { readonly key: Key; readonly name: string }[],
  present: string,
  choose: (key: Key) => void,
  signOf: (key: Key) => IconName | undefined = () => undefined,
): Template {
  const segment = ({ key, name: words }: (typeof choices)[number]) => {
    const sign = signOf(key);
    return html`<label class="segment">
      <input
        type="radio"
        name="settings-${name}"
        .checked=${live(key === present)}
        @change=${() => choose(key)}
      />${sign ? icon(sign, "small") : nothing}${words}
    </label>`;
  };
  return html`
    <fieldset class="field setting">
      <legend class="visually-hidden">${label}</legend>
      <span aria-hidden="true">${label}</span>
      <span class="segments">${choices.map(segment)}</span>
    </fieldset>
  `;
}

/** The rows of some settings: switches first, then those with more than two answers. */
function options({ app, e, on }: View, keys: readonly SettingKey[]): Content {
  type Shown = SettingMeta & { readonly key: SettingKey };
  const settings = keys.map((key): Shown => ({ key, ...settingMeta(app.sdk.usersettings, key, e) }));
  const row = ({ key, name, value }: Shown) => html`
    <label class="choice list-row">
      <span>${name}</span>
      <input
        class="switch"
        type="checkbox"
        role="switch"
        .checked=${live(value === true)}
        @change=${({ currentTarget }: Event) => on.choose(key, (currentTarget as HTMLInputElement).checked)}
      />
    </label>
  `;
  const list = ({ key, name, value, placeholder, possibleValues = [], possibleValuesLabels = [] }: Shown) => {
    const option = (one: string, words: string | undefined) =>
      html`<option value="${one}" .selected=${live(one === (value || ""))}>${words}</option>`;
    return html`
      <label class="setting">
        <span>${name}</span>
        <select
          class="input"
          @change=${({ currentTarget }: Event) => on.choose(key, (currentTarget as HTMLSelectElement).value)}
        >
          ${value ? nothing : option("", placeholder ?? e("commentsOrderPlaceholder"))}
          ${possibleValues.map((one, place) => option(one, possibleValuesLabels[place]))}
        </select>
      </label>
    `;
  };
  return html`
    <div class="list">${settings.filter(({ type }) => type === "BOOLEAN").map(row)}</div>
    ${settings.filter(({ type }) => type === "VALUES").map(list)}
  `;
}

function security({ e, on }: View, pin: PinLock): Content {
  const isOn = pin.enabled();
  const button = (mode: "set" | "change" | "disable", kind = "") =>
    html`<button class="button ${kind}" @click=${() => on.openKeypad(mode)}>${e(`pinlock_${mode}`)}</button>`;
  const minutes = (count: number) => html`
    <button class="segment" aria-pressed="${count === pin.getTimeout()}" @click=${() => pin.setTimeout(count)}>
      ${e("pinlock_minutes", count)}
    </button>
  `;
  return html`
    <p class="row" style="--gap: var(--space-2)">
      <strong>${e("pinlock_settingname")}</strong>
      <span class="label ${isOn ? "label-good" : ""}">${e(isOn ? "pinlock_stateon" : "pinlock_stateoff")}</span>
    </p>
    <p class="note">${e("pinlock_purpose")}</p>
    ${
      isOn
        ? html`<div class="setting" role="group" aria-label="${e("pinlock_lockafter")}">
            <span aria-hidden="true">${e("pinlock_lockafter")}</span>
            <span class="segments">${pin.timeouts.map(minutes)}</span>
          </div>`
        : nothing
    }
    <div class="row">${isOn ? [button("change"), button("disable", "button-plain")] : button("set")}</div>
  `;
}

function device({ app, acts, savedVideos, on, e }: View): Content {
  const isEmpty = acts.length === 0;
  return html`
    ${isEmpty ? nothing : html`<div class="list" role="list">${acts.map((act) => pendingAct(act, { e, app, copy: on.copy }))}</div>`}
    <p class="note">
      ${isEmpty ? e("labeltempactionszero") : e("labelled", { label: e("labeltempactions"), value: acts.length })}
    </p>
    <div class="row">
      ${isEmpty ? nothing : html`<button class="button clearLocalActions" @click=${on.clearActs}>${e("clearLocalActions")}</button>`}
      <button class="button" @click=${on.clearDevice}>${e("clearLocal")}</button>
    </div>
    ${savedVideos === undefined ? nothing : videos(savedVideos, { on, e })}
    <a class="list-row settings-way" href="diagnosticsPage">
      <span class="person-text">
        <span>${e("goToDiagnose")}</span><span class="person-note">${e("settingsDiagnosticsHint")}</span>
      </span>
      ${icon("caret-right", "small")}
    </a>
  `;
}

function videos(count: number, { on, e }: Pick<View, "on" | "e">): Content {
  if (count === 0) return html`<p class="note">${e("noDownloadedVideos")}</p>`;
  return html`
    <div class="row">
      <span>${e("downloadedVideos")}</span>
      <button class="button push" id="deleteAllDownloadedVideos" @click=${on.deleteVideos}>
        ${e("deleteAllDownloadedVideos")}
      </button>
    </div>
  `;
}
