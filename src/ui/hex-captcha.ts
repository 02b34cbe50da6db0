/** Seven tiles with pieces of a moving picture, which people turn until it is whole. Nothing here knows how they belong. */
import type { Scope } from "../base/scope";
import { safeUrl } from "../base/safe-url";
import "./hex-captcha.css";

export interface HexCaptchaOptions {
  readonly holder: HTMLElement;
  /** The words for turning a tile, by its number. */
  readonly label: (tile: number) => string;
  readonly data: { readonly frames: readonly (readonly string[])[]; readonly overlay: readonly string[] };
  /** Milliseconds of a frame. */
  readonly duration?: number;
}

const SIDE = 48;
const ANGLE = Math.PI / 6;
const COUNT = 3;
const FRAME = 250;

export class HexCaptcha {
  /** How each tile stands now: 90, 180, 270 or 360 degrees. Nothing until somebody has turned one. */
  angles: readonly number[] = [];
  readonly #turns: number[] = [];

  constructor({ holder, label, data, duration = FRAME }: HexCaptchaOptions, scope: Scope) {
    const { frames, overlay } = data;
    const board = document.createElement("div");
    board.className = "hex-captcha";
    board.style.cssText = `width: ${2 * COUNT * SIDE}px; height: ${2 * COUNT * SIDE}px`;
    const tiles = places().map(({ top, left }, place) => {
      const tile = document.createElement("button");
      tile.type = "button";
      tile.ariaLabel = label(place + 1);
      tile.style.cssText = `top: ${top}px; left: ${left}px; width: ${2 * SIDE}px; height: ${2 * SIDE}px`;
      tile.append(document.createElement("span"));
      tile.addEventListener("click", () => this.#turn(tile, place));
      this.#turns.push(0);
      return tile;
    });
    board.append(...tiles);
    holder.replaceChildren(board);
    let frame = 0;
    const show = () => {
      board.style.setProperty("--data-image", picture(overlay[frame]));
      for (const [place, tile] of tiles.entries())
        tile.style.setProperty("--data-image", picture(frames[frame]?.[place]));
    };
    show();
    scope.interval(() => {
      frame = (frame + 1) % Math.max(frames.length, 1);
      show();
    }, duration || FRAME);
  }

  /** Always the same way round. */
  #turn(tile: HTMLElement, place: number): void {
    const turns = (this.#turns[place] ?? 0) + 1;
    this.#turns[place] = turns;
    tile.style.setProperty("--data-angle", `${90 * turns}deg`);
    this.angles = this.#turns.map((count) => 90 * (count % 4) || 360);
  }
}

/** A rosette around the tile in the middle. */
function places(): readonly { readonly top: number; readonly left: number }[] {
  const radius = Math.cos(ANGLE) * SIDE;
  const pitch = SIDE + Math.sin(ANGLE) * SIDE;
  return Array.from({ length: COUNT * COUNT }, (_, cell) => {
    const [column, row] = [Math.floor(cell / COUNT), cell % COUNT];
    return { row, key: column * 2 * radius + (row % 2) * radius };
  })
    .filter(({ key }) => key > 0)
    .map(({ row, key }) => ({ top: row * pitch + SIDE / 2, left: key - SIDE / 2 }));
}

/** From a proxy: only pictures, and nothing that could end the style. */
function picture(address = ""): string {
  return `url(${JSON.stringify(safeUrl(address, "media"))})`;
}
