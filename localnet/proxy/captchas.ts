/** Keeps the captchas that a proxy has given out and judges their answers. */
import { randomInt, randomUUID } from "node:crypto";
import type { CaptchaRecord, ProxyPaths } from "../../src/net/wire/proxy";
import { drawHexagons, drawWord, type Hexagons } from "./captcha-pictures";
import { Denial } from "./denial";

/** "told": the answer comes along, and clients give it by themselves. The others leave it to the person. */
export type CaptchaKind = "told" | "text" | "hexagons";

export interface HexagonRecord extends CaptchaRecord, Hexagons {
  readonly hex: true;
  readonly angles?: readonly number[];
}

interface Captcha {
  readonly id: string;
  readonly word: string;
  /** How far each tile has to be turned. */
  readonly angles: readonly number[];
  tries: number;
  done: boolean;
}

const TRIES = 3;
const TILES = 7;
const UNTURNED = 360;
/** Six letters each. */
const WORDS = (
  "anchor barley candle copper forest garden hammer island kettle ladder magnet marble meadow needle " +
  "orchid pebble pepper pillow planet ribbon saddle silver timber violet walnut willow window winter"
).split(" ");

export class Captchas {
  readonly kind: CaptchaKind;
  readonly #captchas = new Map<string, Captcha>();

  constructor(kind: CaptchaKind) {
    this.kind = kind;
  }

  /** Answers the same captcha again as long as its id is known, solved or not. */
  word(id: unknown): ProxyPaths["captcha"]["answer"] {
    const captcha = this.#find(id, 0);
    return { ...this.#open(captcha), img: drawWord(captcha.word) };
  }

  hexagons(id: unknown): HexagonRecord {
    const captcha = this.#find(id, TILES);
    const { angles, word } = captcha;
    const open = this.#open(captcha);
    return { ...open, hex: true, ...drawHexagons(word, angles), ...(open.result !== undefined && { angles }) };
  }

  answer({ captcha: id, text, angles }: ProxyPaths["makecaptcha"]["data"]): ProxyPaths["makecaptcha"]["answer"] {
    const captcha = this.#captchas.get(String(id));
    if (!captcha) throw new Denial("captcha");
    const turned = captcha.angles.map((_, tile) => angles?.[tile] ?? UNTURNED);
    if (turned.join() !== captcha.angles.join()) throw new Denial("captchanotequal_angles");
    if (text.toLowerCase() !== captcha.word) {
      captcha.tries += 1;
      if (captcha.tries < TRIES) throw new Denial("captcha");
      this.#captchas.delete(captcha.id);
      throw new Denial("captchashots");
    }
    captcha.done = true;
    return { id: captcha.id, done: true };
  }

  isSolved(id: string): boolean {
    return this.#captchas.get(id)?.done ?? false;
  }

  #find(id: unknown, tiles: number): Captcha {
    const known = this.#captchas.get(String(id));
    if (known && (known.done || known.angles.length === tiles)) return known;
    const captcha: Captcha = {
      id: randomUUID(),
      word: WORDS[randomInt(WORDS.length)] ?? "",
      angles: Array.from({ length: tiles }, () => 90 * randomInt(1, 4)),
      tries: 0,
      done: false,
    };
    this.#captchas.set(captcha.id, captcha);
    return captcha;
  }

  #open({ id, done, word }: Captcha): CaptchaRecord {
    return { id, done, ...(this.kind === "told" && !done && { result: word }) };
  }
}
