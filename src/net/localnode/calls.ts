/** One question to one node: what is sent, and how its answer and its failures are read. Nodes ask all theirs with it. */
import { CodedError } from "../../base/coded-error";
import { isEmptyRecord, isOver, isSend, TOO_LATE } from "../failures";
import { pathFor } from "./allowlist";
import { TIMEOUT, type LocalNodeTransport } from "./transport";

export interface NodeCall {
  readonly method: string;
  readonly parameters?: readonly unknown[];
  /** Milliseconds for the answer. */
  readonly timeout?: number;
  /** Milliseconds since 1970, after which nothing is sent. */
  readonly until?: number | undefined;
}

const UNKNOWN = -1;

let calls = 0;

/** For a method that nodes are never asked: nothing has been sent. */
export function refuseMethod(): CodedError {
  return failure(-32601, "methodnotallowed");
}

/** Fails with the node's own code when it has said no. A transaction whose fate nobody knows fails with 408 or -1, never with another code. */
export async function callNode(
  transport: Pick<LocalNodeTransport, "send">,
  node: { readonly host: string; readonly port: number },
  { method, parameters = [], timeout = TIMEOUT, until }: NodeCall,
): Promise<unknown> {
  const path = pathFor(method);
  if (!path) throw refuseMethod();
  if (isOver(until)) throw new CodedError(TOO_LATE);
  const call = { jsonrpc: "2.0", method, params: parameters, id: ++calls } as const;
  const { status, body } = await transport.send(node, path, call, timeout, until);
  const { error, result = body } = Object(body) as { readonly error?: unknown; readonly result?: unknown };
  const { code, message } = Object(error) as { readonly code?: unknown; readonly message?: unknown };
  // A node's refusal may come with any HTTP status
  const isOfGate = isSend(method) && Number(code) >= 400 && Number(code) < 600;
  if (typeof code === "number" && code !== 0 && !isOfGate) throw new CodedError(code, { cause: error });
  // Callers would take an empty body for "there is nothing"
  const isAnswered = status >= 200 && status < 300 && !isEmptyRecord(body);
  if (isAnswered && !error) return result;
  // A server in front of the node has said this, and the node may have taken the transaction all the same
  if (isSend(method)) throw failure(UNKNOWN, `status ${status}`);
  throw failure(
    isAnswered ? 500 : status < 300 ? UNKNOWN : status,
    typeof message === "string" ? message : "httperror",
  );
}

export function failure(code: number, message: string): CodedError {
  return new CodedError(code, { cause: { code, message } });
}
