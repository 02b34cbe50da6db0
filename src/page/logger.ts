/**
 * Tells the makers in small batches how the application is used and what fails in it, as long as the person allows it.
 * Services and screens report through `Logger`, and never hand it a secret.
 */
import { CodedError } from "../base/coded-error";
import { dateToStrS } from "../base/dates";
import { makeid } from "../base/ids";
import type { Scope } from "../base/scope";
import type { DeviceStorage } from "./device-storage";
import { KeptRows } from "./kept-rows";

/** Between two batches, in milliseconds. */
const SENDING_INTERVAL = 30_000;
/** Rows of each kind in one batch. */
const BATCH = 10;
/**
 * Longest body, in letters, that can still be sent while the page closes. Browsers take 64 KB then, and a letter may
 * need three bytes.
 */
const MOST_KEPT_ALIVE = 20_000;
const MODULE_VERSION = "0.0.1";
const USAGE = "front/action/v2";

export type ActionId =
  | "SELECT_FEED_CATEGORY"
  | "SELECT_FEED_SECTION"
  | "SELECT_FEED_TAG"
  | "POST_CREATING_STARTED"
  | "POST_CREATED"
  | "POST_CREATED_SUCCESS"
  | "COLLECTION_CREATED"
  | "CHAT_OPENED"
  | "RECOMMENDATION_SELECTED"
  | "BEST_VIDEO_CLICKED"
  | "VIDEO_LOADED_WITH_RECOMMENDATIONS"
  | "SESSION_STARTED"
  | "USER_STARTED_REGISTRATION"
  | "USER_REGISTRATION_PROCESS"
  | "APP_LOADED_FROM_EXTERNAL_LINK"
  | "POST_COMPLAIN"
  | "COLLECTION_COMPLAIN"
  | "USER_COMPLAIN"
  | "MINIAPP_COMPLAIN"
  | "IMG_PEERTUBE_UPLOAD_SUCCESS"
  | "IMG_PEERTUBE_UPLOAD_FAILED"
  | "IMG_UP1_UPLOAD_FAILED"
  | "IMG_IMGUR_UPLOAD_SUCCESS"
  | "IMG_IMGUR_UPLOAD_FAILED"
  | "COMMENT_BANNER_ALLOWED"
  | "COMMENT_BANNER_SHOWED"
  | "VIDEO_PERFORMANCE";

export interface UsageReport {
  readonly actionId: ActionId;
  readonly actionSubType?: string;
  readonly actionValue?: unknown;
  /** Sent whatever the settings say, and kept until it is: a complaint has to arrive. */
  readonly active?: boolean;
  /** Which video the report is about. Its row names the video and the release instead of the visit, and no language. */
  readonly film?: string;
}

export interface ErrorReport {
  readonly err?: string;
  readonly code?: string | number;
  readonly level?: "error" | "warning" | "diagnostics";
  /** The failure itself, or whatever helps to understand it. */
  readonly payload?: unknown;
  readonly moduleVersion?: string;
  /** Of failing videos: which one, and what the player calls the failure. */
  readonly videoErrorId?: string;
  readonly videoErrorType?: string;
}

export interface LoggerHost {
  /** Address that the endpoint's paths are relative to. Without one nothing is kept and nothing sent. */
  readonly metrics?: string;
  readonly storage: DeviceStorage;
  /** How people use the test network is of no interest. */
  readonly test: boolean;
  /** The person's choice in the settings. */
  sendUserStatistics(): boolean;
  /** The present language of the interface. */
  language(): string;
  readonly release: string;
}

interface Usage {
  readonly type: ActionId;
  readonly subType: string;
  value: unknown;
  readonly language: string;
  readonly film: string | undefined;
}

/** What services and screens see of it. */
export type Logger = Pick<FrontendLogger, "info" | "error">;

export class FrontendLogger {
  readonly #host: LoggerHost;
  readonly #endpoint: string | undefined;
  /** Names this visit. */
  readonly #guid = makeid();
  readonly #userAgent = navigator.userAgent;
  #usage: Usage[] = [];
  #errors: ErrorReport[] = [];
  readonly #kept: KeptRows;
  readonly #stalls = new Map<string, { count: number; since: number }>();

  constructor(host: LoggerHost, scope: Scope) {
    this.#host = host;
    this.#kept = new KeptRows(host.storage, (rows) => this.#post(USAGE, rows));
    if (!host.metrics) return;
    this.#endpoint = host.metrics.replace(/\/*$/, "/");
    scope.interval(() => this.#sendLogsBatch(), SENDING_INTERVAL);
    scope.listen(window, "pagehide", () => this.#sendLogsBatch());
  }

  /** Usage is being recorded. */
  get loggerActive(): boolean {
    return !this.#host.test && this.#host.sendUserStatistics();
  }

  info({ actionId, actionSubType = "", actionValue = "", active = false, film }: UsageReport): void {
    if (!this.#endpoint || !(active || this.loggerActive)) return;
    const record = {
      type: actionId,
      subType: actionSubType,
      value: actionValue,
      language: this.#host.language(),
      film,
    };
    // If the device can't keep the row, it is sent at once, as this is its only chance
    if (active)
      void this.#kept.add(this.#usageRow(record)).then(
        () => this.#sendKept(),
        () => this.#post(USAGE, [this.#usageRow(record)]).catch(() => {}),
      );
    else if (!this.#joinsWaiting(record)) this.#usage.push(record);
  }

  error(report: ErrorReport): void {
    if (!this.#endpoint || !this.#host.sendUserStatistics()) return;
    const record = { ...report, payload: payloadText(report.payload) };
    if (report.err !== "VIDEO_LOADING_ERROR") this.#errors.push(record);
    else if (!this.#isPassingStall(report)) this.#addVideoError(record);
  }

  /** Choices of the same kind share a row. */
  #joinsWaiting({ type, subType, value }: Usage): boolean {
    if (type === "SELECT_FEED_SECTION") {
      return this.#usage.some((waiting) => waiting.type === type && waiting.value === value);
    }
    if (type !== "SELECT_FEED_CATEGORY" && type !== "SELECT_FEED_TAG") return false;
    const waiting = this.#usage.find((record) => record.type === type && record.subType === subType);
    if (!waiting) return false;
    const values = String(waiting.value).split(",");
    if (!values.includes(String(value))) waiting.value = [...values, value].join(",");
    return true;
  }

  /** Videos stall now and then. Only those that go on doing so for a minute are worth a row, once a minute. */
  #isPassingStall({ videoErrorId, videoErrorType }: ErrorReport): boolean {
    if (videoErrorType !== "bufferStalledError" && videoErrorType !== "bufferNudgeOnStall") return false;
    const key = `${videoErrorType} ${videoErrorId}`;
    const now = performance.now();
    const { count, since } = this.#stalls.get(key) ?? { count: 0, since: now };
    const isPassing = count + 1 <= 3 || now - since <= 60_000;
    this.#stalls.set(key, isPassing ? { count: count + 1, since } : { count: 0, since: now });
    return isPassing;
  }

  #addVideoError(record: ErrorReport): void {
    const twin = this.#errors.findIndex(
      ({ err, videoErrorId, videoErrorType }) =>
        err === record.err && videoErrorId === record.videoErrorId && videoErrorType === record.videoErrorType,
    );
    if (twin < 0) this.#errors.push(record);
    else this.#errors[twin] = { ...this.#errors[twin], ...record };
  }

  #sendLogsBatch(): void {
    // The person may have forbidden it since these were noted
    if (!this.#host.sendUserStatistics()) {
      this.#usage = [];
      this.#errors = [];
    }
    const usage = this.#usage.splice(0, BATCH).map((record) => this.#usageRow(record));
    const errors = this.#errors
      .splice(0, BATCH)
      .map(({ level = "error", moduleVersion = "", code = 400, payload = "", err = "" }) =>
        row(level, dateAndTime(), moduleVersion, code, payload, err, this.#userAgent, this.#guid),
      );
    // Rows that don't arrive are lost; they are not worth anybody's battery
    this.#post(USAGE, usage).catch(() => {});
    this.#post("front/add", errors).catch(() => {});
    this.#sendKept();
  }

  /** Sends the kept rows. Those that don't arrive wait for the next time. */
  #sendKept(): void {
    void this.#kept.send(BATCH).catch(() => {});
  }

  #usageRow({ type, subType, value, language, film }: Usage): string {
    const about =
      film === undefined
        ? [MODULE_VERSION, this.#userAgent, this.#guid, language || "no"]
        : [this.#host.release, this.#userAgent, film, "no"];
    return row(type, subType, value, dateAndTime(), ...about);
  }

  async #post(path: string, rows: readonly string[]): Promise<void> {
    if (rows.length === 0) return;
    const body = rows.join(",");
    // With `keepalive` the request goes on when the page closes. Browsers allow that only for short ones
    const keepalive = body.length < MOST_KEPT_ALIVE;
    const request = { method: "POST", keepalive, headers: { "content-type": "text/plain" }, body };
    const { ok, status } = await fetch(this.#endpoint + path, request);
    if (!ok) throw new CodedError(status);
  }
}

function dateAndTime(): string {
  return dateToStrS().replace(/(....)(..)(..)(..)(..)(..)/, "$1-$2-$3 $4:$5:$6");
}

/** Members that may hold a secret stay on the device, whoever hands them over. */
const SECRETS = /token|passw|secret|phrase|mnemonic|seed|private|authorization|cookie|^(key|pin|wif)$/i;

/**
 * The payload as JSON. Inner records keep only those members whose names the outermost record has, too. Members that
 * JSON usually leaves out, such as the message of an `Error`, are included.
 */
function payloadText(payload: unknown): string {
  try {
    const answer = (payload as { response?: { data?: unknown } } | undefined)?.response?.data;
    const source = answer || payload;
    const names = Object.getOwnPropertyNames(source).filter((name) => !SECRETS.test(name));
    const text = JSON.stringify(source, names) as string | undefined;
    if (text === undefined) throw new TypeError(`No JSON for a ${typeof source}`);
    return text;
  } catch (error) {
    return JSON.stringify({
      error: `Unable to stringify received error. Report: ${String(error)}`,
      type: "ERROR_PROCESSING_FAILED",
    });
  }
}

/**
 * A row of values in quotes. The endpoint adds it to a table as it comes, so quotes within a value are doubled: none
 * may end it.
 */
function row(...fields: readonly unknown[]): string {
  const written = fields.map((field) =>
    typeof field === "number" && Number.isFinite(field)
      ? String(field)
      : `'${String(field).replaceAll("\0", "").replace(/['\\]/g, "$&$&")}'`,
  );
  return `(${written.join(",")})`;
}
