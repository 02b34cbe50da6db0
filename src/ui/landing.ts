/** What the pages for visitors are made of. Their texts are numbered families of the catalogue. */
import type { Localization } from "../localization/localization";
import type { CatalogueText } from "../localization/texts";
import { html, icon, nothing, type Content, type Template } from "./html";
import "./kit/landing.css";
import "./kit/figures.css";

const pictures: Readonly<Record<string, string>> = import.meta.glob("./screens/*.webp", {
  eager: true,
  query: "?url",
  import: "default",
});

/** Width and height of the photographs in `screens/`, made by `scripts/photographs.mjs`. */
const SIZES = {
  home: [1600, 1000],
  write: [683, 1400],
  answer: [683, 1050],
  article: [683, 1050],
  films: [683, 1050],
  wallet: [683, 1050],
} as const;
export type Photograph = keyof typeof SIZES;

/** A real screen, in the reader's theme. The words beside it say what it shows. */
export function photograph(name: Photograph, classes = ""): Template {
  const [width, height] = SIZES[name];
  const picture = (theme: "light" | "black", place: string) => html`
    <img
      class="${place}"
      src="${pictures[`./screens/${name}-${theme}.webp`]}"
      alt=""
      width="${width}"
      height="${height}"
      loading="lazy"
    />
  `;
  return html`<span class="screen ${classes}">${picture("light", "in-light")}${picture("black", "in-dark")}</span>`;
}

/** Reads the numbered texts of one family. */
export type Say = (number: number | "") => CatalogueText;

export function sayer(localization: Pick<Localization, "lookup">, family: string): Say {
  return (number) => {
    const key = `${family}${number}`;
    const text = localization.lookup(key);
    // Some are empty on purpose
    return text === key ? "" : text;
  };
}

/** Sentences in one line. Chinese ones have no blank between them. */
export const together = (say: Say, ...numbers: readonly (number | "")[]): Template =>
  html`${numbers.map(say).map((words) => html`${words}${/[。，？！]$/.test(String(words)) ? "" : " "}`)}`;

export const paragraphs = (say: Say, ...numbers: readonly (number | "")[]): Content =>
  numbers.map((number) => {
    const words = say(number);
    return words ? html`<p>${words}</p>` : nothing;
  });

export const ticks = (say: Say, ...numbers: readonly number[]): Template => html`
  <ul class="landing-ticks">
    ${numbers.map((number) => html`<li>${icon("check")}<span>${say(number)}</span></li>`)}
  </ul>
`;

/** A heading with its text, side by side with others. */
export const facts = (items: readonly { readonly title: Content; readonly text: Content }[]): Template => html`
  <ul class="landing-three">
    ${items.map(
      ({ title, text }) =>
        html`<li>
          <h3>${title}</h3>
          <p>${text}</p>
        </li>`,
    )}
  </ul>
`;

export const part = (title: Content, body: Content): Template => html`
  <section class="landing-part">
    <h2 class="landing-heading">${title}</h2>
    ${body}
  </section>
`;

/** The page's first words, with a picture. */
export const hello = (title: Content, lead: Content, picture: Photograph, more: Content = nothing): Template => html`
  <section class="landing-row landing-hello">
    <div class="landing-words">
      <h1 class="landing-title">${title}</h1>
      <p class="landing-lead">${lead}</p>
      ${more}
    </div>
    ${photograph(picture)}
  </section>
`;

/** Words and a picture; `turned` puts the picture first. */
export const row = (title: Content, text: Content, picture?: Photograph, turned = false): Template => {
  const shown = picture ? photograph(picture) : nothing;
  return html`
    <section class="landing-row">
      ${turned ? shown : nothing}
      <div>
        <h2 class="landing-heading">${title}</h2>
        ${text}
      </div>
      ${turned ? nothing : shown}
    </section>
  `;
};

/** Rows begin with what is compared. */
export const comparison = (
  head: readonly Content[],
  rows: readonly (readonly Content[])[],
  note: Content = nothing,
): Template => html`
  <section class="landing-part">
    <div class="table-frame" tabindex="0" role="region" aria-label="${head.slice(-2).map(String).join(" / ")}">
      <table class="table">
        <thead>
          <tr>
            <td></td>
            ${head.map((name) => html`<th scope="col">${name}</th>`)}
          </tr>
        </thead>
        <tbody>
          ${rows.map(
            ([name, ...values]) =>
              html`<tr>
                <th scope="row">${name}</th>
                ${values.map((value) => html`<td>${value}</td>`)}
              </tr>`,
          )}
        </tbody>
      </table>
    </div>
    ${note}
  </section>
`;

/** Ends a sentence, as its script does. */
export const stop = (words: CatalogueText): string => (/\p{Script=Han}/u.test(String(words)) ? "。" : ".");

/** How one earns, on the coins' own dark ground. `coin` follows the words that end with it. */
export const earning = (title: Content, lead: Content, coin: CatalogueText, texts: Content): Template => html`
  <section class="landing-coin ink">
    <h2 class="landing-heading">${title}</h2>
    <div class="stack">
      <p>${lead}</p>
      <p>${coin} <b>ZELT${stop(coin)}</b></p>
      ${texts}
    </div>
  </section>
`;

export const story = (parts: Content): Template => html`<div class="landing whole-page">${parts}</div>`;
