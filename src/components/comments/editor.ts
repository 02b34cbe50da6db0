/**
 * The field in which somebody writes a comment, an answer or a change of an own comment. What stands in it is kept on the device with
 * every letter, and goes only once it is on its way to the chain.
 */
import { codeOf } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import { rifticker } from "../../page/ticker";
import { Comment } from "../../payloads/comment";
import type { Outcome } from "../../platform/money/orders.service";
import { markOf, recordOf, type Draft, type DraftKey, type Drafts } from "../../platform/posts/comment-drafts";
import { Keeping } from "../../platform/posts/keeping";
import { Form } from "../../ui/forms/form";
import { writing } from "../../ui/forms/writing";
import type { Template } from "../../ui/html";
import { focused } from "../../ui/focus";
import { findAndReplaceLinkClearReverse } from "../../ui/linked-text";
import type { FindPeople } from "../../ui/mentions";
import { pictureEditing } from "../../platform/posts/picture-editing";
import { PictureField } from "../../ui/picture-field";
import { drawEditor } from "./editor-template";

export interface EditorAbout {
  readonly key: DraftKey;
  /** The comment at the top of the thread, the one that is answered, and the one that is changed. */
  readonly parentid: string;
  readonly answerid: string;
  readonly id: string;
  readonly label: string;
  readonly placeholder: string;
  /** What stands in the field at first. That alone isn't worth sending. */
  readonly words: string;
  readonly images: readonly string[];
}

export interface EditorHost {
  readonly txid: string;
  /** Who gets the coins that come with a comment; nobody for the author. */
  readonly receiver: string;
  readonly drafts: Drafts;
  readonly people: FindPeople;
  draw(): void;
  /** It is on its way. */
  sent(): void;
  /** The person doesn't want to go on. */
  close(): void;
}

const LONGEST = 915;
/** So many frames `focus` waits for the field to be drawn. */
const PATIENCE = 120;
/** For so many milliseconds after a letter the field doesn't show what another tab has written. */
const TYPING = 1000;
const LEAST_COINS = 0.1;
const BOX = { width: 1920, height: 1920 };
const LINK = /[-\w@:%+.~#?&/=]{2,256}\.[a-z]{2,4}\b(?:\/[-\w@:%+.~#?&/=]*)?/i;

export class CommentEditor {
  readonly about: EditorAbout;
  readonly screen: Screen<"comments">;
  readonly host: EditorHost;
  readonly #form: Form<{ words: ReturnType<typeof writing> }>;
  readonly #scope: Scope;
  /** Ends the pictures of the comment that is being written. */
  #writing: Scope;
  pictures: PictureField;
  /** Stands in the field until somebody writes. */
  #start: string;
  #order = makeid();
  coins = 0;
  isSending = false;
  /** Stands in the empty field in place of the usual hint. */
  hint = "";
  /** Somebody has touched it: what it offers beside the words is shown. */
  isOpen: boolean;
  /** Why nobody will get to read it. */
  warning = "";
  readonly #keeping: Keeping;
  /** The draft as this field has written or shown it last: only what differs is written. */
  #kept = "";
  /** The draft as the device gives it back, perhaps without some pictures. If that differs, another tab has written. */
  #found = "";
  #typedAt = 0;

  constructor(screen: Screen<"comments">, about: EditorAbout, host: EditorHost, scope: Scope, isOpen: boolean) {
    const { e } = screen;
    this.screen = screen;
    this.about = about;
    this.host = host;
    const draft = host.drafts.get(about.key);
    this.#start = draft?.words ?? about.words;
    this.#keeping = new Keeping(
      screen,
      {
        ...host.drafts.placeOf(about.key),
        by: this,
        written: () => recordOf(this.#draftOf(this.words)),
        put: () => this.#put(),
        files: () => this.pictures.files,
        isSending: () => this.isSending,
        again: () => this.#keeping.write(),
        follow: (isHere) => void this.#follow(isHere),
        changed: () => host.draw(),
      },
      scope,
    );
    this.#form = new Form(
      e,
      () => ({
        words: writing({
          label: about.label,
          placeholder: this.hint || about.placeholder,
          isBare: true,
          isFixed: this.isSending,
          people: host.people,
          value: this.#start,
        }),
      }),
      {
        draw: () => {
          if (this.#keep()) this.#typedAt = Date.now();
          host.draw();
        },
      },
    );
    this.#scope = scope;
    this.#writing = scope.child();
    this.pictures = this.#pictures(draft?.images ?? about.images);
    if (draft) {
      this.#order = draft.order || this.#order;
      this.coins = draft.coins;
    }
    this.#kept = this.#found = draft ? JSON.stringify(draft) : "";
    this.isOpen = isOpen || this.hasContent;
    if (draft) void this.#learn().catch(() => {});
    this.#keeping.begin();
    void host.drafts.files(about.key).then((files) => files.length > 0 && this.pictures.add(files));
  }

  #pictures(values: readonly string[]): PictureField {
    const { app, e, sdk } = this.screen;
    return new PictureField(
      { label: e("picturesAdd"), isQuiet: true, box: BOX, upload: sdk.imageUploader.upload, ...pictureEditing(app) },
      {
        e,
        draw: () => {
          this.#keeping.keepFiles();
          this.host.draw();
        },
        changed: () => this.#keep(),
      },
      this.#writing,
      values,
    );
  }

  get words(): string {
    return this.#form.values.words;
  }

  /** The device has no room for it: it will be gone with the page. */
  get isUnkept(): boolean {
    return this.#keeping.kept === "no";
  }

  /** More than it began with. */
  get hasContent(): boolean {
    const { words, images } = this.about;
    const isSame = this.pictures.values.join(" ") === images.join(" ");
    return this.words.trim() !== words.trim() || !isSame || this.pictures.isBusy || this.coins > 0;
  }

  /** Characters that are left. */
  get room(): number {
    return LONGEST - this.words.length;
  }

  draw(): Template {
    return drawEditor(this, this.#form.draw("words"));
  }

  get control(): HTMLElement | undefined {
    return this.#form.control("words");
  }

  /** Settles when the field has the focus. It may have to be drawn first, once the names around it are loaded. */
  async focus(): Promise<void> {
    for (let frame = 0; frame < PATIENCE && !this.#isReady; frame += 1) await rifticker.frame();
    const { control } = this;
    if (!(control instanceof HTMLTextAreaElement) || this.#scope.closed) return;
    control.focus({ preventScroll: true });
    control.setSelectionRange(control.value.length, control.value.length);
  }

  /** After sending the pressed button is disabled and loses the focus, which goes back to the field. */
  async #holdFocus(): Promise<void> {
    await rifticker.frame();
    await rifticker.frame();
    if (!focused()) await this.focus();
  }

  get #isReady(): boolean {
    return this.#scope.closed || (this.control instanceof HTMLTextAreaElement && !this.control.readOnly);
  }

  /** The person gives up what they have written. */
  forget(): void {
    this.#keeping.end();
    this.host.drafts.drop(this.about.key, this);
    this.#order = makeid();
    this.coins = 0;
    this.#writing.close();
    this.#writing = this.#scope.child();
    this.pictures = this.#pictures(this.about.images);
    this.#start = this.about.words;
    this.#form.clear();
    this.#kept = this.#found = "";
  }

  open = (): void => {
    if (this.isOpen) return;
    this.isOpen = true;
    this.host.draw();
  };

  /** Coins that come with the comment, paid in the same transaction. */
  give = async (): Promise<void> => {
    const { nav, widgets, e } = this.screen;
    const { receiver } = this.host;
    const gift = await nav.api.ask("donate", { receiver, value: this.coins, donatemode: true }).catch(() => undefined);
    if (!gift) return;
    if (gift.value > 0 && gift.value < LEAST_COINS) return void widgets.sitemessage(e("minZelt", LEAST_COINS));
    this.coins = gift.value || 0;
    this.#keep();
    this.host.draw();
  };

  send = async (): Promise<void> => {
    if (this.isSending) return;
    const { e, sdk, widgets, platform } = this.screen;
    const isByKey = Boolean(this.control?.closest("form")?.querySelector(":focus-visible"));
    this.#setSending(true);
    try {
      await this.pictures.settled();
      const comment = this.#comment();
      const isEmpty = !this.hasContent && !this.about.id;
      const problem = isEmpty ? "content" : comment.validation();
      if (problem) return void widgets.sitemessage(e(problem === "messagelength" ? "e13030" : "e13029"));
      if (sdk.user.reputationBlockedMe()) return void widgets.sitemessage(e("lockedaccount"));
      this.#keep();
      const sent = await sdk.comments.send(comment, this.#order);
      // Another tab has sent this order with other words: those here are still to be sent
      if (sent.message !== comment.alias().message) return this.#renew();
      if (comment.donate.v.length > 0) platform.sounds?.play("donate");
      this.#end();
      if (isByKey && this.about.key === "new") void this.#holdFocus();
      // What still waits says so in the thread
      if (!sent.relay) widgets.successCheck();
    } catch (error) {
      const code = codeOf(error);
      // Another tab or an earlier press has sent it already
      if (code === "actions_completed") return this.#leaveSent(await sdk.orders.find(this.#order));
      // The thread was closed while pictures were on their way: all of it is kept
      if (code === "closed") return;
      this.#keepRefused();
      platform.errorHandler(code === "actions_noinputs_wait" ? "actions_noinputs_wait_comment" : error);
    } finally {
      if (this.isSending) {
        this.#setSending(false);
        void this.focus();
      }
    }
  };

  /** The order is out. Somebody may have written something else since, in another tab: that is still to be sent. */
  #leaveSent({ press }: Pick<Outcome, "press"> = {}): void {
    if (press && press.content !== markOf(this.#comment())) this.#renew();
    else this.#end();
  }

  /** The comment is on its way, so the field is emptied. If another tab has written on, its words stand there then. */
  #end(): void {
    this.isSending = false;
    const draft = this.host.drafts.get(this.about.key);
    if (draft && draft.words !== this.words) {
      this.#take(draft);
      return this.#renew();
    }
    this.forget();
    this.host.sent();
  }

  /**
   * The words that stand here are another comment than the one that was sent, so they get an order of their own. The
   * coins have gone with the other one.
   */
  #renew(): void {
    this.#order = makeid();
    this.coins = 0;
    this.#keep();
    this.host.draw();
  }

  #setSending(isSending: boolean): void {
    this.isSending = isSending;
    this.host.draw();
  }

  #comment(): Comment {
    const { txid, receiver } = this.host;
    const { id, parentid, answerid } = this.about;
    const comment = new Comment(txid);
    const words = findAndReplaceLinkClearReverse(this.words.trim(), this.screen.nav.ownLinks);
    comment.message.set(words);
    comment.url.set(LINK.exec(words)?.[0] ?? "");
    comment.images.set(this.pictures.values);
    comment.id = id;
    comment.parentid = parentid;
    comment.answerid = answerid;
    if (this.coins > 0 && !id) comment.donate.set([{ address: receiver, amount: this.coins }]);
    return comment;
  }

  /** Keeps what stands in the field. Answers whether anything in it is new. */
  #keep(): boolean {
    const { drafts } = this.host;
    const { key } = this.about;
    if (!this.hasContent) {
      const wasKept = this.#kept !== "";
      this.#keeping.end();
      if (wasKept) drafts.drop(key, this);
      this.#kept = this.#found = "";
      return wasKept;
    }
    const text = JSON.stringify(this.#draftOf(this.words));
    if (text === this.#kept) return false;
    this.#kept = text;
    this.#keeping.write();
    return true;
  }

  #put(): Promise<boolean> {
    const { drafts } = this.host;
    const { key } = this.about;
    const keeping = drafts.put(key, this.#draftOf(this.words), this);
    const note = () => (this.#found = JSON.stringify(drafts.get(key)) ?? "");
    note();
    // `put` stores the words at once and the pictures later, so the draft is looked at twice
    return keeping.finally(note);
  }

  #draftOf(words: string): Draft {
    return {
      words,
      images: this.pictures.values,
      coins: this.coins,
      order: this.#order,
      about: this.about.parentid,
    };
  }

  /** An earlier page may have closed while it sent this draft. If the comment is on its way, the field is emptied. */
  async #learn(): Promise<void> {
    const order = this.#order;
    const scope = this.#scope.child();
    await this.screen.sdk.orders.follow(
      order,
      (outcome) => {
        if (order !== this.#order) return scope.close();
        if (!outcome || outcome.status === "refused" || this.isSending) return;
        scope.close();
        this.#leaveSent(outcome);
      },
      scope,
    );
  }

  /**
   * Keeps a refused comment as a draft. If another tab has got it back already, that draft counts, so that there aren't
   * two. If it has dropped the draft, taking the comment for sent, it is written again.
   */
  #keepRefused(): void {
    const draft = this.host.drafts.get(this.about.key);
    if (draft && JSON.stringify(draft) !== this.#found) return this.#take(draft);
    if (!draft) this.#kept = "";
    this.#keep();
  }

  /** Another tab has changed the draft, or with `isHere` another field of this page. */
  async #follow(isHere = false): Promise<void> {
    await this.host.drafts.load(this.about.key);
    if (this.isSending || this.#scope.closed) return;
    const draft = this.host.drafts.get(this.about.key);
    const text = draft ? JSON.stringify(draft) : "";
    if (text === this.#found) return;
    if (!isHere && Date.now() - this.#typedAt < TYPING) {
      // If the draft is gone, the other tab has sent it: what is being written here is another comment
      this.#order = draft?.order ?? makeid();
      this.#scope.timeout(() => void this.#follow(), TYPING);
      return;
    }
    if (draft) this.#take(draft);
    else this.forget();
    this.host.draw();
  }

  #take(draft: Draft): void {
    this.#found = JSON.stringify(draft);
    this.#order = draft.order;
    this.coins = draft.coins;
    this.pictures.follow(draft.images);
    // So this tab finds nothing to write: otherwise both would answer each other without end
    this.#kept = JSON.stringify(this.#draftOf(draft.words));
    this.#form.set({ words: draft.words });
  }
}
