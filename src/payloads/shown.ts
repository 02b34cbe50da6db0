/**
 * What screens show. Every kind of act that says something has a twin here, made from a node's record or from the act itself while
 * it is still on its way. Their texts are those of strangers, as they wrote them: plain texts, which templates escape.
 */
import type { ErrorCode } from "../base/coded-error";
import type { RecordOf } from "./payload";
import { record, text } from "./reading";
import type { ModFlag, UpvoteShare } from "./scores";

/** With the marks that the queue sets on what isn't in a block yet. */
export abstract class Shown {
  abstract readonly type: string;
  /** Sent, not confirmed. */
  temp: unknown = null;
  /** Not sent yet; its id is then that of the act in the queue. */
  relay: boolean | undefined;
  /** Changes something that is there already. */
  editing: boolean | undefined;
  actor: string | undefined;
  actionId: string | undefined;
  /** The word for the kind of act, where one payload has several. */
  optype: string | undefined;
  rejected: ErrorCode | undefined;
  /** Waits for something outside, such as a video. */
  checkSend: boolean | undefined;

  abstract _import(from: RecordOf): void;
  abstract export(): RecordOf;

  /** Takes over a record, or its JSON text. */
  import(from: string | RecordOf): void {
    this._import(record(typeof from === "string" ? JSON.parse(from) : from));
  }
}

/** What its author may change and delete later. */
export abstract class Publication extends Shown {
  txid = "";
  /** The node's number for it: later records of the chain have larger ones. */
  id: unknown;
  /** The author's. */
  address = "";
  time = new Date();
  _time: unknown;
  deleted = false;
  txidEdit: string | undefined;
  edit: boolean | undefined;
  /** It comes from what was saved on this device, not from a node. */
  ___temp = false;

  /** What is missing stays as it was. */
  protected importOrigin(from: RecordOf): void {
    this.txid = text(from["txid"]) || this.txid;
    this.id = from["id"] ?? this.id;
    this.address = text(from["address"]) || this.address;
    this.time = dateOf(from["time"]) ?? this.time;
    this._time = from["_time"] ?? this._time;
    if (from["deleted"]) this.deleted = true;
    if (from["txidEdit"]) this.txidEdit = text(from["txidEdit"]);
    if (from["txidEdit"] || from["edit"]) this.edit = true;
    this.temp = from["temp"] || null;
    if (from["___temp"]) this.___temp = true;
  }
}

/** How something looks to those it is sent to. */
export interface SharingCard {
  readonly title: string;
  readonly image?: string | undefined;
  readonly images?: readonly string[];
  readonly files?: readonly string[];
  readonly html: { readonly body: string; readonly preview: string };
  readonly text: { readonly body: string; readonly preview: string; readonly title?: string };
}

/** What cards ask of the application. */
export interface SharingHost {
  name(address: string): string;
  e(key: "postBy" | "collectionBy", author: string): string;
  /** The phone's own way to send things to other apps. */
  readonly sharesNatively: boolean;
}

/** How many visible characters of a text a card quotes. */
export const QUOTED = { html: 160, text: 130 };

export function dateOf(seconds: unknown): Date | undefined {
  const date = new Date(Number(seconds) * 1000);
  return Number(seconds) && !Number.isNaN(date.getTime()) ? date : undefined;
}

export function secondsOf(date: Date): number {
  return date.getTime() / 1000;
}

// The code of payloads is loaded only for people who write something

export async function flag(target: string, author: string, reason: string | number): Promise<ModFlag> {
  const { ModFlag: Payload } = await import("./scores");
  return Payload.of(target, author, reason);
}

export async function stars(target: string, author: string, value: number): Promise<UpvoteShare> {
  const { UpvoteShare: Payload } = await import("./scores");
  return Payload.of(target, author, value);
}
