/**
 * What an author writes about an app, new or known, and what stands on its domain. It survives a reload until it is
 * saved or thrown away.
 */
import type { AppRecord, Manifest } from "../../apps/host-contract";
import { bytesOf } from "../../apps/bytes";
import { LONGEST_NAME } from "../../apps/records";
import { latestOnly, type LatestOnly } from "../../base/latest";
import { mergeChanges } from "../../base/records";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { record as fieldsOf, texts } from "../../payloads/reading";
import type { Field } from "../../ui/forms/field";
import { Form, type Entries } from "../../ui/forms/form";
import { line } from "../../ui/forms/text-fields";
import { html, type Content } from "../../ui/html";
import { addressOf, problemWith, TAGS, type AppForm, type Problem } from "./rules";

/** Bytes of a manifest. The host takes no longer one. */
const LONGEST = 100 * 1024;

/** An app of one's own that is being changed. */
interface Present {
  readonly record: AppRecord;
  readonly manifest: Manifest | undefined;
}

export class AppEditor {
  readonly form: Form<Record<"id" | "name" | "version" | "scope" | "tscope", Field<string>>>;
  readonly present: Present | undefined;
  /** Address of the icon on the domain that was written; nothing without one. */
  icon: string | undefined;
  hasIconFailed = false;
  /** Takes a tag that was typed and not yet added; answers false when it is refused. */
  finishTags: () => boolean = () => true;
  /** The manifest as it stands on that domain. */
  manifest: string | undefined;
  readonly #screen: Screen<"devapplication">;
  readonly #draw: () => void;
  /** The name under which the form is kept until it is saved or thrown away. */
  readonly #place: string;
  readonly #reading: LatestOnly<string>;
  #tags: readonly string[];
  /** As this form has read or written it last. Only what it changes is written, for all else may be another tab's. */
  #known: Pick<AppEditor, "tags"> & { readonly entries: Entries };
  /** What is wrong, and with which content of the form: once that has changed, nobody knows. */
  #problem: (Problem & { readonly of: string }) | undefined;

  constructor(screen: Screen<"devapplication">, present: Present | undefined, draw: () => void, scope: Scope) {
    this.#screen = screen;
    this.present = present;
    this.#draw = draw;
    this.#place = `${screen.user.address.value} ${present?.record.id ?? ""}`;
    this.#reading = latestOnly(scope);
    const kept = fieldsOf(screen.settings.get(screen.id, this.#place));
    this.#tags = Array.isArray(kept["tags"]) ? texts(kept["tags"]) : (present?.record.tags ?? []);
    this.#known = { entries: fieldsOf(kept["entries"]) as Entries, tags: this.#tags };
    const host = {
      draw: () => {
        this.#keep();
        draw();
      },
      changed: (key: string) => {
        if (key === "scope" || key === "tscope") this.look();
      },
    };
    this.form = new Form(screen.e, () => this.#fields, host, this.#known.entries);
    this.look();
  }

  get tags(): readonly string[] {
    return this.#tags;
  }

  /** What the tags' own line says. */
  get tagProblem(): LabelKey | undefined {
    return this.#problemOf("tags");
  }

  /** Answers false when there are enough already. */
  addTag(tag: string): boolean {
    const { e, widgets } = this.#screen;
    if (this.#tags.includes(tag)) return true;
    if (this.#tags.length >= TAGS) {
      widgets.sitemessage(`${e("miniApp_extendedTags")}${TAGS}`);
      return false;
    }
    this.#setTags([...this.#tags, tag]);
    return true;
  }

  removeTag(tag: string): void {
    this.#setTags(this.#tags.filter((one) => one !== tag));
  }

  /** What was written, if it can be taken. Otherwise the first thing that is wrong is said. */
  check(): AppForm | undefined {
    const written = this.#written;
    const isPublished = this.present?.record.hash !== undefined;
    const problem = problemWith(written, { localApps: this.#localApps, isPublished });
    this.#problem = problem && { ...problem, of: JSON.stringify(written) };
    this.#draw();
    if (!problem) return written;
    if (problem.field !== "tags") this.form.control(problem.field)?.focus();
    return undefined;
  }

  /** The form was saved or thrown away, so it is kept no longer. */
  forget(): void {
    const { id, settings } = this.#screen;
    settings.delete(id, this.#place);
  }

  /** Looks for the icon and the manifest on the domain that was written. */
  look(): void {
    const { scope, tscope } = this.form.values;
    const host = scope || tscope;
    const file = (name: string) => addressOf(name, host, this.#localApps);
    this.icon = file("b_icon.png");
    this.hasIconFailed = false;
    this.manifest = undefined;
    this.#reading.cancel();
    this.#draw();
    const address = file("b_manifest.json");
    if (!address) return;
    const read = async (signal: AbortSignal) => {
      const answer = await fetch(address, { credentials: "omit", signal });
      return new TextDecoder().decode(await bytesOf(answer, LONGEST));
    };
    const show = (text: string) => {
      this.manifest = text;
      this.#draw();
    };
    const { e, widgets } = this.#screen;
    this.#reading(read, show).catch(() => widgets.sitemessage(withoutMarks(e("miniApp_importManifestError"))));
  }

  loseIcon(): void {
    this.hasIconFailed = true;
    this.#draw();
  }

  showManifest(): void {
    const { e, widgets } = this.#screen;
    let content: Content;
    try {
      content = html`<pre class="code console-file" tabindex="0">
${JSON.stringify(JSON.parse(this.manifest ?? ""), null, 2)}</pre>`;
    } catch {
      content = withoutMarks(e("miniApp_brokenManifestError"));
    }
    widgets.dialog({ header: "b_manifest.json", html: content, btn1text: e("ok"), class: "one" });
  }

  get #written(): AppForm {
    return { ...this.form.values, tags: this.#tags };
  }

  get #localApps(): string | undefined {
    return this.#screen.app.meta.localApps;
  }

  get #fields(): Record<"id" | "name" | "version" | "scope" | "tscope", Field<string>> {
    const { e } = this.#screen;
    const { record, manifest } = this.present ?? {};
    const field = (key: keyof AppForm, about: Parameters<typeof line>[0]): Field<string> => {
      const plain = line(about);
      return {
        ...plain,
        read: (entry) => {
          const label = this.#problemOf(key);
          return label ? { ...plain.read(entry), problem: e(label), isUrgent: true } : plain.read(entry);
        },
      };
    };
    return {
      id: field("id", {
        label: e("miniApp_idLabel"),
        ...(!record && { hint: e("miniApp_idInstructions") }),
        placeholder: e("miniApp_placeholderId"),
        value: record?.id ?? "",
        disabled: record !== undefined,
      }),
      name: field("name", {
        label: e("miniApp_nameLabel"),
        hint: e("miniApp_nameInstructions"),
        placeholder: e("miniApp_placeholderName"),
        most: LONGEST_NAME,
        isStrict: true,
        value: record?.name || (manifest?.name ?? ""),
      }),
      // Only the manifest says which version it is
      version: line({ label: e("applicationversion"), value: manifest?.versiontxt ?? "", disabled: true }),
      scope: field("scope", {
        label: e("miniApp_scopeLabel"),
        hint: e("miniApp_scopeDescription"),
        placeholder: e("miniApp_placeholderScope"),
        value: bare(record?.scope),
      }),
      tscope: field("tscope", {
        label: e("miniApp_tScopeLabel"),
        hint: e("miniApp_tScopeInstructions"),
        placeholder: e("miniApp_placeholderTScope"),
        value: bare(record?.tscope),
      }),
    };
  }

  #problemOf(key: keyof AppForm): LabelKey | undefined {
    return this.#problem?.field === key ? this.#problem.label : undefined;
  }

  #setTags(tags: readonly string[]): void {
    this.#tags = tags;
    this.#keep();
    this.#draw();
  }

  #keep(): void {
    if (this.#problem && this.#problem.of !== JSON.stringify(this.#written)) this.#problem = undefined;
    const { id, settings } = this.#screen;
    const now = { entries: this.form.entries, tags: this.#tags };
    const there = fieldsOf(settings.get(id, this.#place));
    // Another tab may have saved or thrown away a form of its own. This one is still being written
    const known = there["entries"] ? this.#known : { entries: {}, tags: undefined };
    const entries = mergeChanges(fieldsOf(there["entries"]), known.entries, now.entries);
    settings.set(id, this.#place, { ...mergeChanges(there, known, now), entries });
    this.#known = now;
  }
}

/** Names of files have marks that only a page makes anything of. */
export function withoutMarks(words: string): string {
  return words.replaceAll("`", "");
}

function bare(host = ""): string {
  return host.replace(/^https?:\/\//, "");
}
