/** What a player notes about itself, kept in memory for a report to the makers. Nothing is printed, and nothing sent unasked. */
import { CodedError } from "../base/coded-error";

const MOST = 10_100;
const DROPPED = 100;

type Level = "info" | "warn" | "error";

export class VideoLogger {
  /** Keeps small steps too, not only what goes wrong. */
  readonly #isThorough: boolean;
  #lines: string[] = [];
  readonly #hooks: { readonly level: Level; readonly tell: (message: string, extra?: unknown) => void }[] = [];

  constructor(isThorough = false) {
    this.#isThorough = isThorough;
  }

  log(message: string, extra?: unknown): void {
    if (this.#isThorough) this.#keep(message, extra);
  }

  info(message: string, extra?: unknown): void {
    this.#note("info", message, extra);
  }

  warn(message: string, extra?: unknown): void {
    this.#note("warn", message, extra);
  }

  error(message: string, extra?: unknown): void {
    this.#note("error", message, extra);
  }

  addHook(level: Level, tell: (message: string, extra?: unknown) => void): void {
    this.#hooks.push({ level, tell });
  }

  /** All lines so far; they are forgotten with that. */
  takeLines(): readonly string[] {
    return this.#lines.splice(0);
  }

  #note(level: Level, message: string, extra: unknown): void {
    for (const hook of this.#hooks) if (hook.level === level) hook.tell(message, extra);
    this.#keep(message, extra);
  }

  #keep(message: string, extra: unknown): void {
    if (this.#lines.length > MOST) this.#lines.splice(0, DROPPED);
    this.#lines.push(`${message} | ${written(extra)}`);
  }
}

function written(extra: unknown): string {
  // An error's own fields may hold requests with what signs them
  if (extra instanceof CodedError) return String(extra.code);
  if (extra instanceof Error) return extra.message;
  if (typeof extra === "object") return JSON.stringify(extra);
  return typeof extra === "string" || typeof extra === "number" || extra === true ? String(extra || "") : "";
}
