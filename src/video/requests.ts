/** How video servers are asked, and how they say no. */
import { CodedError, codeOf } from "../base/coded-error";
import { exchange, type Exchange, type WholeAnswer } from "../page/sending";
import { findResponseError } from "../page/requests";
import { record } from "../payloads/reading";
import { urlextended } from "../base/server-address";

export type FormValue = string | number | boolean | Blob | readonly string[] | undefined;

export interface Question extends Exchange {
  readonly query?: Readonly<Record<string, string | number | boolean>>;
  readonly form?: Readonly<Record<string, FormValue>>;
  /** The form is sent URL-encoded, which files can't be. */
  readonly isPlain?: boolean;
  readonly body?: Blob;
}

/** A server's no. It holds nothing of the request, so it can be noted down. */
export class ServerRefusal extends CodedError {
  /** In the server's own words, which are a stranger's. */
  readonly said: string | undefined;
  readonly status: number;
  readonly host: string;

  constructor(host: string, { status, text }: Pick<WholeAnswer, "status" | "text">) {
    const body = record(jsonOf(text));
    const { code } = body;
    super(typeof code === "string" || typeof code === "number" ? code : status);
    this.said = remarkOf(body) || findResponseError({ response: { data: body } });
    this.status = status;
    this.host = host;
  }
}

/** What newer servers say of the first field that they don't take, unless it says nothing. */
function remarkOf(body: Readonly<Record<string, unknown>>): string {
  const [first] = Object.values(record(body["invalid-params"]));
  const { msg } = record(first);
  return typeof msg === "string" && msg !== "Invalid value" ? msg : "";
}

/** The status of a server's no, whatever it calls it; else the failure's code. */
export function statusOf(error: unknown): string | number {
  return error instanceof ServerRefusal ? error.status : codeOf(error);
}

/** The answer as it comes, whatever its status. Fails with "network" or "cancel". */
export function reach(host: string, path: string, question: Question = {}): Promise<WholeAnswer> {
  const { query = {}, form, isPlain = false, body, method, headers, progress, signal } = question;
  const parameters = String(new URLSearchParams(Object.entries(query).map(([name, value]) => [name, String(value)])));
  const address = `${urlextended(host).current}/api/v1/${path}${parameters && `?${parameters}`}`;
  const content = form ? (isPlain ? plain(form) : multipart(form)) : (body ?? null);
  return exchange(address, content, {
    method: method ?? (content ? "POST" : "GET"),
    headers: { accept: "application/json", ...headers },
    progress,
    signal,
  });
}

/** The answer's content. Fails with what the server refuses it for. */
export function contentOf(host: string, answer: WholeAnswer): unknown {
  if (answer.status < 200 || answer.status > 299) throw new ServerRefusal(host, answer);
  const content = answer.text === "" ? {} : jsonOf(answer.text);
  if (content === undefined) throw new CodedError("garbage");
  return content;
}

function jsonOf(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function plain(form: Readonly<Record<string, FormValue>>): URLSearchParams {
  const words = Object.entries(form).flatMap(([name, value]) =>
    typeof value === "object" || value === undefined ? [] : [[name, String(value)]],
  );
  return new URLSearchParams(words);
}

function multipart(form: Readonly<Record<string, FormValue>>): FormData {
  const data = new FormData();
  for (const [name, value] of Object.entries(form)) {
    if (value === undefined) continue;
    if (value instanceof Blob) data.set(name, value);
    else if (typeof value === "object") for (const one of value) data.append(`${name}[]`, one);
    else data.set(name, String(value));
  }
  return data;
}
