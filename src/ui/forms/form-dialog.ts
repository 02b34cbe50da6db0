/** A few fields in a dialog: an address, a key, a certificate. */
import type { Translate } from "../../localization/texts";
import type { ButtonKind } from "../button";
import { html, type Content } from "../html";
import type { Dialog, Widgets } from "../widgets";
import { Form, type Entries, type Fields, type ValuesOf } from "./form";

export interface FormQuestion<Of extends Fields> {
  readonly header: Content;
  /** Above the fields: whom it concerns. */
  readonly note?: Content;
  readonly fields: (entries: Entries) => Of;
  readonly accept?: string;
  readonly kind?: ButtonKind;
  /** Answers what is wrong with the values. Then the dialog stays, and a note says it. */
  readonly check?: (values: ValuesOf<Of>) => string | undefined;
}

/** Answers nothing when the person has thought better of it. What was written is kept nowhere. */
export function askForm<Of extends Fields>(
  { e, widgets }: { readonly e: Translate; readonly widgets: Widgets },
  { header, note, fields, accept = e("daccept"), kind = "strong", check }: FormQuestion<Of>,
): Promise<ValuesOf<Of> | undefined> {
  return new Promise((resolve) => {
    let dialog: Dialog | undefined;
    const form = new Form(e, fields, { draw: () => draw() });
    const draw = () => {
      const submit = (event: Event) => {
        event.preventDefault();
        dialog?.el?.querySelector<HTMLButtonElement>(".btn1")?.click();
      };
      dialog?.replacehtml(
        html`<div class="stack">
          ${note}
          <form class="stack" @submit=${submit}>${form.draw()}</form>
        </div>`,
      );
    };
    widgets.dialog({
      header,
      html: " ",
      btn1text: accept,
      btn1kind: kind,
      btn2text: e("dcancel"),
      wrap: true,
      clbk(_, opened) {
        dialog = opened;
        draw();
        dialog.el?.querySelector<HTMLElement>("form :is(input:not([type=radio]), textarea)")?.focus();
      },
      success() {
        const values = form.check();
        if (!values) return false;
        const problem = check?.(values);
        if (problem) widgets.sitemessage(problem);
        else resolve(values);
        return problem === undefined;
      },
      fail: () => true,
      onDestroy: () => resolve(undefined),
    });
  });
}
