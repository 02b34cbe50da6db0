/** How the upload of a video looks: choosing a file, its way to the server, and why an account may not. */
import { formatBytes } from "../../base/table-text";
import type { TemplateData } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { html, icon, nothing, type Content, type Template } from "../../ui/html";
import type { Quota } from "../../video/peertubeHandler.service";
import "../../ui/kit/progress.css";

export type State =
  | { readonly name: "entering" }
  | { readonly name: "refused" }
  | { readonly name: "idle" }
  | { readonly name: "linking"; readonly field: Template }
  | {
      readonly name: "working";
      readonly stage: LabelKey;
      /** 0 to 1. */
      readonly done: number;
      /** The connection is lost. */
      readonly isWaiting: boolean;
      readonly file?: File;
      readonly picture?: string;
    };

export interface Data {
  readonly now: State;
  readonly isAudio: boolean;
  readonly quota: Quota | undefined;
  /** The name of a file whose upload was cut off. */
  readonly unfinished: string | undefined;
  readonly problem: string;
  readonly on: {
    choose(event: Event): void;
    drop(event: DragEvent): void;
    link(): void;
    import(event: Event): void;
    back(): void;
    cancel(): void;
    again(): void;
  };
}

type View = TemplateData<Data, "uploadpeertube">;

export function index(view: View): Template {
  const { now, problem, e } = view;
  return html`
    <div class="stack" style="--gap: var(--space-4)">
      ${shown(view)}
      ${problem && now.name !== "working" ? html`<p class="field-error" role="alert">${icon("warning-circle")}${problem}</p>` : nothing}
      ${now.name === "refused" ? html`<button class="button" @click=${view.on.again}>${icon("arrow-clockwise")}${e("tryagain")}</button>` : nothing}
    </div>
  `;
}

function shown(view: View): Content {
  const { now, e, on } = view;
  switch (now.name) {
    case "entering":
      return html`<div class="empty"><span class="spinner" role="status" aria-label="${e("loading")}"></span></div>`;
    case "refused":
      return html`<div data-refusal></div>`;
    case "idle":
      return choice(view);
    case "linking":
      return html`
        <form class="stack" novalidate @submit=${on.import}>
          ${now.field}
          <div class="dialog-buttons">
            <button type="button" class="button" @click=${on.back}>${e("ucancel")}</button>
            <button class="button button-strong">${e("importVideo")}</button>
          </div>
        </form>
      `;
    case "working":
      return work(view, now);
  }
}

function choice({ app, e, on, isAudio, quota, unfinished }: View): Template {
  return html`
    ${
      unfinished === undefined
        ? nothing
        : html`<p class="notice notice-accent">
            ${icon("clock-counter-clockwise")}<span>${e("uploadUnfinished", unfinished)}</span>
          </p>`
    }
    <label class="drop" @dragover=${(event: Event) => event.preventDefault()} @drop=${on.drop}>
      ${icon("cloud-arrow-up")}
      <strong>${e(isAudio ? "selectAudioFile" : "selectVideoFile")}</strong>
      ${isAudio ? nothing : html`<span class="note">${e("videoSizeAtt")}</span>`}
      <input
        class="visually-hidden upload-video-file"
        type="file"
        accept="${isAudio ? "audio/*" : "video/*,audio/*,.mkv"}"
        @change=${on.choose}
      />
    </label>
    ${
      isAudio
        ? nothing
        : html`
            <span class="between-lines">${e("or")}</span>
            <button class="button button-wide" @click=${on.link}>
              ${icon("link-simple")}${e("importVideoFromLink")}
            </button>
          `
    }
    ${quota && quota.videoQuotaDaily > 0 ? limit(quota, e, app.localization.tag) : nothing}
  `;
}

function limit({ videoQuotaDaily: most, videoQuotaUsedDaily: used }: Quota, e: View["e"], tag: string): Template {
  const done = Math.min(used / most, 1);
  return html`
    <div class="stack" style="--gap: var(--space-2)">
      <span class="row note">
        <span>${e("uploadQuota")}</span>
        <span class="push number"
          >${e("uploadQuotaUsed", { used: formatBytes(used, 1, tag), most: formatBytes(most, 1, tag) })}</span
        >
      </span>
      <span
        class="progress"
        role="progressbar"
        aria-label="${e("uploadQuota")}"
        aria-valuenow="${Math.round(done * 100)}"
        style="--done: ${done}"
      ></span>
    </div>
  `;
}

function work({ app, e, on }: View, { stage, done, isWaiting, file, picture }: State & { name: "working" }): Template {
  return html`
    ${
      file
        ? html`<div class="upload-file">
            <span class="video">${picture ? html`<img src="${picture}" alt="" />` : icon("video-camera")}</span>
            <span class="person-text">
              <strong class="person-name"><span>${file.name}</span></strong>
              <span class="person-note">${formatBytes(file.size, 1, app.localization.tag)}</span>
            </span>
          </div>`
        : nothing
    }
    <div class="stack" style="--gap: var(--space-2)">
      <span class="row"><span>${stageText(stage, e)}</span><strong class="push number">${percent(done)}</strong></span>
      <span
        class="progress"
        role="progressbar"
        aria-label="${stageText(stage, e)}"
        aria-valuenow="${Math.round(done * 100)}"
        style="--done: ${done}"
      ></span>
    </div>
    <p class="notice" role="status">
      ${icon(isWaiting ? "wifi-slash" : "info")}<span>${e(isWaiting ? "uploadWaits" : "uploadGoesOn")}</span>
    </p>
    <button class="button cancelButton" @click=${on.cancel}>${e("uploadCancel")}</button>
  `;
}

/** The name of a stage without its colon: elsewhere a number follows. */
export function stageText(stage: LabelKey, e: View["e"]): string {
  return e(stage as "importingVideo").replace(/:$/, "");
}

export function percent(done: number): string {
  return `${(Math.min(Math.max(done, 0), 1) * 100).toFixed(1)}%`;
}
