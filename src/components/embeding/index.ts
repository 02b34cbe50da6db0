/** Asks for one thing to put into what somebody is writing: pictures, a link or an amount. */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started, TemplateData } from "../../frame/screen";
import { phonePictures } from "../../platform/posts/picture-editing";
import { offerFocus } from "../../ui/focus";
import { Form } from "../../ui/forms/form";
import { amount } from "../../ui/forms/number-fields";
import { link } from "../../ui/forms/text-fields";
import { html, nothing, type Template } from "../../ui/html";
import { resize } from "../../ui/picture-conversion";
import { PictureField } from "../../ui/picture-field";
import type { WindowDescriptor } from "../../ui/widgets";
import type { EmbeddingQuestion } from "./options";

const ENDINGS = ["png", "jpeg", "jpg", "gif", "avif"];
const SIDE = 1080;
const ANY_SIZE = { width: Infinity, height: Infinity };
const LABELS = { images: "e13177", url: "e13102", donate: "wsamountof" } as const;
/** Milliseconds until the window has come to rest. */
const ARRIVED = 300;

interface Data {
  readonly content: Template;
  /** Pictures may be dropped anywhere in the window. */
  readonly pictures: PictureField | undefined;
  readonly isWorking: boolean;
  readonly add: (event: Event) => void;
}

export default nModule("embeding", { create: (screen) => new Embedding(screen), index });

class Embedding {
  readonly #screen: Screen<"embeding">;
  #question: EmbeddingQuestion = { type: "images" };
  #form: Form<{ url: ReturnType<typeof link>; donate: ReturnType<typeof amount> }> | undefined;
  #pictures: PictureField | undefined;
  /** Id of the picture that was chosen last. */
  #latest = 0;
  #isWorking = false;
  #draw = () => {};

  constructor(screen: Screen<"embeding">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", label: this.#screen.e(LABELS[this.#question.type]), noButtons: true };
  }

  getdata({ essenseData, scope }: OpeningOf<"embeding">): Data {
    const { e } = this.#screen;
    const { type, value } = (this.#question = { type: "images", ...essenseData });
    const draw = () => this.#draw();
    if (type === "images") this.#pictures = this.#choosing(scope);
    else
      this.#form = new Form(
        e,
        () => ({
          url: link({ label: e("e13102") }),
          donate: amount({ label: e("wsamountof"), placeholder: "0", decimals: 3 }),
        }),
        // A link is finished when its field is left; an amount waits for the button
        { draw, changed: (key) => key === "url" && void this.#add() },
        value ? { [type]: { words: value } } : {},
      );
    return this.#data;
  }

  init({ draw, scope }: Started<"embeding", Data>): void {
    const { type } = this.#question;
    this.#draw = () => draw(this.#data);
    if (type !== "images") scope.timeout(() => offerFocus(this.#form?.control(type)), ARRIVED);
  }

  get #data(): Data {
    const { type } = this.#question;
    const content = type === "images" ? this.#pictures?.draw() : this.#form?.draw(type);
    const add = (event: Event) => {
      event.preventDefault();
      void this.#add();
    };
    return { content: content ?? html``, pictures: this.#pictures, isWorking: this.#isWorking, add };
  }

  #choosing(scope: OpeningOf["scope"]): PictureField {
    const { app, e } = this.#screen;
    const { value, ext = ENDINGS, multiple = true, noresize, quality, maxw = SIDE, maxh = SIDE } = this.#question;
    // With `quality` pictures are made smaller once, in the end, and not here already
    const box = noresize || quality !== undefined ? ANY_SIZE : { width: maxw, height: maxh };
    return new PictureField(
      { label: e("e13177"), single: !multiple, endings: ext, box, ...phonePictures(app, !multiple) },
      { e, draw: () => this.#draw(), changed: () => this.#picked() },
      scope,
      value ? [value] : [],
    );
  }

  /**
   * Called when the pictures have changed. When all that were chosen together are ready, they are answered without
   * another press, unless one was refused.
   */
  #picked(): void {
    const { pictures = [], isBusy, problem } = this.#pictures ?? {};
    const last = pictures.at(-1);
    // Only chosen files have names. The picture that was there from the beginning has none
    if (isBusy || !last?.name || last.id <= this.#latest) return;
    this.#latest = last.id;
    if (!problem) void this.#add();
  }

  async #add(): Promise<void> {
    if (this.#isWorking) return;
    const { type } = this.#question;
    if (type === "images") {
      this.#isWorking = true;
      this.#draw();
      const finished = await this.#finished().catch(() => undefined);
      this.#isWorking = false;
      return finished ? this.#screen.answer(finished) : this.#draw();
    }
    const values = this.#form?.check();
    if (values) this.#screen.answer([type === "url" ? values.url : (this.#form?.entries[type]?.words ?? "")]);
  }

  async #finished(): Promise<readonly string[]> {
    const { noresize, quality, maxw = SIDE, maxh = SIDE } = this.#question;
    const pictures = (await this.#pictures?.settled()) ?? [];
    if (noresize || quality === undefined) return pictures;
    // As a JPEG a GIF would stand still
    const anew = async (picture: string) =>
      picture.startsWith("data:image/gif") ? picture : resize(picture, maxw, maxh, "jpeg", quality);
    return Promise.all(pictures.map(anew));
  }
}

function index({ e, content, pictures, isWorking, add }: TemplateData<Data, "embeding">): Template {
  return html`
    <form class="stack" novalidate @submit=${add} @drop=${pictures?.drop} @paste=${pictures?.paste}>
      ${content}
      <div class="row">
        <button class="button button-strong push" aria-busy="${isWorking ? "true" : nothing}">${e("add")}</button>
      </div>
    </form>
  `;
}
