/**
 * Text that somebody is writing in an editor, until it is out: kept on the device with every change, the same in all
 * tabs, and sent once. An editor says what stands in it and shows what it is given:
 *
 *     const manuscript = new Manuscript(screen, { kind: LETTERS }, { read, show, draw }, scope);
 *     await manuscript.open();                     // shows what was written before
 *     manuscript.changed();                        // with every change
 *     await manuscript.send((order) => …);         // what fails stays
 *
 * A new kind is a `DraftKind` beside this file, with a line in `unsent.ts`. Its words stand in `message` or `caption`,
 * its pictures in `images`, and whatever else it sends, such as a receiver or stars, in the record `more`: other
 * members don't make another text of it. `send` gives the id under which it goes out; it is sent once only if that is
 * an order's (`sdk.orders`, or `publish` of `publishing.ts`), or with `sendAlone`.
 */
import { CodedError, codeOf } from "../../base/coded-error";
import { makeid } from "../../base/ids";
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import { openDeviceStorage } from "../../page/device-storage";
import { exclusively } from "../../page/taking-turns";
import type { RecordOf } from "../../payloads/payload";
import { text } from "../../payloads/reading";
import { EarlierSending } from "./earlier-sending";
import { Keeping } from "./keeping";
import { changeOf, hasContent, type DraftKind } from "./kept-drafts";
import { orderOf, PostDrafts } from "./post-drafts";

const storage = openDeviceStorage(() => localStorage);
/** Which text could not be sent last, when, and why. */
const FAILED = "sendingfailed";

type App = Pick<Application, "localization" | "sdk" | "settings" | "user" | "widgets">;

interface Place {
  readonly kind: DraftKind;
  /** Where there are several of a kind beside each other. */
  readonly name?: string;
  /** The id of something published that is changed here. It has a place of its own. */
  readonly changes?: string;
}

interface Editor {
  /** The editor's present content, as it is kept. */
  read(): RecordOf;
  /**
   * Shows words that were written before, in another tab too, or were refused and have come back; nothing where there
   * is no draft, or none any more. Pictures are those that lie on the device.
   */
  show(draft: RecordOf | undefined): void | Promise<void>;
  /** Whether it is kept, or can be written in, has changed. */
  draw(): void;
  /** Chosen pictures take a while to become small. */
  pictures?(): { readonly files: readonly File[]; settled(): Promise<unknown> };
}

export class Manuscript {
  /** The writer's address; another account may be signed in before it is sent. */
  readonly author: string;
  readonly #app: App;
  readonly #kind: DraftKind;
  readonly #editor: Editor;
  readonly #editorScope: Scope;
  /** Ends earlier than the editor when that goes on at another place. */
  readonly #scope: Scope;
  readonly #drafts: PostDrafts;
  readonly #name: string;
  readonly #isChange: boolean;
  readonly #keeping: Keeping;
  readonly #earlier: EarlierSending;
  #order = makeid();
  /** Fields tell of every change, also of what they are given to show. */
  #isShowing = false;
  isSending = false;

  constructor(
    app: App,
    { kind, name = "", changes = "" }: Place,
    editor: Editor,
    editorScope: Scope,
    drafts = new PostDrafts(app.settings, app.user.address.value, kind),
  ) {
    const scope = editorScope.child();
    this.author = drafts.author;
    this.#app = app;
    this.#kind = kind;
    this.#editor = editor;
    this.#editorScope = editorScope;
    this.#scope = scope;
    this.#drafts = drafts;
    this.#isChange = changes !== "";
    this.#name = changes ? changeOf(changes) : name;
    const draw = () => editor.draw();
    const isSending = () => this.isSending;
    this.#keeping = new Keeping(
      app,
      {
        drafts,
        name: () => this.#name,
        by: this,
        written: () => this.#written,
        put: () => drafts.put(this.#written, this.#name, this),
        files: () => editor.pictures?.().files ?? [],
        isSending,
        again: () => this.changed(),
        follow: () => void this.open(),
        changed: draw,
      },
      scope,
    );
    this.#earlier = new EarlierSending(
      app.sdk,
      { order: () => orderOf(this.#written), isSending, gone: (order) => this.#gone(order), changed: draw },
      scope,
    );
    this.#keeping.begin();
  }

  /**
   * Shows what is kept there. Settles when it is known whether those words are out already: before that nobody should
   * change them. Answers whether anything stands there then.
   */
  async open(): Promise<boolean> {
    const isThere = await this.#show();
    if (!isThere || this.#isChange) return isThere;
    const order = this.#order;
    await this.#earlier.look();
    // It was out, and something else may stand there now
    return order === this.#order || this.#show();
  }

  changed(): void {
    // What the editor is given to show isn't written back: another tab may have written on, and would lose that
    if (!this.#isShowing) this.#keeping.write();
  }

  /** With each drawing of pictures: their files are kept until they are small. */
  keepPictures(): void {
    this.#keeping.keepFiles();
  }

  /** Pictures that weren't small yet when an earlier page went. */
  files(): Promise<readonly File[]> {
    return this.#drafts.files(this.#name);
  }

  /** Whether what was written last is on the device. With "no" it would be gone with the page. */
  get kept(): Keeping["kept"] {
    return this.#keeping.kept;
  }

  get hasWords(): boolean {
    return this.#drafts.hasWordsAt(this.#name);
  }

  /** It is just being sent, or may be: nobody writes on in it. */
  get isBusy(): boolean {
    return this.isSending || this.#earlier.isHeld;
  }

  /**
   * `publish` gets the id under which this text goes out once, from whatever tab. If it fails or answers false, all
   * stays as it is. Answers whether it is out.
   */
  async send(publish: (order: string) => Promise<unknown>): Promise<boolean> {
    if (this.isSending) return false;
    // There may be room by now, and the page may end while it is sent
    if (this.kept === "no" || this.#isKeptOtherwise) this.changed();
    const wasThere = this.#isThere;
    let isOut = false;
    this.isSending = true;
    this.#editor.draw();
    try {
      await this.#editor.pictures?.().settled();
      const order = orderOf(this.#written);
      isOut = (await publish(order)) !== false;
      if (isOut) this.#drop(order);
      return isOut;
    } finally {
      this.isSending = false;
      // Another tab may have dropped the draft, taking it for sent: it is kept again, unless the person has signed out
      if (!isOut && wasThere && !this.#isThere && !this.#scope.closed) this.changed();
      this.#editor.draw();
    }
  }

  /**
   * The same for what has no order where it goes, such as a letter: tabs that send it together do so one by one, and
   * the first is enough. If that one fails the others fail with it, since it may have arrived.
   */
  sendAlone(publish: () => Promise<unknown>): Promise<boolean> {
    const wasThere = this.#isThere;
    const pressed = Date.now();
    return this.send((order) =>
      exclusively(`sending ${order}`, async () => {
        const there = this.#drafts.get(this.#name);
        if (wasThere && !(there && orderOf(there) === order)) return true;
        const [failed, time, code = ""] = storage.getItem(FAILED)?.split(" ") ?? [];
        if (failed === order && Number(time) > pressed) throw new CodedError(code);
        try {
          return await publish();
        } catch (error) {
          storage.setItem(FAILED, `${order} ${Date.now()} ${codeOf(error)}`);
          throw error;
        }
      }),
    );
  }

  /** Its writer has thrown it away. */
  forget(): void {
    this.#drop();
  }

  /** The editor goes on at another place of the same kind. What is kept there is shown with `open`; this manuscript ends. */
  switchTo(name: string): Manuscript {
    this.#scope.close();
    return new Manuscript(this.#app, { kind: this.#kind, name }, this.#editor, this.#editorScope, this.#drafts);
  }

  /**
   * The same with the words that stand here. Those that are kept there come back once these are out; without room for that nothing happens, and the
   * writer is told. Where nothing was written here, what is kept there is shown.
   */
  async moveTo(name: string): Promise<Manuscript | undefined> {
    const { localization, widgets } = this.#app;
    if (!hasContent(this.#editor.read())) {
      this.forget();
      const there = this.switchTo(name);
      await there.open();
      return there;
    }
    const isFree = !this.#drafts.hasWordsAt(name);
    if (!(await this.#drafts.setAside(name))) return void widgets.sitemessage(localization.e("draftNotSaved"));
    if (!isFree) widgets.sitemessage(localization.e("draftWaits"));
    const moved = this.switchTo(name);
    // It is the same text: should it be sent before and after the move, it goes out once
    moved.#order = this.#order;
    moved.changed();
    this.#drop();
    return moved;
  }

  get #isThere(): boolean {
    return this.#drafts.get(this.#name) !== undefined;
  }

  /**
   * What was kept before may differ from what it was shown as: an earlier version gave it no order, or the browser has
   * thrown a picture away. Sent like that it would stay behind, and go out twice.
   */
  get #isKeptOtherwise(): boolean {
    const draft = this.#drafts.get(this.#name);
    return draft !== undefined && !this.#drafts.isBehind(this.#name) && orderOf(draft) !== orderOf(this.#written);
  }

  get #written(): RecordOf {
    const { published, ...words } = this.#editor.read();
    // Only a change knows what it began with
    return { ...words, ...(this.#isChange && published !== undefined && { published }), order: this.#order };
  }

  /** Answers whether there is anything. */
  async #show(): Promise<boolean> {
    const draft = await this.#drafts.load(this.#name);
    if (this.isSending || this.#scope.closed) return draft !== undefined;
    // The next text is an order of its own
    this.#order = text(draft?.["order"]) || makeid();
    // An editor that goes on with a change says that it is kept
    if (draft && this.#isChange) this.#keeping.kept ??= "yes";
    if (!this.#drafts.isKept(this.#name)) this.#keeping.told(false);
    this.#isShowing = true;
    const showing = this.#editor.show(draft);
    this.#isShowing = false;
    await showing;
    return draft !== undefined;
  }

  #gone(order: string): void {
    this.#drop(order);
    void this.open();
  }

  /** With an order only the draft that was published under it: another tab may have gone on writing. */
  #drop(order?: string): void {
    this.#keeping.end();
    const draft = this.#drafts.get(this.#name);
    if (order !== undefined && draft && orderOf(draft) !== order) return;
    this.#order = makeid();
    this.#drafts.drop(this.#name, this);
  }
}
