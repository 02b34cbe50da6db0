/** Fields that few forms need: a small file, a day, a colour. */
import { live } from "lit-html/directives/live.js";
import { getBase64 } from "../../base/base64";
import { html, icon, nothing, type Template } from "../html";
import { describedBy, framed, type About, type Box, type Field, type Message, type Read } from "./field";
import "../kit/writing.css";

export interface ChosenFile {
  readonly name: string;
  /** Its content as a data address. */
  readonly data: string;
}

export interface FileOptions extends About<ChosenFile | undefined> {
  /** How its name may end: "pem". */
  readonly endings: readonly string[];
}

const LARGEST = 30 * 1024 * 1024;

/** A key or a certificate, chosen or dropped. Pictures have a field of their own. */
export function file(about: FileOptions): Field<ChosenFile | undefined> {
  const { endings } = about;
  const isRight = ({ name, size }: File) =>
    size <= LARGEST && endings.includes(name.slice(name.lastIndexOf(".") + 1).toLowerCase());
  const wrong: Message = (e) => e("fieldFile", endings.map((ending) => `.${ending}`).join(", "));
  return {
    about,
    write: (value = about.value) => (value ? { words: value.name, chosen: value.data } : { words: "" }),
    read: ({ words, chosen }): Read<ChosenFile | undefined> => {
      if (chosen !== undefined) return { value: { name: words, data: chosen } };
      return { value: undefined, problem: words ? wrong : undefined };
    },
    draw(box) {
      const take = async ({ currentTarget }: Event): Promise<void> => {
        const control = currentTarget as HTMLInputElement;
        const [taken] = control.files ?? [];
        if (!taken) return;
        const data = isRight(taken) ? await getBase64(taken).catch(() => undefined) : undefined;
        // Another one may have been chosen meanwhile
        if (control.files?.[0] === taken) box.choose({ words: taken.name, chosen: data });
      };
      return framed(
        about,
        box,
        html`<span class="drop field-file">
          ${icon("cloud-arrow-up")}<strong>${box.words || about.placeholder}</strong>
          <input
            id=${box.id}
            type="file"
            accept=${endings.map((ending) => `.${ending}`).join(",")}
            aria-required=${about.required ? "true" : nothing}
            aria-invalid=${box.problem === undefined ? nothing : "true"}
            aria-describedby=${describedBy(about, box)}
            ?disabled=${about.disabled}
            @change=${take}
          />
        </span>`,
      );
    },
  };
}

export interface DateOptions extends About<string> {
  readonly least?: string | undefined;
  readonly most?: string | undefined;
}

/** A day, as text of eight digits like everywhere: "20240229". Two of them that limit each other are a span of time. */
export function date(about: DateOptions): Field<string> {
  const { least, most } = about;
  return {
    about,
    write: (value = about.value) => ({ words: dashed(value) }),
    read({ words }): Read<string> {
      const value = words.replaceAll("-", "");
      if (most && value > most)
        return { value: most, tidy: dashed(most), changed: (e) => e("fieldMost", dashed(most)) };
      if (!least || !value || value >= least) return { value };
      return { value: least, tidy: dashed(least), changed: (e) => e("fieldLeast", dashed(least)) };
    },
    draw: (box) => drawPicker(about, box, "date", dashed(least), dashed(most)),
  };
}

/** "#1e3df7" */
export function colour(about: About<string>): Field<string> {
  return {
    about,
    write: (value = about.value ?? "#1e3df7") => ({ words: value }),
    read: ({ words }) => ({ value: words }),
    draw: (box) => drawPicker(about, box, "color"),
  };
}

function drawPicker(about: About<unknown>, box: Box, type: "date" | "color", least = "", most = ""): Template {
  return framed(
    about,
    box,
    html`<input
      class="input"
      id=${box.id}
      type=${type}
      .value=${live(box.words)}
      min=${least || nothing}
      max=${most || nothing}
      aria-required=${about.required ? "true" : nothing}
      aria-invalid=${box.problem === undefined ? nothing : "true"}
      aria-describedby=${describedBy(about, box)}
      ?disabled=${about.disabled}
      @input=${box.type}
    />`,
  );
}

function dashed(day = ""): string {
  return day.replace(/^(\d{4})(\d\d)(\d\d)$/, "$1-$2-$3");
}
