/**
 * Keeps what somebody writes in a field: with every change, again as soon as there is room, and never in the place of
 * what another tab has written meanwhile. Manuscripts use it, and the field for comments.
 */
import type { Scope } from "../../base/scope";
import type { Application } from "../../frame/application";
import type { RecordOf } from "../../payloads/payload";
import type { KeptDrafts } from "./kept-drafts";

interface Writer {
  readonly drafts: KeptDrafts;
  /** Under which name its draft is kept. */
  name(): string;
  /** As whom the field writes there: it doesn't hear of its own words. */
  readonly by: unknown;
  written(): RecordOf;
  put(): Promise<boolean>;
  /** Pictures that aren't small yet. */
  files(): readonly File[];
  isSending(): boolean;
  again(): void;
  /** Shows what is kept there now. `isHere`: what this page has written. */
  follow(isHere: boolean): void;
  changed(): void;
}

/** Milliseconds until what had no room is written again. */
const RETRY = 5000;

export class Keeping {
  readonly #app: Pick<Application, "localization" | "widgets">;
  readonly #writer: Writer;
  readonly #scope: Scope;
  /** Whether what was written last is on the device. */
  kept: "yes" | "no" | undefined;
  #writing: Promise<unknown> = Promise.resolve();
  #retry = () => {};
  #files = 0;

  constructor(app: Pick<Application, "localization" | "widgets">, writer: Writer, scope: Scope) {
    this.#app = app;
    this.#writer = writer;
    this.#scope = scope;
  }

  /** Begins with what is kept there, and follows what others write. */
  begin(): void {
    const { drafts, name, by } = this.#writer;
    drafts.hear(name, by, this.#scope, (isHere) => {
      if (!this.#writer.isSending() && (isHere || this.#makesWay())) this.#writer.follow(isHere);
    });
    if (drafts.isKept(name())) return;
    this.kept = "no";
    this.#writeLater();
  }

  write(): void {
    const { drafts, name } = this.#writer;
    if (this.kept === "no" && drafts.isBehind(name())) {
      if (this.#makesWay()) this.#writer.follow(true);
      return;
    }
    const writing = this.#writer.put();
    this.#writing = writing;
    this.keepFiles();
    void writing.then((isKept) => writing === this.#writing && this.told(isKept));
  }

  /** Notes whether the field's words are on the device. They may be another field's, which had no room for them. */
  told(isKept: boolean): void {
    this.#retry();
    if (!isKept) this.#writeLater();
    const kept = isKept ? "yes" : "no";
    if (this.kept === kept) return;
    this.kept = kept;
    if (!this.#scope.closed) this.#writer.changed();
  }

  /**
   * Writes the words again in a while, when there may be room: nobody should have to type another letter for that. If
   * the field has gone by then, its words are still in this page.
   */
  #writeLater(): void {
    this.#retry();
    const { drafts, name, by, isSending, again } = this.#writer;
    const timer = setTimeout(() => {
      if (this.kept !== "no" || (this.#scope.closed && !drafts.isLeftHere(name(), by))) return;
      if (isSending()) this.#writeLater();
      else again();
    }, RETRY);
    this.#retry = () => clearTimeout(timer);
  }

  /**
   * Whether the field may show what another tab has written. Words that had no room are in this page only: they are put
   * aside until the others are out, or stay in the field while there is no room for that either.
   */
  #makesWay(): boolean {
    if (this.kept !== "no") return true;
    const { drafts, name, written } = this.#writer;
    const way = drafts.makeWay(written(), name());
    if (way === "stays") {
      this.#writeLater();
      return false;
    }
    const { localization, widgets } = this.#app;
    if (way === "waits") widgets.sitemessage(localization.e("draftSetAside"));
    this.kept = "yes";
    return true;
  }

  /** It has been sent, or given up. */
  end(): void {
    this.#retry();
    this.#writing = Promise.resolve();
    this.kept = undefined;
  }

  /**
   * To be called with each drawing of pictures. Large ones take a while to become small. Until the draft has the small
   * ones, their files are kept beside it.
   */
  keepFiles(): void {
    const { length } = this.#writer.files();
    if (length === this.#files) return;
    const isMore = length > this.#files;
    this.#files = length;
    const { drafts, name, files } = this.#writer;
    const write = () => drafts.keepFiles(files(), name());
    void (isMore ? write() : this.#written().then(write));
  }

  /** Settles when the last word and picture are there. */
  async #written(): Promise<void> {
    let writing: unknown;
    while (writing !== this.#writing) await (writing = this.#writing);
  }
}
