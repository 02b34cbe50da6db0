/** Lazy pictures, a carousel, a loading bar and circles, and the conversions by name, for `pictures.test.ts`. */
import { Scope } from "../../src/base/scope";
import { ecaretPosition } from "../../src/page/caret";
import * as clipboard from "../../src/page/clipboard";
import * as backgrounds from "../../src/ui/background-pictures";
import { carousel } from "../../src/ui/carousel";
import { lightCircles } from "../../src/ui/circles";
import { resizeGif } from "../../src/ui/gif-resizing";
import { element, html } from "../../src/ui/html";
import { draw } from "../../src/ui/insert";
import { LoadingBar } from "../../src/ui/loading-bar";
import * as conversion from "../../src/ui/picture-conversion";
import * as pictures from "../../src/ui/pictures";
import { drawRoundedImage } from "../../src/ui/rounded-picture";
import * as saving from "../../src/ui/saving";

const hostile = `/made/green.png?"),url("/made/stolen.png`;
const frame = "width: 5rem; height: 5rem; border-radius: var(--radius-field); background-color: var(--fill)";

const lazy = element(html`<div class="row" id="lazy"></div>`);
const show = (address: string) =>
  draw(
    lazy,
    html`<span id="template" style="${frame}" ${backgrounds.bgImagesClApplyTemplate(address)}></span>
      <span id="first" style="${frame}" image="/made/red.png"></span>
      <span id="second" style="${frame}" image="/made/red.png"></span>
      <span id="hostile" style="${frame}" image="${hostile}"></span>
      <span id="script" style="${frame}" image="javascript:alert(1)"></span>
      <span id="missing" style="${frame}" image="/made/missing.png"></span>
      <span id="none" style="${frame}" image="*"></span>`,
  );

const row = element(
  html`<div id="row" style="max-width: 20rem">
    <div class="pictures-row" tabindex="0" aria-label="Pictures" role="group" style="display: flex; overflow-x: auto">
      ${["red", "green", "blue"].map(
        (colour) => html`<div class="one" style="flex: 0 0 100%; height: 10rem" image="/made/${colour}.png"></div>`,
      )}
    </div>
  </div>`,
);

const bar = element(html`<button id="bar" class="loading-bar" aria-label="Saving the video"></button>`);
const ground = element(html`<div id="ground" style="position: relative; height: 12rem; overflow: hidden"></div>`);

show("/made/blue.png");
document.querySelector("#here")?.append(lazy, row, bar, ground);
const scope = new Scope();
const markers = carousel(row, ".one", ".pictures-row", scope);
const loadingBar = new LoadingBar(bar, scope);
loadingBar.setValue(40);
lightCircles(ground, { quantity: 10 });

/** A picture with one colour on its left half, the rest see-through. */
function half(width: number, height: number, colour: string): string {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d");
  if (!context) throw new TypeError("No canvas");
  context.fillStyle = colour;
  context.fillRect(0, 0, width / 2, height);
  return canvas.toDataURL();
}

/** Size of a picture and the colours in the middle of its left and right half. */
async function measure(src: string): Promise<{ size: string; left: string; right: string }> {
  const picture = new Image();
  picture.src = src;
  await picture.decode();
  const { width, height } = picture;
  const context = Object.assign(document.createElement("canvas"), { width, height }).getContext("2d");
  context?.drawImage(picture, 0, 0);
  const at = (x: number) => String(context?.getImageData(Math.floor(width * x), Math.floor(height / 2), 1, 1).data);
  return { size: `${width} x ${height}`, left: at(0.25), right: at(0.75) };
}

const parts = {
  ...pictures,
  ...backgrounds,
  ...conversion,
  ...saving,
  ...clipboard,
  ecaretPosition,
  drawRoundedImage,
  resizeGif,
  lazy,
  show,
  markers,
  half,
  measure,
};
window.picturesPage = parts;

declare global {
  interface Window {
    picturesPage: typeof parts;
  }
}
