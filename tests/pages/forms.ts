/** The gallery of fields: a form with every kind of them, and one that sends coins, for `forms.test.ts`. `?loc=de` shows it in German. */
import { COIN, units } from "../../src/base/amounts";
import { Localization } from "../../src/localization/localization";
import { html, render } from "../../src/ui/html";
import { choice, choices, yesNo } from "../../src/ui/forms/choice-fields";
import { Form } from "../../src/ui/forms/form";
import { amount, number } from "../../src/ui/forms/number-fields";
import { colour, date, file } from "../../src/ui/forms/other-fields";
import { suggested } from "../../src/ui/forms/suggestions";
import { tree } from "../../src/ui/forms/tree-field";
import { ValueTree } from "../../src/ui/forms/value-tree";
import { email, line, link, nickname, phone, secret, text } from "../../src/ui/forms/text-fields";

const here = document.querySelector<HTMLElement>("#here") ?? document.body;
const log: string[] = [];
const localization = new Localization("Corvella", localStorage, {
  removeParameters() {},
  emit() {},
  reload: () => Promise.resolve(),
  clearlocal() {},
  changeLocalization() {},
});
await localization.init();
await localization.more("interface");
const { e } = localization;

/** What the page knows changes while people write. */
const world = { balance: units(50 * COIN), site: "" };
const host = (name: string) => ({ draw, changed: (key: string) => void log.push(`${name} ${key}`) });
const note = (name: string) => (values: object) =>
  void log.push(`${name} ${JSON.stringify(values, (_key, value: unknown) => value)}`);

const people = [
  { value: "tsrnwallet", words: "Account Address" },
  {
    value: "PR7srzZt4EfcNb3s27grgmiG8aB9vYNV82",
    words: "Amara Diallo",
    content: html`<span class="avatar">A</span><span>Amara Diallo</span>`,
  },
  { value: "PNnDyLRjyLkGNJQVYWm6mBTqNBDHsWEQSW", words: "Artyom Belov" },
];

const pay = new Form(
  e,
  () => ({
    reciever: suggested({ label: "Receiver address", required: true, suggestions: people }),
    amount: amount({ label: "Amount", required: true, most: world.balance, hint: "All of it can be sent" }),
    message: line({ label: "Message", most: 80 }),
    fees: choice({ label: "Fees", choices: { include: "Receiver", exclude: "Sender" }, look: "segments" }),
  }),
  host("pay"),
);

const profile = new Form(
  e,
  () => ({
    name: nickname({ label: "Nickname", required: true, most: 20, hint: "As others shall see it" }),
    email: email({ label: "Email" }),
    language: choice({ label: "Language", choices: { en: "English", ru: "Русский" } }),
    about: text({ label: "About myself", most: 1000, placeholder: "Bread, bicycles and other slow things" }),
    site: link({ label: "Web site", value: world.site }),
  }),
  host("profile"),
);

const trades = new ValueTree([
  {
    id: "food",
    name: "Food",
    values: [
      { id: "1071", name: "Bread and cakes" },
      { id: "1051", name: "Cheese" },
    ],
  },
  { id: "3092", name: "Bicycles" },
]);

const others = new Form(
  e,
  (entries) => ({
    secret: secret({ label: "Private key" }),
    password: secret({ label: "New password", isNew: true }),
    phone: phone({ label: "Phone" }),
    outputs: number({ label: "Count of outputs", value: 1, least: 1, most: 200 }),
    price: number({ label: "Price", decimals: 2, unit: "USD" }),
    order: choice({
      label: "Order",
      placeholder: "Choose sorting",
      choices: { time: "New first", timeup: "Old first" },
    }),
    who: choice({
      label: "Who may read it",
      choices: { all: "Everyone", followers: "Followers", paid: "Subscribers, 20 ZELT a month" },
      look: "dots",
    }),
    days: choices({ label: "Days", required: true, choices: { sat: "Saturday", sun: "Sunday" } }),
    trades: tree({ label: "Trades", tree: trades, autoSearch: true }),
    sound: yesNo({ label: "Sound", value: true }),
    terms: yesNo({ label: "I have read the terms", look: "tick", required: true }),
    certificate: file({ label: "Certificate", placeholder: "Upload file with .pem extension", endings: ["pem"] }),
    from: date({ label: "From", most: entries["to"]?.words.replaceAll("-", "") }),
    to: date({ label: "To", least: entries["from"]?.words.replaceAll("-", "") }),
    colour: colour({ label: "Colour" }),
    closed: line({ label: "Closed", value: "Only in the desktop app", disabled: true }),
  }),
  host("others"),
);

function draw(): void {
  const forms = { pay, profile, others };
  const section = <Name extends keyof typeof forms>(name: Name) =>
    html`<form class="card stack" id=${name} novalidate @submit=${forms[name].submit(note(name))}>
      <h2>${name}</h2>
      ${forms[name].draw()}
      <button class="button">Send ${name}</button>
    </form>`;
  render(
    html`<h1>Forms</h1>
      ${Object.keys(forms).map((name) => section(name as keyof typeof forms))}`,
    here,
  );
}
draw();

const tools = { log, world, draw, pay, profile, others };
declare global {
  interface Window {
    formTools: typeof tools;
  }
}
Object.assign(window, { formTools: tools });
