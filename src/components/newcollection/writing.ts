/**
 * A collection that somebody makes or changes. It is kept on the device with every change, until it is on its way to
 * the chain.
 */
import { codeOf } from "../../base/coded-error";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import { notShown } from "../../frame/module";
import { Collection } from "../../payloads/collection";
import type { RecordOf } from "../../payloads/payload";
import { text } from "../../payloads/reading";
import { collectionSettings, LONGEST_CAPTION } from "../../payloads/collection-settings";
import { COLLECTIONS, keptForm, ofDraft } from "../../platform/posts/collection-draft";
import { Manuscript } from "../../platform/posts/manuscript";
import { pictureEditing } from "../../platform/posts/picture-editing";
import { publish, publishChange } from "../../platform/posts/publishing";
import { mayReplace } from "../../platform/posts/replacing";
import { emojiButton } from "../../ui/emoji-button";
import { Form } from "../../ui/forms/form";
import { line } from "../../ui/forms/text-fields";
import { writing } from "../../ui/forms/writing";
import { findAndReplaceLinkClearReverse } from "../../ui/linked-text";
import { PictureField } from "../../ui/picture-field";
import type { CollectionEditorOptions } from "./options";
import { reordered } from "./publication";

/** What is wrong, and with which part. */
export interface Problem {
  readonly of: "image" | "contentIds" | "caption" | "";
  readonly words: string;
}

const CHOSEN = { width: 1080, height: 1080 };
const PASTED = { width: 1920, height: 1080 };
const NOTICE = 5000;

export class CollectionWriting {
  readonly #screen: Screen<"newcollection">;
  readonly #scope: Scope;
  readonly #draw: () => void;
  #manuscript: Manuscript;
  readonly #form: Form<{ caption: ReturnType<typeof line>; message: ReturnType<typeof writing> }>;
  readonly editing: string;
  collection: Collection;
  cover: PictureField;
  #coverScope: Scope;
  #coverBox = CHOSEN;
  /** The hash of the published collection: as long as it is the same there is nothing to save. */
  #hash: string | undefined;
  /**
   * The same hash as it was when the change began. That may have been long ago, and the collection changed elsewhere
   * since.
   */
  #began: string | undefined;
  /** The published collection has been deleted elsewhere. */
  #isGone = false;
  problem: Problem | undefined;
  /** Posts that nodes have been asked for. */
  readonly #asked = new Set<string>();
  isLoading = false;
  /** The post that is being moved by its buttons. */
  moving = "";

  constructor(
    screen: Screen<"newcollection">,
    { txid = "" }: Partial<CollectionEditorOptions>,
    { scope, draw }: { readonly scope: Scope; readonly draw: () => void },
  ) {
    const { e, localization, widgets } = screen;
    this.#screen = screen;
    this.#scope = scope;
    this.#draw = draw;
    this.editing = txid;
    this.#manuscript = new Manuscript(
      screen.app,
      { kind: COLLECTIONS, changes: txid },
      {
        read: () => ({ ...keptForm(this.collection), ...(this.#began !== undefined && { published: this.#began }) }),
        show: (draft) => this.#follow(draft),
        draw,
        pictures: () => this.cover,
      },
      scope,
    );
    this.collection = new Collection(localization.key);
    const emoji = emojiButton({
      e,
      widgets,
      language: localization.key,
      side: "bottom",
      field: () => this.#form.control("message"),
    });
    this.#form = new Form(
      e,
      () => ({
        caption: line(
          {
            label: e("collectionInputCaption"),
            placeholder: e("collectionInputCaptionPlaceholder"),
            most: LONGEST_CAPTION,
            isStrict: true,
            disabled: this.isSending,
          },
          { without: /$^/u },
        ),
        message: writing({
          label: `${e("collectionInputDescription")} ${e("collectionOptional")}`,
          placeholder: e("collectionInputDescriptionPlaceholder"),
          most: collectionSettings.messageLength,
          isStrict: true,
          disabled: this.isSending,
          end: emoji,
        }),
      }),
      { draw: () => this.#typed() },
    );
    this.#coverScope = scope.child();
    this.cover = this.#coverField();
  }

  /** Shows what was written before, and adds the post that somebody brings. */
  async start(addContent = ""): Promise<void> {
    if (this.editing) {
      this.collection = await this.#published();
      this.#hash = this.#began = this.collection.shash();
    }
    await this.#manuscript.open();
    // The collection was changed elsewhere since this change began: its writer is told
    const { e, widgets } = this.#screen;
    if (this.#began !== this.#hash) widgets.sitemessage(e("changeGoesOn"));
    this.#show();
    const files = await this.#manuscript.files();
    if (files.length > 0) this.cover.add(files);
    if (addContent) this.putFirst(addContent);
    void this.#load();
  }

  async #published(): Promise<Collection> {
    const { e, platform, sdk, user, widgets } = this.#screen;
    try {
      const found = await sdk.collections.byid(this.editing);
      if (user.isItMe(found.address) && !found.deleted) return await found.alias();
      widgets.sitemessage(e("collectionNotFound"));
    } catch (error) {
      if (codeOf(error) === "collectionNotFound") widgets.sitemessage(e("collectionNotFound"));
      else platform.errorHandler(error);
    }
    throw notShown();
  }

  async #follow(draft: RecordOf | undefined): Promise<void> {
    // Another tab has finished its change of this collection. What somebody is changing here stays
    if (this.editing && !draft) return;
    const { collections } = this.#screen.sdk;
    const { key } = this.#screen.localization;
    const before = this.collection;
    this.collection = new Collection(key);
    if (draft) this.collection.import(ofDraft(draft));
    this.#began = text(draft?.["published"]) || this.#hash;
    this.collection.language.set(key);
    // If posts are just being chosen for this collection, they go into the new object from now on
    if (collections.current === before) await this.#fill();
    if (this.collection.shash() === before.shash()) return;
    this.#showWords();
    const { v: image } = this.collection.image;
    this.cover.follow(image ? [image] : []);
    this.#draw();
    void this.#load();
  }

  /** Makes the fields and the cover anew from the collection. */
  #show(): void {
    this.#coverScope.close();
    this.#coverScope = this.#scope.child();
    this.cover = this.#coverField();
    this.#showWords();
  }

  #showWords(): void {
    const { caption, message } = this.collection;
    this.#form.set({ caption: caption.v, message });
  }

  // ---------- Words and cover ----------

  #coverField(): PictureField {
    const { app, e } = this.#screen;
    const { v: image } = this.collection.image;
    const box = () => this.#coverBox;
    return new PictureField(
      {
        label: e("collectionInputImage"),
        single: true,
        isQuiet: true,
        ...pictureEditing(app, true),
        get box() {
          return box();
        },
      },
      {
        e,
        draw: () => {
          this.#manuscript.keepPictures();
          this.#draw();
        },
        changed: () => this.#changed(),
      },
      this.#coverScope,
      image ? [image] : [],
    );
  }

  readonly chooseCover = (): void => {
    this.#coverBox = CHOSEN;
    void this.cover.choose();
  };

  readonly dropCover = (event: DragEvent): void => {
    this.#coverBox = CHOSEN;
    this.cover.drop(event);
  };

  readonly pasteCover = (event: ClipboardEvent): void => {
    this.#coverBox = PASTED;
    this.cover.paste(event);
  };

  drawField(key: "caption" | "message") {
    return this.#form.draw(key);
  }

  #typed(): void {
    const { caption, message } = this.#form.values;
    const isNews = caption !== this.collection.caption.v || message !== this.collection.message;
    if (isNews) this.#changed();
    else this.#draw();
  }

  #changed(): void {
    const { caption, message } = this.#form.values;
    this.collection.caption.set(caption);
    this.collection.setMessage(message);
    this.collection.image.set(this.cover.values.at(-1));
    this.keep();
  }

  keep(): void {
    this.problem = undefined;
    if (this.editing && this.collection.shash() === this.#hash) this.#forget();
    else this.#manuscript.changed();
    this.#draw();
  }

  #forget(): void {
    this.#began = this.#hash;
    this.#manuscript.forget();
  }

  /** The device has no room for the draft. */
  get isUnkept(): boolean {
    return this.#manuscript.kept === "no";
  }

  // ---------- Posts ----------

  get ids(): readonly string[] {
    return this.collection.contentIds.v;
  }

  putFirst(txid: string): void {
    this.#setIds([txid, ...this.ids.filter((id) => id !== txid)]);
  }

  remove(txid: string): void {
    this.#setIds(this.ids.filter((id) => id !== txid));
  }

  /** Shows the buttons that move a post, in place of the one that removes it. */
  takeUp(txid: string): void {
    this.moving = txid;
    this.#draw();
  }

  /** `shown`: the posts that have a card, in their new order. */
  order(shown: readonly string[]): void {
    this.#setIds(reordered(this.ids, shown));
  }

  #setIds(ids: readonly string[]): void {
    this.collection.contentIds.set(ids);
    this.keep();
    void this.#load();
  }

  /** Hides the window, so that posts can be chosen wherever they stand. */
  async pick(hide: () => void): Promise<void> {
    const { e, widgets } = this.#screen;
    await this.#fill();
    widgets.sitemessage(e("enabledEditModeCollections"), { delay: NOTICE });
    hide();
  }

  #fill(): Promise<void> {
    return this.#screen.sdk.collections.enableEditMode(this.collection, () => {
      this.keep();
      void this.#load();
    });
  }

  /** Ends the choosing of posts for this collection. */
  leave(): void {
    const { collections } = this.#screen.sdk;
    if (collections.current === this.collection) void collections.enableEditMode();
  }

  async #load(): Promise<void> {
    const { sdk } = this.#screen;
    const open = this.ids.filter((id) => !this.#asked.has(id));
    if (open.length === 0) return;
    for (const id of open) this.#asked.add(id);
    this.isLoading = true;
    this.#draw();
    try {
      const posts = await sdk.node.shares.getbyid(open);
      // If this fails, cards show addresses for names, and only those pictures that links tell by themselves
      await Promise.allSettled([sdk.node.shares.users(posts, true), sdk.videos.infoshares(posts)]);
    } catch {
      // The list says that some are out of reach; the next change asks for them again
      for (const id of open) this.#asked.delete(id);
    } finally {
      this.isLoading = false;
      this.#draw();
    }
  }

  // ---------- Saving ----------

  get isSending(): boolean {
    return this.#manuscript.isSending;
  }

  /** The collection is being sent, or an earlier page may have sent it: until that is known nobody changes it. */
  get isBusy(): boolean {
    return this.#manuscript.isBusy;
  }

  /** Answers whether the collection is on its way. Otherwise it stays as it is, and says what is wrong. */
  async save(): Promise<boolean> {
    const { e, platform, widgets } = this.#screen;
    let isOut = false;
    try {
      isOut = await this.#manuscript.send((order) => this.#publish(order));
    } catch (error) {
      // The node has said too late that the collection was deleted. That explains the refusal
      if (!this.#isGone) widgets.sitemessage(platform.errorHandlerSimple(codeOf(error)) || e("e13230"));
    }
    if (this.#isGone) {
      await this.#beginAnother();
      return false;
    }
    if (isOut) widgets.successCheck();
    return isOut;
  }

  /** Answers false if something is wrong with the collection, or it shall not replace the present one. */
  async #publish(id: string): Promise<boolean> {
    const { app, e, Logger, localization, sdk, widgets } = this.#screen;
    this.problem = this.#wrong();
    if (this.problem || !(await this.#mayReplace())) return false;
    Logger.info({ actionId: "COLLECTION_CREATED" });
    const payload = this.#sent();
    payload.language.set(localization.key);
    await payload.uploadImages(sdk.imageUploader.upload).catch(() => {});
    if (payload.checkloaded()) {
      widgets.sitemessage(e("imageerror"));
      return false;
    }
    const { author } = this.#manuscript;
    if (this.editing) await publishChange(app, payload, author);
    else await publish(app, { id, payload, author });
    return true;
  }

  async #mayReplace(): Promise<boolean> {
    const { app, sdk } = this.#screen;
    const find = async () => {
      const present = await sdk.collections.byid(this.editing, true);
      this.#isGone = present.deleted;
      // A deleted collection leaves nothing to replace, so there is no need to ask
      return this.#isGone ? this.#began : (await present.alias()).shash();
    };
    if (!this.editing) return true;
    return (await mayReplace(app, { began: this.#began, known: this.#hash, find })) && !this.#isGone;
  }

  /** The collection was deleted elsewhere: what is written here goes on as a new one. */
  async #beginAnother(): Promise<void> {
    const { e, sdk, widgets } = this.#screen;
    this.leave();
    this.collection.aliasid = "";
    const moved = await this.#manuscript.moveTo("");
    if (!moved) return;
    this.#manuscript = moved;
    this.#began = undefined;
    widgets.sitemessage(e("changeOfDeleted"));
    this.#screen.close();
    void sdk.collections.opennewcollectionwindow().catch(() => {});
  }

  /** The collection as it is sent, with links to the own site in their short form. */
  #sent(): Collection {
    const { ownLinks } = this.#screen.nav;
    const { caption, message } = this.collection;
    const sent = new Collection();
    sent.import(this.collection.export());
    sent.caption.set(findAndReplaceLinkClearReverse(caption.v, ownLinks));
    sent.setMessage(findAndReplaceLinkClearReverse(message, ownLinks));
    return sent;
  }

  #wrong(): Problem | undefined {
    const { e } = this.#screen;
    switch (this.collection.validation()) {
      case "image":
        return { of: "image", words: e("collectionimage") };
      case "contentIds":
        return { of: "contentIds", words: e("collectionshares") };
      case "caption":
        return { of: "caption", words: e("collectioncaption") };
      default:
        return this.#sent().shash() === this.#hash ? { of: "", words: e("collectionnochanges") } : undefined;
    }
  }

  get captionControl(): HTMLElement | undefined {
    return this.#form.control("caption");
  }

  /** Gives a change up: the published collection stays as it is. Answers false if its writer wants to go on. */
  async cancel(): Promise<boolean> {
    if (!this.editing) return true;
    const { e, widgets } = this.#screen;
    const question = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    const isChanged = this.collection.shash() !== this.#hash;
    if (isChanged && !(await widgets.ask(e("changesDiscard"), question))) return false;
    this.#forget();
    return true;
  }

  /** Begins an empty collection. */
  clear(): void {
    this.leave();
    this.collection = new Collection(this.#screen.localization.key);
    this.#forget();
    this.problem = undefined;
    this.#show();
    this.#draw();
  }
}
