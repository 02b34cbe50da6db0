/**
 * Fields for numbers and amounts of coins. What lies beyond their bounds becomes the bound, and the field says so; whoever asks for the
 * value gets the bound in any case.
 */
import { live } from "lit-html/directives/live.js";
import { ALL_COINS, DECIMALS, units, type Units } from "../../base/amounts";
import { writeAmount } from "../../base/written-amounts";
import { readDecimal, writeDecimal } from "../../base/decimals";
import { html, nothing, type Template } from "../html";
import {
  describedBy,
  framed,
  type About,
  type Box,
  type Entry,
  type Field,
  type Message,
  type Pressed,
  type Read,
} from "./field";

interface Bounds<Value> extends About<Value> {
  readonly decimals?: number;
  /** 0, if nothing else is said. */
  readonly least?: Value;
  /** For coins all that there are, if nothing else is said. */
  readonly most?: Value;
  /** Stands behind the number. */
  readonly unit?: string;
}

/** Coins. They are counted in base units; only the field shows decimals. */
export function amount(about: Bounds<Units>): Field<Units> {
  const { decimals = DECIMALS, least = units(0), most = ALL_COINS, unit = "ZELT" } = about;
  const perStep = 10n ** BigInt(DECIMALS - decimals);
  const read = reader({
    decimals,
    isRequired: about.required,
    // A bound may have more decimals than the field. Then the nearest value inside it counts
    least: (BigInt(least) + perStep - 1n) / perStep,
    most: BigInt(most) / perStep,
  });
  const write = (value = about.value) => ({ words: value ? writeAmount(value) : "" });
  return {
    about,
    write,
    read(entry) {
      const { steps, ...rest } = read(entry);
      return { ...rest, value: units(Number(steps * perStep)) };
    },
    ...(decimals > 0 && { pressed: pointForComma }),
    draw: (box) =>
      drawNumber(about, box, { start: write().words, unit, isWhole: decimals === 0, frame: "input input-amount" }),
  };
}

/** Any other number. Whole ones, if no decimals are asked for. */
export function number(about: Bounds<number>): Field<number> {
  const { decimals = 0, least = 0, most } = about;
  const stepsOf = (value: number) => BigInt(Math.round(value * 10 ** decimals));
  const read = reader({
    decimals,
    isRequired: about.required,
    least: stepsOf(least),
    most: most === undefined ? undefined : stepsOf(most),
  });
  const write = (value = about.value) => ({ words: value ? writeDecimal(stepsOf(value), decimals) : "" });
  return {
    about,
    write,
    read(entry) {
      const { steps, ...rest } = read(entry);
      return { ...rest, value: Number(writeDecimal(steps, decimals)) };
    },
    ...(decimals > 0 && { pressed: pointForComma }),
    draw: (box) =>
      drawNumber(about, box, { start: write().words, unit: about.unit, isWhole: decimals === 0, frame: "input" }),
  };
}

interface Limits {
  readonly decimals: number;
  readonly isRequired: boolean | undefined;
  readonly least: bigint;
  readonly most: bigint | undefined;
}

/** Numbers of any size, as whole steps of their last decimal. */
function reader({
  decimals,
  isRequired,
  least,
  most,
}: Limits): (entry: Entry) => Omit<Read<number>, "value"> & { steps: bigint } {
  const written = (steps: bigint) => writeDecimal(steps, decimals);
  const inside = (steps: bigint) => {
    const raised = steps < least ? least : steps;
    return most !== undefined && raised > most ? most : raised;
  };
  return ({ words }) => {
    const found = readDecimal(words, decimals);
    if (found === "empty") return { steps: 0n };
    if (typeof found === "string") return { steps: 0n, problem: unreadable(found, words, decimals) };
    const steps = inside(found.steps);
    if (steps < least) return { steps, problem: (e) => e("fieldTooLittle", written(least)) };
    // Something was written, so "empty" would be wrong
    if (isRequired && steps === 0n && found.rounded) return { steps, problem: (e) => e("fieldTooLittle", written(1n)) };
    let changed: Message | undefined;
    if (steps < found.steps) changed = (e) => e("fieldMost", written(steps));
    else if (steps > found.steps) changed = (e) => e("fieldLeast", written(steps));
    else if (found.rounded) changed = (e) => (decimals ? e("fieldRounded", decimals) : e("fieldRoundedWhole"));
    return { steps, tidy: written(steps), changed };
  };
}

function unreadable(why: "number" | "unclear", words: string, decimals: number): Message {
  if (why === "number") return (e) => e(decimals ? "fieldNumber" : "fieldWholeNumber");
  const [whole = "", parts = ""] = words.trim().split(",");
  return (e) => e("fieldUnclear", { whole: whole + parts, parts: `${whole}.${parts.replace(/0+$/, "") || "0"}` });
}

/**
 * Many keyboards have only a comma for decimals. It becomes a point at once, so everybody sees what it means. A second sign shows that it
 * parted thousands: then it is a comma again, or "1,234.567" would become a million.
 */
function pointForComma({ before, after, hadComma }: Pressed): Pick<Pressed, "before" | "hadComma"> {
  if (!/[.,]$/.test(before)) return { before, hadComma };
  if (/[.,]./.test(before)) return { before: hadComma ? before.replace(".", ",") : before, hadComma: false };
  const isDecimal = before.endsWith(",") && !/[.,]/.test(after);
  return { before: isDecimal ? before.replace(",", ".") : before, hadComma: isDecimal };
}

interface Look {
  /** Stands there until somebody writes. As the control's own value nobody takes it for typed words. */
  readonly start: string;
  readonly unit: string | undefined;
  readonly isWhole: boolean;
  readonly frame: string;
}

function drawNumber(about: About<unknown>, box: Box, { start, unit, isWhole, frame }: Look): Template {
  const control = html`<input
    class=${unit ? nothing : frame}
    id=${box.id}
    type="text"
    inputmode=${isWhole ? "numeric" : "decimal"}
    value=${start}
    .value=${live(box.words)}
    placeholder=${about.placeholder ?? nothing}
    autocomplete="off"
    aria-required=${about.required ? "true" : nothing}
    aria-invalid=${box.problem === undefined ? nothing : "true"}
    aria-describedby=${describedBy(about, box)}
    ?disabled=${about.disabled}
    ?readonly=${about.isFixed}
    @input=${box.type}
  />`;
  return framed(
    about,
    box,
    unit ? html`<span class=${frame}>${control}<span class="unit">${unit}</span></span>` : control,
  );
}
