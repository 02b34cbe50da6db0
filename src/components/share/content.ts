/**
 * What stands in the composer: words, pictures, a link, a poll, tags and the repost. Whatever somebody changes in it
 * comes to `changed`, and from there to the draft.
 */
import type { Scope } from "../../base/scope";
import { pollBlock } from "../../cards/post-body";
import { PostHost } from "../../cards/post-host";
import type { Screen } from "../../frame/screen";
import type { PostPart } from "../../payloads/arrangement";
import type { RecordOf } from "../../payloads/payload";
import { texts } from "../../payloads/reading";
import { Share } from "../../payloads/share";
import type { pShare } from "../../payloads/shown-post";
import { pictureEditing } from "../../platform/posts/picture-editing";
import { Form } from "../../ui/forms/form";
import { writing } from "../../ui/forms/writing";
import { nothing } from "../../ui/html";
import { findAndReplaceLinkClearReverse } from "../../ui/linked-text";
import { PictureField } from "../../ui/picture-field";
import { valueOf } from "../../ui/picture-steps";
import { Arranging } from "./arranging";
import { finishedPart } from "./found-in-text";
import { LinkPart, type LinkWay } from "./link-part";
import { askForPoll, fieldsOf } from "./poll-question";
import { TagField } from "./tag-field";

interface Writer {
  isSending(): boolean;
  draw(): void;
  /** Called when something in the post has changed. */
  changed(): void;
  /** Called when pictures were added or have been made small. */
  keepPictures(): void;
  /** Called when the parts stand in another order. */
  arranged(): void;
}

/** The order of the parts in a post that shows a video. */
const VIDEO_ORDER = ["i", "u", "cm", "p"] as const;
const BOX = { width: 1080, height: 1080 };

export class PostContent {
  readonly screen: Screen<"share">;
  readonly host: PostHost;
  readonly #writer: Writer;
  readonly #scope: Scope;
  readonly #form: Form<{ caption: ReturnType<typeof writing>; message: ReturnType<typeof writing> }>;
  post: Share;
  pictures: PictureField;
  #picturesScope: Scope;
  readonly link: LinkPart;
  readonly tags: TagField;
  readonly arranging: Arranging;
  /** Why the post can't go as it stands. */
  problem = "";
  /** The words in which tags and links were looked for last. */
  #read = "";
  /** What the browser is about to change the words by. */
  #way: LinkWay;
  /** What somebody has written of a poll that isn't created yet. */
  #pollFields: readonly string[] = [];
  #el: HTMLElement | undefined;

  constructor(screen: Screen<"share">, post: Share, writer: Writer, scope: Scope) {
    const { e } = screen;
    this.screen = screen;
    this.host = new PostHost(screen);
    this.#writer = writer;
    this.#scope = scope;
    this.post = post;
    this.link = new LinkPart(this, scope);
    this.tags = new TagField(this);
    this.#form = new Form(
      e,
      () => {
        const disabled = writer.isSending();
        return {
          caption: writing({ label: e("scaption"), placeholder: e("scaption"), isBare: true, disabled }),
          message: writing({
            label: e("whatsnew"),
            placeholder: e(this.repost ? "whatsnewrepost" : "whatsnew"),
            isBare: true,
            disabled,
          }),
        };
      },
      { draw: () => this.#typed() },
    );
    this.#picturesScope = scope.child();
    this.pictures = this.#pictureField([]);
    this.arranging = new Arranging(
      {
        order: () => this.post.settings.a,
        has: (part) => this.#has[part](),
        change: (order) => {
          this.post.settings.a = order;
          this.changed();
          writer.arranged();
        },
        draw: () => this.draw(),
      },
      scope,
    );
  }

  draw(): void {
    this.#writer.draw();
  }

  /** Called when somebody has changed something: what was wrong may be right now. */
  changed(): void {
    this.problem = "";
    this.#keep();
  }

  #keep(): void {
    // Addresses, or data while a picture isn't uploaded or couldn't be
    this.post.images.set([...this.pictures.values]);
    this.#writer.changed();
  }

  // ---------- As it is kept ----------

  read(): RecordOf {
    const { unwanted } = this.link;
    const pollFields = this.#pollFields;
    return {
      ...this.post.export(true),
      ...(unwanted.length > 0 && { unwanted }),
      ...(pollFields.length > 0 && { pollFields }),
    };
  }

  take(draft: RecordOf): void {
    this.post.import(draft);
    this.link.unwanted = texts(draft["unwanted"]);
    this.#pollFields = texts(draft["pollFields"]);
  }

  /** Begins another post, empty but for what it reposts. */
  begin(repost: string): void {
    this.link.unwanted = this.#pollFields = [];
    this.post = new Share(this.screen.localization.key);
    if (repost) this.post.repost.set(repost);
  }

  /** The post as text, to tell whether something has changed. */
  get state(): string {
    return stateOf(this.post);
  }

  /** Somebody has written in the poll's dialog and hasn't created it. */
  get hasBegunPoll(): boolean {
    return this.#pollFields.length > 0;
  }

  /** Makes the fields and pictures anew from the post. */
  show(): void {
    this.#showWords();
    this.#picturesScope.close();
    this.#picturesScope = this.#scope.child();
    this.pictures = this.#pictureField(this.post.images.v);
  }

  /** The same while somebody may be writing: pictures that are being made small stay. */
  follow(): void {
    this.#showWords();
    this.pictures.follow(this.post.images.v);
    this.draw();
  }

  // ---------- Words ----------

  #showWords(): void {
    const { caption, message } = this.post;
    const words = typeof message.v === "string" ? message.v : "";
    this.#read = words;
    this.#form.set({ caption: caption.v, message: words });
    this.tags.refresh();
  }

  /** The words as they are stored: links to the own site in their short form. */
  stored(words: string): string {
    return findAndReplaceLinkClearReverse(words, this.screen.nav.ownLinks);
  }

  /** For `@beforeinput`. Phones' keyboards type what they offer from the clipboard, all at once. */
  readonly noteWay = ({ data, inputType }: InputEvent): void => {
    const isPasted =
      /^insertFrom(?:Paste|Drop)$/.test(inputType) || (inputType === "insertText" && data?.includes("://"));
    this.#way = isPasted ? "pasted" : inputType.startsWith("history") ? "undone" : undefined;
  };

  #typed(): void {
    const { message, caption } = this.#form.values;
    const { post } = this;
    const way = this.#way;
    this.#way = undefined;
    const isNews = message !== post.message.v || caption !== post.caption.v;
    if (!isNews) return this.draw();
    post.message.set(message);
    post.caption.set(caption);
    const control = this.control();
    const caret = control instanceof HTMLTextAreaElement ? control.selectionStart : message.length;
    const finished = finishedPart(message, caret);
    const isRead = finished === this.#read;
    this.#read = finished;
    if (!isRead) this.tags.takeFrom(finished);
    // A pasted link shows at once, though no blank follows it
    if (way) this.link.takeFrom(message, way);
    else if (!isRead) this.link.takeFrom(finished);
    this.changed();
  }

  /**
   * Called before sending: takes the last word, which may be a tag or a link, and what is still typed in the field for
   * tags. Answers false if that isn't taken, or if a poll is begun: its writer has to create it or give it up.
   */
  finish(): boolean {
    this.tags.takeFrom(this.words);
    this.link.takeFrom(this.words);
    if (!this.tags.finish()) return false;
    if (this.hasBegunPoll) this.askForPoll();
    return !this.hasBegunPoll;
  }

  get words(): string {
    return this.#form.values.message;
  }

  set words(message: string) {
    this.#form.set({ message });
  }

  /** Where people write. */
  control(key: "caption" | "message" = "message"): HTMLElement | undefined {
    return this.#form.control(key);
  }

  get hasCaption(): boolean {
    return this.post.caption.v !== "" || this.post.itisvideo() || this.post.itisaudio();
  }

  drawField(key: "caption" | "message") {
    return this.#form.draw(key);
  }

  // ---------- Parts ----------

  /** Which parts there are. Where people write is always there. */
  readonly #has: Readonly<Record<PostPart, () => boolean>> = {
    cm: () => true,
    r: () => this.repost !== "",
    i: () => this.pictures.pictures.length > 0,
    u: () => this.post.url.v !== "",
    p: () => pollBlock(this.post.poll.v) !== nothing,
  };

  get isEmpty(): boolean {
    const { message, caption, repost, url, tags } = this.post;
    const hasParts = tags.v.length > 0 || this.#has.i() || this.#has.p() || this.hasBegunPoll;
    return !(message.v || caption.v || repost.v || url.v || hasParts);
  }

  takeVideo(link: string, name = ""): void {
    const { post } = this;
    post.url.set(link);
    post.settings.a = VIDEO_ORDER;
    post.images.set([]);
    post.repost.set("");
    if (!post.caption.v) post.caption.set(this.stored(name));
  }

  get repost(): string {
    return this.post.repost.v;
  }

  async loadRepost(): Promise<void> {
    if (!this.repost) return;
    const show = () => {
      if (!this.#scope.closed) this.draw();
    };
    await Promise.all([this.host.load([this.repost]), this.host.loadLinks().catch(() => {})]);
    show();
    // A post that was known may still lack its author
    this.host.complete([this.repost], this.#scope, show);
  }

  #pictureField(values: readonly string[]): PictureField {
    const { e, sdk, app } = this.screen;
    const draw = () => {
      this.#writer.keepPictures();
      this.draw();
    };
    return new PictureField(
      { label: e("saddimages"), isQuiet: true, box: BOX, upload: sdk.imageUploader.upload, ...pictureEditing(app) },
      // Uploads end by themselves, and make nothing right. One more or one less may
      {
        e,
        draw,
        changed: () => (this.pictures.values.length === this.post.images.v.length ? this.#keep() : this.changed()),
      },
      this.#picturesScope,
      values,
    );
  }

  /** Opens a pressed picture in the gallery, with the others beside it. */
  readonly showPicture = ({ target }: Event): void => {
    if (!(target instanceof HTMLImageElement)) return;
    const place = [...(this.#el?.querySelectorAll(".thumb") ?? [])].findIndex((thumb) => thumb.contains(target));
    const [picture] = this.pictures.pictures.slice(place, place + 1).flatMap(({ step }) => valueOf(step));
    if (!picture) return;
    const essenseData = {
      images: this.pictures.values.map((src) => ({ src })),
      idName: "src",
      initialValue: picture,
    } as const;
    void this.screen.nav.api.load({ id: "imagegallery", inWnd: true, history: true, essenseData }).catch(() => {});
  };

  /** Opens the dialog for the poll, with the one that is there or with what somebody has begun to write. */
  askForPoll(): void {
    const there = fieldsOf(this.post.poll.v);
    askForPoll(this.screen, {
      fields: this.hasBegunPoll ? this.#pollFields : there,
      isBegun: this.hasBegunPoll,
      typed: (fields) => {
        // Whoever empties all fields has given the poll up
        const isNews = fields.some(Boolean) && fields.some((words, place) => words !== (there[place] ?? ""));
        if (!isNews && !this.hasBegunPoll) return;
        this.#pollFields = isNews ? fields : [];
        this.changed();
      },
      created: (poll) => {
        this.#pollFields = [];
        this.post.poll.set(poll);
        this.changed();
      },
      removed: () => this.removePoll(),
    });
  }

  removePoll(): void {
    this.#pollFields = [];
    this.post.poll.set({});
    this.changed();
  }

  /** Called after each drawing. */
  drawn(el: HTMLElement | undefined): void {
    this.#el = el;
    this.arranging.drawn(el);
    this.tags.drawn(el);
  }

  /** The post as readers will see it. */
  get shown(): pShare {
    return this.post.alias();
  }

  /** The post as it is sent, with links to the own site in their short form. */
  get sent(): Share {
    const { post } = this;
    const words = typeof post.message.v === "string" ? this.stored(post.message.v) : post.message.v;
    const sent = new Share(post.language.v);
    sent.import({ ...post.export(true), message: words, caption: this.stored(post.caption.v) });
    sent.aliasid = post.aliasid;
    sent.time = post.time;
    return sent;
  }
}

export function stateOf(post: Share): string {
  return JSON.stringify(post.export(true));
}
