/**
 * Puts a video or a recording on the network's servers, from this device or from a link, and hands its link to whoever
 * waits for it.
 */
import { codeOf } from "../../base/coded-error";
import { preCheck } from "../../base/film-probe";
import { Scope } from "../../base/scope";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { tell } from "../../page/listeners";
import { Limits, type Advice } from "../../platform/people/limits";
import { Form } from "../../ui/forms/form";
import { link } from "../../ui/forms/text-fields";
import { element, html } from "../../ui/html";
import type { WindowDescriptor, Wnd } from "../../ui/widgets";
import { failureNote, failureText } from "../../video/failure-text";
import type { Quota } from "../../video/peertubeHandler.service";
import { uploadMade, type Transcoded } from "../../video/transcoding";
import type { VideoFile } from "../../video/uploader";
import type { VideoUploader } from "../../video/uploader";
import { checked, type Chosen } from "./chosen-file";
import { firstPicture } from "./first-picture";
import type { UploadWindow } from "./options";
import { index, percent, stageText, type Data, type State } from "./templates";
import "../../ui/kit/video-files.css";
import "../../ui/kit/writing.css";
import "./index.css";

/**
 * Bytes that are sent at a time, multiples of 256. Phones send less, so that less is lost when the connection breaks.
 */
const CHUNK = { touch: 524_288, wide: 2_097_152 };
/** So many milliseconds people see that the upload is complete. */
const DONE = 300;

let running: UploadWindow | undefined;

export default nModule("uploadpeertube", {
  create: (screen) => new Upload(screen),
  index,
  hooks: {
    get running() {
      return running;
    },
  },
});

class Upload {
  readonly #screen: Screen<"uploadpeertube">;
  readonly #title = element(html`<span><span class="upload-name"></span><span class="upload-state"></span></span>`);
  readonly #form: Form<{ link: ReturnType<typeof link> }>;
  #state: State = { name: "entering" };
  #isAudio = false;
  #canHide = true;
  #quota: Quota | undefined;
  #unfinished: string | undefined;
  #problem = "";
  /** Open while something is under way. */
  #work: Scope | undefined;
  #uploader: VideoUploader | undefined;
  #wnd: Wnd | undefined;
  #el: HTMLElement | undefined;
  #scope = new Scope();
  #draw = (_: Data) => {};

  constructor(screen: Screen<"uploadpeertube">) {
    this.#screen = screen;
    this.#form = new Form(
      screen.e,
      () => ({ link: link({ label: screen.e("importInputLabel"), placeholder: "https://", required: true }) }),
      { draw: () => this.#state.name === "linking" && this.#show({ name: "linking", field: this.#form.draw() }) },
    );
  }

  readonly handle: UploadWindow = {
    clbks: { added: new Map(), closed: new Map() },
    uploading: () => this.#work !== undefined,
    cancel: () => this.#cancel(),
    show: () => this.#wnd?.show(),
    close: () => this.#screen.close(),
  };

  get wnd(): WindowDescriptor {
    return {
      class: "normalizedmobile uploadpeertube",
      showbetter: true,
      header: this.#title,
      allowHide: this.#canHide,
      noButtons: true,
      // Not only in `onclose`: this window is still moving away when the next one may be opened
      close: () => this.#leave(),
      onclose: () => tell(this.handle.clbks.closed),
    };
  }

  getdata({ essenseData: { isAudio = false, allowHide = true } }: OpeningOf<"uploadpeertube">): Data {
    if (running) {
      running.show();
      throw notShown();
    }
    this.#isAudio = isAudio;
    this.#canHide = allowHide;
    this.#name();
    return this.#data;
  }

  init({ draw, el, wnd, scope }: Started<"uploadpeertube", Data>): void {
    const { mobile, settings } = this.#screen;
    running = this.handle;
    scope.own(() => this.#leave());
    this.#draw = draw;
    this.#el = el;
    this.#wnd = wnd;
    this.#scope = scope;
    settings.delete("common", "lastuploadedvideo");
    mobile.unsleep(true);
    scope.own(() => {
      // What has arrived stays on the server, for when the same file is chosen again
      this.#uploader?.destroy();
      this.#end();
      mobile.unsleep(false);
    });
    void this.#enter();
  }

  #leave(): void {
    if (running === this.handle) running = undefined;
  }

  // ---------- Whether the account may upload ----------

  async #enter(): Promise<void> {
    const { peertubeHandler } = this.#screen.sdk;
    this.#problem = "";
    this.#show({ name: "entering" });
    try {
      await this.#scope.wait(peertubeHandler.me());
      this.#show({ name: "idle" });
      void this.#readLimits();
    } catch (error) {
      if (this.#scope.closed) return;
      peertubeHandler.clear();
      const { Logger, app, e } = this.#screen;
      Logger.error({ err: "PEERTIBE_AUTH_ERROR_VIDEOELEMENT", code: 501, payload: failureNote(error) });
      const { balance, reputation } = await new Limits(app)
        .canincrease({ template: "video" })
        .catch((): Advice => ({}));
      if (this.#scope.closed) return;
      // What the account lacks is explained below. The server's own words would only give another reason for the same
      const isServers = !balance && !reputation && !["network", "usersMe"].includes(String(codeOf(error)));
      this.#problem = isServers ? failureText(error, e) : "";
      this.#show({ name: "refused" });
      // The place for the explanation has to be drawn first
      this.#scope.timeout(() => this.#explain(), 50);
    }
  }

  #explain(): void {
    const place = this.#el?.querySelector<HTMLElement>("[data-refusal]");
    if (place) void this.#screen.embed("abilityincrease", place, { template: "video" }).catch(() => {});
  }

  async #readLimits(): Promise<void> {
    const { peertubeHandler } = this.#screen.sdk;
    const [quota, unfinished] = await Promise.all([
      peertubeHandler.checkQuota().catch(() => undefined),
      peertubeHandler.unfinished(),
    ]);
    [this.#quota, this.#unfinished] = [quota, unfinished[0]];
    this.#show(this.#state);
  }

  // ---------- From this device ----------

  async #take(file: File | undefined): Promise<void> {
    if (this.#work) return;
    const chosen = await checked(file);
    if (this.#work || this.#scope.closed) return;
    if (typeof chosen === "string") {
      this.#problem = this.#screen.e(chosen as "videoSelectError");
      return this.#show(this.#state);
    }
    const kind = chosen.isAudio ? "Audio" : "Video";
    await this.#run(`upload${kind}Progress_start`, chosen.file, 401, async (work) => {
      this.#screen.mobile.backgroundMode("mediaUploading");
      work.own(() => this.#screen.mobile.backgroundMode(false));
      // The page would take it along, so browsers ask first. The desktop's window can't ask: it would only stay open
      if (!this.#screen.app.electronview) work.listen(window, "beforeunload", (event) => event.preventDefault());
      void firstPicture(chosen, work).then((picture) => picture && this.#progress({ picture }));
      const smaller = await this.#transcode(chosen, work);
      const upload = (film: VideoFile, read?: Transcoded["getChunk"]) =>
        this.#upload(film, read, `upload${kind}Progress_uploading`);
      return smaller ? uploadMade(chosen.file, smaller, upload, work) : upload(chosen.file);
    });
  }

  /** Makes the film smaller on the desktop, if the person wants that. If it fails, the file is sent as it is. */
  async #transcode({ file, isAudio }: Chosen, work: Scope): Promise<Transcoded | undefined> {
    const { app, sdk } = this.#screen;
    if (isAudio || !app.electronview || !sdk.usersettings.meta.videoTranscoding.value) return undefined;
    const progress = (stage: "binaries" | "processing", done: number) =>
      this.#progress({ stage: `uploadVideoProgress_${stage}`, done });
    return work.wait(sdk.transcoder.run(file, { preCheck, progress, signal: work.signal }).catch(() => undefined));
  }

  async #upload(film: VideoFile, read: Transcoded["getChunk"] | undefined, stage: LabelKey): Promise<string> {
    const { app, sdk } = this.#screen;
    // An earlier upload of a film that can't be read any more is of no use
    void this.#uploader?.cancel().catch(() => {});
    this.#progress({ stage, done: 0 });
    this.#uploader = await sdk.peertubeHandler.uploader(film, {
      loadProgress: (done) => this.#progress({ done }),
      waiting: (isWaiting) => this.#progress({ isWaiting }),
      chunkScalingCalculator: () => (app.mobileview || app.shell.kind === "phone" ? CHUNK.touch : CHUNK.wide),
      ...(read && { chunkRequestor: read }),
    });
    return this.#uploader.uploadChunked();
  }

  // ---------- From elsewhere ----------

  async #import(address: string): Promise<void> {
    await this.#run("importingVideo", undefined, 402, ({ signal }) =>
      this.#screen.sdk.peertubeHandler.import(address, { signal, progress: (done) => this.#progress({ done }) }),
    );
  }

  // ---------- Both ----------

  async #run(
    stage: LabelKey,
    file: File | undefined,
    code: number,
    task: (work: Scope) => Promise<string>,
  ): Promise<void> {
    const { Logger, e, widgets } = this.#screen;
    const work = (this.#work = this.#scope.child());
    this.#problem = "";
    if (this.#wnd) this.#wnd.minimizeOnBgClick = this.#canHide;
    this.#show({ name: "working", stage, done: 0, isWaiting: false, ...(file && { file }) });
    try {
      const video = await work.wait(task(work));
      this.#progress({ done: 1, isWaiting: false });
      work.timeout(() => void this.#hand(video), DONE);
    } catch (error) {
      // The person has stopped the work, and needn't be told
      if (work.closed) return;
      Logger.error({ err: code === 401 ? "videoUploadError" : "videoImportError", code, payload: failureNote(error) });
      this.#end();
      this.#problem = failureText(error, e);
      // The address stays in its field, for people who have mistyped it
      this.#show(file ? { name: "idle" } : { name: "linking", field: this.#form.draw() });
      if (!this.#isHidden) return;
      widgets.sitemessage(this.#problem);
      this.#screen.close();
    }
  }

  /** Hands the link to those who wait for it. If nobody does, the next composer finds it. */
  async #hand(video: string): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    const { added } = this.handle.clbks;
    const isAwaited = added.size > 0;
    await sdk.videos.uploaded(video, isAwaited).catch(reportError);
    this.#end();
    tell(added, video);
    if (!isAwaited && this.#isHidden) widgets.sitemessage(e("importingVideoSuccess"));
    this.#screen.close();
  }

  #cancel(): void {
    if (!this.#work) return;
    void this.#uploader?.cancel().catch(() => {});
    this.#end();
    this.#problem = "";
    this.#show({ name: "idle" });
    void this.#readLimits();
  }

  #end(): void {
    this.#work?.close();
    this.#work = undefined;
    this.#uploader = undefined;
    if (this.#wnd) this.#wnd.minimizeOnBgClick = false;
  }

  get #isHidden(): boolean {
    return this.#wnd?.el?.classList.contains("hiddenState") === true;
  }

  #progress(news: Partial<State & { name: "working" }>): void {
    if (this.#state.name === "working" && this.#work) this.#show({ ...this.#state, ...news });
  }

  #show(state: State): void {
    this.#state = state;
    this.#name();
    this.#draw(this.#data);
  }

  /** Writes the window's title. Of a minimized window it is all that can be seen, so it tells how far the work is. */
  #name(): void {
    const { e } = this.#screen;
    const [name, state] = this.#title.children;
    const title = e(this.#isAudio ? "uploadNewAudio" : "uploadNewVideo");
    if (name) name.textContent = title;
    const now = this.#state;
    if (!state) return;
    if (now.name !== "working") return void (state.textContent = title);
    // The title has room for one word
    const stage = now.stage.endsWith("_uploading") ? "uploadVideoProgress" : now.stage;
    state.textContent = now.isWaiting ? e("uploadCut") : `${percent(now.done)} · ${stageText(stage, e)}`;
  }

  get #data(): Data {
    return {
      now: this.#state,
      isAudio: this.#isAudio,
      quota: this.#quota,
      unfinished: this.#unfinished,
      problem: this.#problem,
      on: this.#on,
    };
  }

  readonly #on: Data["on"] = {
    choose: ({ currentTarget }) => {
      const input = currentTarget as HTMLInputElement;
      const file = input.files?.[0];
      // Otherwise the same file couldn't be chosen again
      input.value = "";
      void this.#take(file);
    },
    drop: (event) => {
      event.preventDefault();
      void this.#take(event.dataTransfer?.files[0]);
    },
    link: () => {
      this.#problem = "";
      this.#show({ name: "linking", field: this.#form.draw() });
    },
    import: (event) => this.#form.submit(({ link: address }) => void this.#import(address))(event),
    back: () => this.#show({ name: "idle" }),
    cancel: () => this.#cancel(),
    again: () => void this.#enter(),
  };
}
