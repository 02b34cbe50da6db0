/** What a player notes about itself. It stays in memory; the lines before a failure go to whoever hears of that. Nothing is printed. */
import { CodedError } from "../base/coded-error";

const MOST = 10_100;
const DROPPED = 100;

type Failed = (message: string, lines: readonly string[]) => void;

export class VideoLogger {
  #lines: string[] = [];
  readonly #failed: Failed;

  constructor(failed: Failed = () => {}) {
    this.#failed = failed;
  }

  log(message: string, extra?: unknown): void {
    if (this.#lines.length > MOST) this.#lines.splice(0, DROPPED);
    this.#lines.push(`${message} | ${written(extra)}`);
  }

  /** The player can't go on. `failed` gets all lines, and they are forgotten here. */
  error(message: string, extra?: unknown): void {
    this.log(message, extra);
    this.#failed(message, this.#lines.splice(0));
  }
}

function written(extra: unknown): string {
  // An error's own fields may hold requests with what signs them
  if (extra instanceof CodedError) return String(extra.code);
  if (extra instanceof Error) return extra.message;
  if (typeof extra === "object") return JSON.stringify(extra);
  return typeof extra === "string" || typeof extra === "number" || extra === true ? String(extra || "") : "";
}
