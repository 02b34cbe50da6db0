/** Finds the secret in a file: in the code that a picture shows, or between the slashes of a key file. */
import { CodedError } from "../../base/coded-error";
import { decoded } from "../../payloads/article-text";
import { readCode } from "../../ui/code-reading";

const LARGEST = 30_000_000;

/** Fails when the file has none. */
export async function readSecret(file: File): Promise<string> {
  if (file.size > LARGEST) throw new CodedError("size");
  if (file.type.startsWith("image/")) return (await readCode(file)).trim();
  const [, secret = ""] = decoded(await file.text()).split("/");
  if (!secret.trim()) throw new CodedError("nocode");
  return secret.trim();
}
