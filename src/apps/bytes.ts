/** Answers of strangers' servers, which may be endless. */
import { CodedError } from "../base/coded-error";

/** Fails when there are more than `most` bytes, and reads no further. The length that a server names may be wrong. */
export async function bytesOf({ body }: Response, most: number): Promise<Uint8Array<ArrayBuffer>> {
  const parts: Uint8Array<ArrayBuffer>[] = [];
  const reader = body?.getReader();
  let size = 0;
  for (let part = await reader?.read(); part?.value; part = await reader?.read()) {
    size += part.value.length;
    if (size > most) {
      void reader?.cancel().catch(() => {});
      throw new CodedError("answer:toolarge");
    }
    parts.push(part.value);
  }
  return new Uint8Array(await new Blob(parts).arrayBuffer());
}
