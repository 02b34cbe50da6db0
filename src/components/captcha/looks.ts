import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

/** A captcha that looks like any proxy's. Nobody can solve it. */
const ask = (kind: "word" | "tiles") => (page: Page) =>
  page.evaluate((wanted) => {
    const letters = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" width="96" height="96"><text x="20" y="60" font-size="40">ab</text></svg>`;
    const tile = `data:image/svg+xml;base64,${btoa(letters)}`;
    const open = { id: "any", done: false };
    const captcha =
      wanted === "word"
        ? { ...open, img: letters }
        : { ...open, hex: true as const, frames: [Array<string>(7).fill(tile)], overlay: [tile] };
    const getcapcha = () => Promise.resolve(captcha);
    void window.app.nav.api.ask("captcha", { captcha, proxyOptions: { proxy: "any" }, reason: "balance", getcapcha });
  }, kind);

export default {
  "a word": { steps: ask("word"), shows: "Please enter the words in the picture" },
  tiles: { steps: ask("tiles"), shows: "Click on the hexagons" },
} satisfies Looks<"captcha">;
