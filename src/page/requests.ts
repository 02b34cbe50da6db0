/** Plain requests for files, forms for servers that want them URL-encoded, and what a video server says went wrong. */
import { CodedError, codeOf } from "../base/coded-error";
import { safeUrl } from "../base/safe-url";

/** The answer's text, whatever its status. */
export function simpleRequest(url: string): Promise<string> {
  return get(url, (answer) => answer.text());
}

/** The answer's bytes, whatever its status. */
export async function fetchLocal(url: string): Promise<{ readonly data: Blob }> {
  return { data: await get(url, (answer) => answer.blob()) };
}

/** The same for a file of a mini-app, whose server adds a character set to every type. */
export async function fetchLocalAppCopy(url: string): Promise<{ readonly data: Blob }> {
  const { data } = await fetchLocal(url);
  return { data: data.slice(0, data.size, data.type.replace(/; ?charset=utf-8/i, "")) };
}

/** The answer's bytes; fails with the status when it tells of no success. */
export function fetchFile(url: string): Promise<Blob> {
  return get(url, (answer) => {
    if (!answer.ok) throw new CodedError(answer.status);
    return answer.blob();
  });
}

export function toUrlEncoded(obj: Readonly<Record<string, unknown>>): string {
  return Object.entries(obj)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`)
    .join("&");
}

export { toUrlEncoded as serialize };

/** What a video server answered to a request that it refused: a text, or the first of its remarks about single fields. */
export function findResponseError(response: unknown): string | undefined {
  const answer = field(field(response, "response"), "data");
  const found = [field(answer, "errors"), field(answer, "error")].find(isFilled);
  const message = typeof found === "object" ? field(Object.values(found ?? {})[0], "msg") : found;
  return typeof message === "string" ? message : undefined;
}

async function get<Body>(url: string, read: (answer: Response) => Promise<Body>): Promise<Body> {
  const address = safeUrl(url, "media");
  if (address === "") throw new CodedError("address");
  try {
    return await read(await fetch(address));
  } catch (cause) {
    throw new CodedError(codeOf(cause), { cause });
  }
}

function field(value: unknown, name: string): unknown {
  return typeof value === "object" && value !== null ? (value as Record<string, unknown>)[name] : undefined;
}

function isFilled(value: unknown): boolean {
  return typeof value === "object" && value !== null ? Object.keys(value).length > 0 : Boolean(value);
}
