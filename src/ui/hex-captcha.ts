/** Seven tiles with pieces of a moving picture, which people turn until it is whole. Nothing here knows how they belong. */
import type { Scope } from "../base/scope";
import { safeUrl, schemeOf } from "../base/safe-url";
import "./hex-captcha.css";

export interface HexCaptchaOptions {
  readonly holder: HTMLElement;
  /** The address of the proxy that has given it. Pictures come with it, or from there. */
  readonly proxy?: string;
  /** The words for turning a tile, by its number. */
  readonly label: (tile: number) => string;
  /** How the tiles lie: the hexagons' angle in radians, the length of a side in pixels, columns and rows. */
  readonly puzzle?: Partial<typeof PUZZLE>;
  readonly data: {
    /** For each moment the pictures of all tiles. */
    readonly frames?: readonly (readonly string[])[];
    /** For each moment what lies under them. */
    readonly overlay?: readonly string[];
    /** Milliseconds of a moment. */
    readonly duration?: number;
  };
}

const PUZZLE = { hexagonAngle: Math.PI / 6, sideLength: 48, boardSize: 3 };
const DURATION = 200;
const CALM = 250;

const STATES = ["loading", "success", "error"] as const;

export class HexCaptcha {
  /** How each tile stands now: 90, 180, 270 or 360 degrees. Nothing until somebody has turned one. */
  angles: readonly number[] = [];
  readonly #board = document.createElement("section");
  readonly #turns: number[] = [];

  /** The picture moves until the scope closes. */
  constructor({ holder, proxy, label, puzzle, data }: HexCaptchaOptions, scope: Scope) {
    const { frames = [], overlay = [], duration = DURATION } = data;
    const shape = { ...PUZZLE, ...puzzle };
    const { sideLength: side, boardSize } = shape;
    const board = this.#board;
    const size = 2 * boardSize * side;
    board.className = "hex-captcha";
    board.style.cssText = `width: ${size}px; height: ${size}px`;
    const tiles = placesOf(shape).map(({ top, left }, place) => {
      const tile = document.createElement("button");
      tile.type = "button";
      tile.ariaLabel = label(place + 1);
      tile.style.cssText = `top: ${top}px; left: ${left}px; width: ${2 * side}px; height: ${2 * side}px`;
      tile.append(document.createElement("span"));
      tile.addEventListener("click", () => this.#turn(tile, place));
      this.#turns.push(0);
      return tile;
    });
    board.append(...tiles);
    holder.replaceChildren(board);
    let moment = 0;
    const show = () => {
      board.style.setProperty("--data-image", picture(overlay[moment], proxy));
      for (const [place, tile] of tiles.entries())
        tile.style.setProperty("--data-image", picture(frames[moment]?.[place], proxy));
    };
    show();
    if (frames.length < 2) return;
    scope.interval(() => {
      moment = (moment + 1) % frames.length;
      show();
    }, duration || CALM);
  }

  /** What has become of the answer; nothing while people are still at it. */
  show(state?: (typeof STATES)[number]): void {
    for (const one of STATES) this.#board.classList.toggle(one, one === state);
  }

  /** Turns a tile on, always the same way round. */
  #turn(tile: HTMLElement, place: number): void {
    const turns = (this.#turns[place] ?? 0) + 1;
    this.#turns[place] = turns;
    tile.style.setProperty("--data-angle", `${90 * turns}deg`);
    this.angles = this.#turns.map((count) => 90 * (count % 4) || 360);
    this.show();
  }
}

/** A rosette around the tile in the middle. */
function placesOf({ hexagonAngle, sideLength, boardSize }: typeof PUZZLE) {
  const radius = Math.cos(hexagonAngle) * sideLength;
  const pitch = sideLength + Math.sin(hexagonAngle) * sideLength;
  return Array.from({ length: boardSize * boardSize }, (_, cell) => {
    const [column, row] = [Math.floor(cell / boardSize), cell % boardSize];
    return { row, key: column * 2 * radius + (row % 2) * radius };
  })
    .filter(({ key }) => key > 0)
    .map(({ row, key }) => ({ top: row * pitch + sideLength / 2, left: key - sideLength / 2 }));
}

/** Only pictures, nothing that could end the style, and no request that tells somebody else of this visitor. */
function picture(address = "", proxy = ""): string {
  const safe = safeUrl(address, "media");
  const isOwn = schemeOf(safe) === "data:" || (proxy !== "" && originOf(safe) === originOf(proxy));
  return `url(${JSON.stringify(isOwn ? safe : "")})`;
}

function originOf(address: string): string | undefined {
  return URL.canParse(address) ? new URL(address).origin : undefined;
}
