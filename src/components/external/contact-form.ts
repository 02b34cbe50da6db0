/** What sellers may want to know of who pays: how to reach them, and where a parcel goes. */
import type { Translate } from "../../localization/texts";
import type { PaymentRecord, Shipment } from "../../platform/money/payments.service";
import { choice } from "../../ui/forms/choice-fields";
import { Form } from "../../ui/forms/form";
import { email, line, phone } from "../../ui/forms/text-fields";
import { countries } from "./countries";

export type ContactForm = ReturnType<typeof contactForm>;

/** `known`: what the person has written before. */
export function contactForm(
  e: Translate,
  known: () => PaymentRecord,
  host: { readonly draw: () => void; readonly changed: () => void },
) {
  return new Form(
    e,
    (entries) => {
      const { email: mail = "", phone: number = "", shipment = {} } = known();
      const own = (key: keyof Shipment) => shipment[key] ?? "";
      const isAmerican = (entries["country"]?.words ?? own("country")) === "US";
      return {
        email: email({ label: e("shareviagroupemail"), value: mail, required: true, autocomplete: "email" }),
        phone: phone({ label: e("phone"), value: number, required: true, autocomplete: "tel" }),
        name: line({ label: e("name"), value: own("name"), autocomplete: "name" }),
        country: choice({
          label: e("country"),
          value: own("country"),
          placeholder: e("country"),
          required: true,
          choices: countries(),
        }),
        address: line({ label: e("address"), value: own("address"), required: true, autocomplete: "address-line1" }),
        address2: line({ label: e("address2"), value: own("address2"), disabled: !isAmerican }),
        city: line({ label: e("city"), value: own("city"), required: true, autocomplete: "address-level2" }),
        state: line({ label: e("state"), value: own("state"), disabled: !isAmerican }),
        zipcode: line({ label: e("zipcode"), value: own("zipcode"), required: true, autocomplete: "postal-code" }),
      };
    },
    host,
  );
}
