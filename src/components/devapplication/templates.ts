/** How the console looks: a form for an app, or the app with what can be done with it. */
import type { InstalledApp } from "../../apps/host-contract";
import type { Publication } from "../../apps/publishing";
import { joinHref } from "../../frame/href";
import type { TemplateData } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { modesFor, sideLinks } from "../../platform/feeds/feed-links";
import { appIcon } from "../../ui/app-icon";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { AppEditor } from "./editor";
import "../../ui/kit/app-head.css";
import "../../ui/kit/money.css";
import "./index.css";

export type Stage =
  | { readonly view: "waiting" }
  | { readonly view: "create"; readonly editor: AppEditor }
  /** `publication` is missing until it is known what has become of the registration. Nothing can be pressed before. */
  | { readonly view: "manager"; readonly app: InstalledApp; readonly publication: Publication | undefined }
  | { readonly view: "edit"; readonly app: InstalledApp; readonly editor: AppEditor }
  | { readonly view: "broken"; readonly problem: LabelKey };

export interface Data {
  readonly stage: Stage;
  readonly isBusy: boolean;
  readonly on: {
    edit(): void;
    cancel(): void;
    save(event: Event): void;
    publish(): void;
    delete(): void;
    /** Opens the documentation. */
    read(): void;
    /** Opens the letter to the support. */
    ask(): void;
  };
}
type View = TemplateData<Data, "devapplication">;

export function index(view: View): Template {
  const { app, e } = view;
  const links = { e, modes: modesFor(app), counts: app.sdk.newmaterials.storage };
  return html`
    <div class="columns">
      <div class="column-left">${sideLinks({ ...links, section: "miniapps" })}</div>
      <div class="column-main">${content(view)}</div>
    </div>
  `;
}

function content(view: View): Content {
  const { e, stage } = view;
  switch (stage.view) {
    case "waiting":
      return html`<h1 class="visually-hidden">${e("miniapps")}</h1>
        <div class="card stack" aria-hidden="true">
          <div class="app-head"><span class="app-icon skeleton"></span></div>
          <span class="skeleton"></span><span class="skeleton" style="width: 60%"></span>
        </div>`;
    case "broken":
      return html`<h1 class="visually-hidden">${e("miniapps")}</h1>
        <div class="card empty" role="alert">
          ${icon("plugs")}
          <p>${e(stage.problem)}</p>
          <a class="button" href="home">${e("miniApp_appsButtonLabel")}</a>
        </div>`;
    case "manager":
      return manager(stage, view);
    case "create":
      return form(stage.editor, view);
    case "edit":
      return html`${advice(view)}${form(stage.editor, view)}`;
  }
}

// ---------- One's own app ----------

function manager({ app, publication }: Extract<Stage, { view: "manager" }>, view: View): Template {
  const { e, isBusy, on } = view;
  const { id, address, manifest, name, tags } = app;
  const isDraft = publication !== undefined && publication.state !== "done";
  const isWaiting = publication?.state === "waiting";
  const isLocked = isBusy || publication === undefined || isWaiting;
  return html`
    <section class="card stack" style="--gap: var(--space-5)" aria-busy="${isBusy}">
      <header class="app-head">
        ${appIcon(app.icon)}
        <div>
          <h1 dir="auto">${name || manifest?.name}</h1>
          ${isDraft ? html`<p><span class="label label-accent">${e("appInDevelopment")}</span></p>` : nothing}
        </div>
      </header>
      <p dir="auto">${descriptionOf(app, view) || e("miniApp_descriptionUnavailable")}</p>
      ${notice(publication, view)}
      <div class="row" style="--gap: var(--space-2)">
        ${
          isDraft && !isWaiting
            ? html`<button class="button button-strong" ?disabled=${isBusy} @click=${on.publish}>
                ${icon("upload-simple")}${e("miniApp_publishButton")}
              </button>`
            : nothing
        }
        <button class="button" ?disabled=${isLocked} @click=${on.edit}>
          ${icon("pencil-simple")}${e("miniApp_editButton")}
        </button>
        <button class="button button-danger push" ?disabled=${isLocked} @click=${on.delete}>
          ${e("miniApp_deleteButton")}
        </button>
      </div>
      <dl class="facts">
        <dt>${e("miniApp_authorLabel")}</dt>
        <dd class="code">${manifest?.author ?? address}</dd>
        <dt>${e("miniApp_tagsLabel")}</dt>
        <dd>${tags.join(", ")}</dd>
        <dt>${e("miniApp_permissionsLabel")}</dt>
        <dd>${manifest?.permissions.join(", ") || "–"}</dd>
        <dt>${e("miniApp_idLabel")}</dt>
        <dd class="code">${id}</dd>
        <dt>${e("miniApp_linkLabel")}</dt>
        <dd><a class="hashtag reach" href="${joinHref("application", { id })}">${e("miniApp_goToAppLinkText")}</a></dd>
      </dl>
    </section>
  `;
}

function notice(publication: Publication | undefined, { app, e }: View): Content {
  if (publication?.state === "waiting")
    return html`<p class="notice" role="status">${icon("clock")}<span>${e("miniApp_publishWaits")}</span></p>`;
  if (publication?.state !== "none" || !publication.refusal) return nothing;
  const { code, error } = publication.refusal;
  const reason = app.platform.errorHandlerSimple(error ?? code);
  return html`<p class="notice notice-bad" role="alert">
    ${icon("warning-circle")}<span>${e("miniApp_publishErrorMessage")} ${reason}</span>
  </p>`;
}

/** The app's description, in the reader's language if the author has written one. */
function descriptionOf({ description, manifest }: InstalledApp, { app }: View): string {
  const { descriptions } = manifest ?? {};
  const own = manifest?.description || descriptions?.get(app.localization.key) || descriptions?.get("en");
  return own || description;
}

// ---------- The form ----------

function documentation({ e, on }: View): Template {
  return html`
    <button class="button button-small push" type="button" title="${e("miniApp_guideLink")}" @click=${on.read}>
      ${icon("fa-book")}${e("miniApp_documentationButtonLabel")}
    </button>
  `;
}

function advice(view: View): Template {
  const { e } = view;
  const points = [
    ["user", "miniApp_editDescriptionAuthor"],
    ["globe-simple", "miniApp_editDescriptionScope"],
    ["lock-simple", "miniApp_editDescriptionId"],
  ] as const;
  return html`
    <section class="card stack" style="--gap: var(--space-3)">
      <div class="row">
        <h1 class="console-title">${e("miniApp_editAppTitle")}</h1>
        ${documentation(view)}
      </div>
      <p>${e("miniApp_editDescriptionIntro")}</p>
      <ul class="stack" style="--gap: var(--space-2)">
        ${points.map(([sign, label]) => html`<li class="console-point">${icon(sign, "small")}${e(label)}</li>`)}
      </ul>
      <p>${e("miniApp_editDescriptionOutro")}</p>
    </section>
  `;
}

function form(editor: AppEditor, view: View): Template {
  const { app, e, isBusy, on } = view;
  const { form: fields, present } = editor;
  return html`
    <form
      class="card stack console"
      style="--gap: var(--space-6)"
      aria-busy="${isBusy}"
      ?inert=${isBusy}
      @submit=${on.save}
    >
      ${
        present
          ? nothing
          : html`<header class="stack" style="--gap: var(--space-1)">
              <div class="row">
                <h1 class="console-title">${e("miniApp_createTitle")}</h1>
                ${documentation(view)}
              </div>
              <p class="note">${e("miniApp_createDescription")}</p>
            </header>`
      }
      <section class="stack">
        <h2 class="console-part">${e("miniApp_infoSectionTitle")}</h2>
        ${present ? fields.draw("id", "name", "version") : fields.draw("id", "name")}
      </section>
      <section class="stack">
        <h2 class="console-part">${e("miniApp_deploymentSectionTitle")}</h2>
        ${fields.draw("scope", "tscope")} ${instructions(view)}
      </section>
      <section class="stack">
        <h2 class="console-part">${e("miniApp_displaySectionTitle")}</h2>
        ${files(editor, view)} ${tagField(editor, view)}
      </section>
      ${present ? nothing : html`<p class="note">${e("miniApp_instructionsDevMode")}</p>`}
      <footer class="row">
        ${
          !(app.meta.letters || app.meta.support)
            ? nothing
            : html`<button class="button button-plain" type="button" @click=${on.ask}>
                ${e("miniApp_supportLinkText")}
              </button>`
        }
        <button class="button push" type="button" ?disabled=${isBusy} @click=${on.cancel}>
          ${e("miniApp_cancelButton")}
        </button>
        <button class="button button-strong" ?disabled=${isBusy}>${e("miniApp_saveButton")}</button>
      </footer>
    </form>
  `;
}

function instructions({ app, e }: View): Template {
  const manifest = {
    id: "app.example.com",
    name: "Chess",
    version: "1.0.0",
    author: app.user.address.value,
    descriptions: { en: "…" },
    permissions: ["account"],
  };
  return html`
    <details class="inset console-help">
      <summary>${e("miniApp_instructionsTitle")}${icon("caret-down")}</summary>
      <div class="stack note" style="--gap: var(--space-2)">
        <p>${e("miniApp_instructionsIntro")} ${e("miniApp_instructionsFilesNeeded")}</p>
        <ul class="console-files">
          <li>${coded(e("miniApp_instructionsManifest"))}</li>
          <li>${coded(e("miniApp_instructionsIcon"))}</li>
        </ul>
        <p>${coded(e("miniApp_instructionsHeader"))}</p>
        <p>${e("miniApp_instructionsManifestExample")}</p>
        <pre class="code console-file" tabindex="0">${JSON.stringify(manifest, null, 2)}</pre>
        <p>${e("miniApp_instructionsDataMatch")}</p>
      </div>
    </details>
  `;
}

/** What stands between grave accents are names of files. */
function coded(words: string): Content {
  return words.split("`").map((part, place) => (place % 2 === 1 ? html`<span class="code">${part}</span>` : part));
}

function files(editor: AppEditor, { e }: View): Template {
  const { hasIconFailed, icon: address, manifest } = editor;
  return html`
    <div class="person console-icon">
      ${
        address && !hasIconFailed
          ? html`<img
              class="app-icon"
              src="${address}"
              alt="${e("miniApp_iconAltText")}"
              @error=${() => editor.loseIcon()}
            />`
          : html`<span class="app-icon console-no-icon">${icon("puzzle-piece")}</span>`
      }
      <span class="person-text"
        ><strong>${e("miniApp_iconAltText")}</strong>${
          hasIconFailed
            ? html`<span class="field-error" role="alert">${e("miniApp_iconErrorMessage")} b_icon.png</span>`
            : html`<span class="note">${e("miniApp_iconInstructions")} ${e("miniApp_iconLabelInstructions")}</span>`
        }</span
      >
      ${
        manifest === undefined
          ? nothing
          : html`<button class="button button-small" type="button" @click=${() => editor.showManifest()}>
              ${e("miniApp_showManifestButton")}
            </button>`
      }
    </div>
  `;
}

function tagField({ tagProblem }: AppEditor, { e }: View): Template {
  return html`
    <div class="field">
      <span class="field-label">${e("miniApp_tagsLabel")}</span>
      <div data-part="tags"></div>
      ${
        tagProblem
          ? html`<span class="field-error" role="alert">${icon("warning-circle")}${e(tagProblem)}</span>`
          : html`<span class="field-hint">${e("miniApp_tagsCountRequirement")} ${e("miniApp_tagsInstructions")}</span>`
      }
    </div>
  `;
}
