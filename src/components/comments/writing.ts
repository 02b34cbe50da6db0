/**
 * All fields of a thread in which somebody writes: one for a new comment, one below each thread for an answer, one in the place of each
 * comment that is changed. Only members have them: visitors do without the code.
 */
import type { Scope } from "../../base/scope";
import { commonuserpoints } from "../../cards/closeness";
import { face, nameOf } from "../../cards/person";
import type { Screen } from "../../frame/screen";
import type { pComment } from "../../payloads/shown-comment";
import { Drafts, type DraftKey } from "../../platform/posts/comment-drafts";
import { fieldInUse } from "../../ui/focus";
import { html, icon, type Content } from "../../ui/html";
import { findAndReplaceLinkClearReverse } from "../../ui/linked-text";
import type { FindPeople } from "../../ui/mentions";
import { CommentEditor, type EditorAbout } from "./editor";
import type { CommentsOptions } from "./options";
import type { View } from "./templates";

export interface WritingHost {
  readonly scope: Scope;
  /** The post's. */
  author(): string;
  /** Addresses of who takes part. */
  people(): ReadonlySet<string>;
  parentOf(id: string): pComment | undefined;
  /** Under which the list knows a comment. */
  keyOf(id: string): string;
  /** A field of the list by its entry's key, or the one for new comments. */
  draw(key?: string): void;
  /** There are other fields. */
  changed(): void;
  /** The field that belonged to a comment is about to go. */
  ended(id: string): void;
  sent(about: EditorAbout): void;
  goTo(parentid: string, id: string): Promise<void>;
}

interface Field {
  readonly editor: CommentEditor;
  readonly scope: Scope;
}

const LEAST_REPUTATION = -50;
/** Milliseconds. */
const SOON = 500;
const MOST_PEOPLE = 6;

export class Writing {
  readonly #screen: Screen<"comments">;
  readonly #options: Partial<CommentsOptions>;
  readonly #host: WritingHost;
  readonly #me: string;
  readonly #drafts: Drafts;
  #new: Field | undefined;
  /** By the thread that they belong to, and by the comment that they change. */
  readonly #answers = new Map<string, Field>();
  readonly #changes = new Map<string, Field>();

  constructor(screen: Screen<"comments">, options: Partial<CommentsOptions>, host: WritingHost) {
    this.#screen = screen;
    this.#options = options;
    this.#host = host;
    this.#me = screen.user.address.value;
    this.#drafts = new Drafts(screen.settings, this.#me, options.txid ?? "");
  }

  get #all(): readonly CommentEditor[] {
    return [this.#new, ...this.#answers.values(), ...this.#changes.values()].flatMap((field) => field?.editor ?? []);
  }

  get hasWords(): boolean {
    return this.#all.some(({ hasContent }) => hasContent);
  }

  /** Somebody is writing: nothing of others may come between. */
  get isBusy(): boolean {
    return this.#all.some(({ hasContent, control }) => hasContent || control === document.activeElement);
  }

  get answering(): ReadonlySet<string> {
    return new Set(this.#answers.keys());
  }

  answerTo(parent: string): CommentEditor | undefined {
    return this.#answers.get(parent)?.editor;
  }

  changeOf(key: string): CommentEditor | undefined {
    return this.#changes.get(key)?.editor;
  }

  isIn(key: string): boolean {
    return key.startsWith("answer ") || this.#changes.has(key);
  }

  /** In the place for a new comment: the field, or why there is none. */
  draw(): Content {
    const { user, e, zsdk } = this.#screen;
    const { reputation = 0 } = zsdk.userState.getmy() ?? {};
    if (user.validate() && reputation < LEAST_REPUTATION)
      return html`<p class="notice">${icon("prohibit")}<span>${e("e13040")}</span></p>`;
    return this.#newField.editor.draw();
  }

  get #newField(): Field {
    return (this.#new ??= this.#open(this.#about({ key: "new" })));
  }

  /** What the empty field for a new comment asks for. */
  suggest(hint: string): void {
    this.#newField.editor.hint = hint;
  }

  /** Fields show the pictures of their drafts from the beginning. */
  load(): Promise<void> {
    return this.#drafts.load();
  }

  /** Loads what `unsent` names. */
  async prepare(): Promise<void> {
    const { zsdk, sdk } = this.#screen;
    const ids = this.#drafts.keys.flatMap((key) => key.split(" ")[1] ?? []);
    if (ids.length === 0) return;
    await zsdk.comment.load(ids);
    await sdk.comments.users(zsdk.comment.gets(ids));
  }

  /** Written earlier, and waiting for its writer to go on. */
  get unsent(): View["unsent"] {
    const { e, zsdk } = this.#screen;
    const { scope, parentOf, keyOf, goTo, changed } = this.#host;
    return this.#drafts.keys.flatMap((key) => {
      const [kind, id = ""] = key.split(" ");
      const parentid = this.#drafts.get(key)?.about ?? "";
      const isOpen = this.#all.some(({ about }) => about.key === key);
      if (kind === "new" || isOpen) return [];
      const comment = parentOf(id);
      const name = comment ? nameOf(zsdk.userInfo.getShortForm(comment.address)) : "…";
      const goOn = async () => {
        await zsdk.comment.load(id).catch(() => {});
        const about = parentOf(id);
        if (!about || scope.closed) return;
        await goTo(parentid === id ? "" : parentid, id);
        const editor = kind === "edit" ? this.change(keyOf(id), about) : this.answer(about);
        changed();
        await editor.focus();
        editor.control?.closest("form")?.scrollIntoView({ block: "nearest" });
      };
      const words = kind === "edit" ? e("commentUnsentChange") : e("commentUnsentAnswer", name);
      return { words, goOn: () => void goOn() };
    });
  }

  answer({ id, address, parentid }: pComment): CommentEditor {
    const { user, zsdk, e } = this.#screen;
    const parent = parentid || id;
    const before = this.#answers.get(parent);
    const key: DraftKey = `answer ${id}`;
    if (before?.editor.about.key === key) return before.editor;
    before?.scope.close();
    const form = zsdk.userInfo.getShortForm(address);
    const words = user.isItMe(address) || !form.name ? "" : `@${form.name}, `;
    const about = this.#about({
      key,
      parentid: parent,
      answerid: id,
      words,
      label: e("commentAnswerTo", nameOf(form)),
      placeholder: e("commentSendReply"),
    });
    const end = () => {
      this.#close(this.#answers, parent);
      this.#host.ended(id);
    };
    const field = this.#open(about, `answer ${parent}`, end);
    this.#answers.set(parent, field);
    return field.editor;
  }

  change(key: string, { id, parentid, answerid, message, images }: pComment): CommentEditor {
    const { e, widgets } = this.#screen;
    const known = this.#changes.get(key);
    if (known) return known.editor;
    const end = () => {
      this.#close(this.#changes, key);
      this.#host.ended(id);
    };
    const about = this.#about({
      key: `edit ${id}`,
      id,
      parentid,
      answerid,
      words: message,
      images,
      label: e("commentChange"),
    });
    const field = this.#open(about, key, end, async () => {
      if (field.editor.hasContent && !(await widgets.ask(e("commentDrop")))) return;
      field.editor.forget();
      end();
    });
    this.#changes.set(key, field);
    return field.editor;
  }

  /** The thread is closed. What was written in it stays on the device. */
  leave(parent: string): void {
    for (const [fields, key] of [
      [this.#answers, parent] as const,
      ...[...this.#changes].flatMap(([one, { editor }]) =>
        editor.about.parentid === parent ? [[this.#changes, one] as const] : [],
      ),
    ])
      this.#close(fields, key);
  }

  /** Somebody wants to try again with a comment that came to nothing. */
  giveBack(comment: pComment): void {
    void this.#drafts.takeBack(comment, (words) => findAndReplaceLinkClearReverse(words, this.#screen.nav.ownLinks));
  }

  #close(fields: Map<string, Field>, key: string): void {
    fields.get(key)?.scope.close();
    if (fields.delete(key)) this.#host.changed();
  }

  #about(about: Partial<EditorAbout> & Pick<EditorAbout, "key">): EditorAbout {
    const { e, app } = this.#screen;
    const placeholder = e(app.mobileview ? "e13039" : "e13038");
    const common = { label: e("commentYours"), placeholder, words: "", images: [], id: "", parentid: "", answerid: "" };
    return { ...common, ...about };
  }

  /** `place` is the entry in which it stands, `end` takes it away once it is sent. */
  #open(about: EditorAbout, place?: string, end = () => {}, close: () => unknown = end): Field {
    const { user } = this.#screen;
    const { preview, init, txid = "" } = this.#options;
    const { author, draw, sent } = this.#host;
    const scope = this.#host.scope.child();
    const isNew = about.key === "new";
    const receiver = user.isItMe(author()) ? "" : author();
    const host = {
      txid,
      receiver,
      drafts: this.#drafts,
      people: this.#people,
      draw: () => {
        if (!scope.closed) draw(place);
      },
      sent: () => {
        end();
        sent(about);
      },
      close: () => void close(),
    };
    const editor = new CommentEditor(this.#screen, about, host, scope, !isNew || !preview);
    scope.timeout(() => void this.#warn(editor, scope), SOON);
    // The fields may have come late, while the person writes elsewhere
    if (isNew && init && !fieldInUse()) void editor.focus();
    return { editor, scope };
  }

  /** Whom the post's author has blocked can write, but hears that it comes to nothing. */
  async #warn(editor: CommentEditor, scope: Scope): Promise<void> {
    const { sdk, e } = this.#screen;
    const author = this.#host.author();
    if (!author || author === this.#me) return;
    const profile = await sdk.users.getone(author);
    if (scope.closed || profile?.relation(this.#me, "blocking") === undefined) return;
    editor.warning = e("commentBannedWarning", profile.name);
    editor.host.draw();
  }

  /** People who take part. Only names without a space can be mentioned. */
  readonly #people: FindPeople = async (start) => {
    const { zsdk } = this.#screen;
    const wanted = start.toLowerCase();
    const points = commonuserpoints(this.#screen, zsdk.userInfo.getmy());
    return [...new Set([this.#host.author(), ...this.#host.people()])]
      .filter((address) => address && address !== this.#me)
      .map((address) => zsdk.userInfo.getShortForm(address))
      .filter(({ clname }) => clname && clname.toLowerCase().startsWith(wanted))
      .toSorted((one, other) => points(other.address) - points(one.address))
      .slice(0, MOST_PEOPLE)
      .map((form) => ({
        name: form.clname,
        content: html`<span class="avatar avatar-small">${face(form)}</span><bdi>${form.name}</bdi>`,
      }));
  };
}
