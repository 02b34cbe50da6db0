/**
 * The one table that turns a failure's code into what people read. Services and screens pass codes around and end with
 * `errorHandler(code, true)`.
 */
import type { ErrorCode } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import { nodeWords } from "../../net/failures";
import type { LabelKey } from "../../localization/texts";
import { late } from "./late-errors";

type App = Pick<Application, "localization" | "widgets" | "zsdk">;

/** `detail` says more about the failure, `error` is what was thrown. */
export type ErrorWords = (detail?: string, error?: unknown) => string;

/** Codes whose text is one of the catalogue, and nothing more. */
const TEXTS: Readonly<Record<string, LabelKey>> = {
  privatekey: "e13229",
  node: "e13232",
  offline: "e13231",
  408: "error408",
  2000: "e2000",
  [-1]: "e2000",
  313: "lockedaccount",
  imageerror: "imageerror",
  receiver: "wsaddressnotv",
  nodethere: "e13292",
  walletEarlier: "walletEarlier",
  actions_needsAccount: "splitSignIn",
  actions_rejectedFromNodes_ignore: "actions_rejectedFromNodes",
  66: "e13257",
  65: "e13258",
  64: "e13259",
  62: "e13260",
  61: "e13248",
  60: "e13257_1",
  49: "saveSettingsLimit",
  48: "canSpendError",
  47: "err47",
  42: "e13233",
  41: "e13234",
  40: "e13235",
  39: "e13236",
  38: "e13237",
  37: "e13238",
  35: "e13239",
  34: "e13240",
  33: "e13241",
  32: "e13242",
  31: "e13243",
  30: "e13244",
  29: "e13245",
  28: "e28error",
  27: "e13246",
  26: "e13247",
  25: "e13248",
  24: "e13249",
  23: "e13250",
  22: "e13251",
  21: "e13252",
  20: "e13253",
  19: "e13254",
  18: "e13255",
  17: "e13256",
  16: "e13257",
  15: "e13258",
  14: "e13259",
  13: "e13260",
  12: "unexperror12",
  11: "dataenteredincorrectly",
  10: "unexperror10",
  9: "SelfSubscribeError",
  8: "DoubleSubscribeError",
  7: "InvalideSubscribeError",
  6: "ChangeInfoLimitError",
  5: "SelfScoreError",
  4: "doubleLimitLight",
  1: "checkScoreErrorLight",
  relationlimit: "relationLimit",
  relationlate: "relationLate",
  earlierUnclear: "earlierUnclear",
  earlierPublished: "earlierPublished",
};
/** Why an act waits or was refused; their texts have the codes' own names. */
const OF_THE_QUEUE = /^actions_/;

export class ErrorTable {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** What the table has for a code. */
  entry(code: ErrorCode): ErrorWords | undefined {
    const { e } = this.#app.localization;
    const key = String(code);
    switch (key) {
      case "network":
        return (detail) => (detail ? e("labelled", { label: e("e13230"), value: detail }) : e("e13230"));
      case "proxy":
        return () => `${e("e13231")} / 1`;
      case "proxymain":
        return () => `${e("e13231")} / 2`;
      case "ul100":
        return () => `${e("e13293")} /ul100`;
      case "tosmallamount":
        return () => "Too small amount";
      case "-26":
        return (_, error) => {
          const words = nodeWords(error) ?? "Error code: -26";
          return words.startsWith("dust") ? e("dust (code 64)") : words;
        };
      case "3":
        return () => e("scoreLimitLight");
      case "2":
        return () => e("postLimitLight", this.#limit("post"));
      default: {
        const text = Object.hasOwn(TEXTS, key) ? TEXTS[key] : OF_THE_QUEUE.test(key) ? key : undefined;
        const words = text && String(this.#app.localization.lookup(text));
        // An act's texts come after the first screen
        return words && words !== text ? () => words : undefined;
      }
    }
  }

  /** Shows what went wrong. */
  readonly errorHandler = (error: unknown, detail?: string): void => {
    const words = this.errorHandlerSimple(error, detail);
    if (words) this.#app.widgets.sitemessage(words);
  };

  /** The text alone, for screens that have a place for it. */
  readonly errorHandlerSimple = (error: unknown, detail?: string): string => {
    const code = typeof error === "object" && error !== null ? (error as { code?: ErrorCode }).code : error;
    const entry = typeof code === "string" || typeof code === "number" ? this.entry(code) : undefined;
    return (entry ?? this.entry("network"))?.(detail, error) ?? "";
  };

  /** How many acts of a kind the person may do in a day. */
  #limit(kind: "post"): number {
    const state = this.#app.zsdk.userState.getmy();
    return (Number(state?.[`${kind}_unspent`]) || 0) + (Number(state?.[`${kind}_spent`]) || 0);
  }
}

/** Whoever may ask the platform for words at once brings the table along. */
export function bringErrorTable(): void {
  late.ErrorTable = ErrorTable;
}
