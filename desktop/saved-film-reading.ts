/** Hands a page the files of a saved film where its player would else ask the film's server, by the same addresses. */
import { randomBytes } from "node:crypto";
import { open, type FileHandle } from "node:fs/promises";
import { join } from "node:path";
import { CodedError } from "../src/base/coded-error";
import type { PageChannels } from "../src/page/desktop-channels";
import { postId, videoId } from "./saved-files";
import { pieceName } from "./saved-film";

/** Bytes of a message. */
const CHUNK = 256 * 2 ** 10;

/** Answers a page until the returned function is called. */
export function initFsFetchBridge(channels: PageChannels, appPath: string): () => void {
  const transfers = new Set<AbortController>();
  const leave = channels.answer("CorvellaFsFetch : GetFile", async (post, url, range) => {
    const file = await open(urlToFsPath(appPath, post, url, range));
    const id = randomBytes(5).toString("hex");
    const end = new AbortController();
    const stop = channels.listen(`CorvellaFsFetch : ${id} : Abort`, () => end.abort());
    transfers.add(end);
    void send(channels, id, file, end.signal).finally(() => {
      stop();
      transfers.delete(end);
    });
    return id;
  });
  return () => {
    leave();
    for (const end of transfers) end.abort();
  };
}

async function send(channels: PageChannels, id: string, file: FileHandle, signal: AbortSignal): Promise<void> {
  try {
    const { size } = await file.stat();
    let sent = 0;
    for await (const bytes of file.createReadStream({ highWaterMark: CHUNK, signal }) as AsyncIterable<Buffer>) {
      sent += bytes.length;
      channels.send(`CorvellaFsFetch : ${id} : Progress`, Uint8Array.from(bytes));
    }
    if (sent !== size) throw new Error("Unhandled file read error");
    channels.send(`CorvellaFsFetch : ${id} : Close`, undefined);
  } catch (error) {
    await file.close().catch(() => {});
    if (!signal.aborted) channels.send(`CorvellaFsFetch : ${id} : Error`, String(error));
  }
}

/** Every playlist of the film is the saved one, and each piece has a file of its own. Fails for all else. */
function urlToFsPath(appPath: string, post: unknown, url: unknown, range: unknown): string {
  const pieces = typeof url === "string" ? url.split("/") : [];
  const folder = join(appPath, "posts", postId(post), "videos", videoId(pieces.at(-2)));
  const name = pieces.at(-1) ?? "";
  if (name.endsWith(".m3u8")) return join(folder, "playlist.m3u8");
  const [first, last]: readonly unknown[] = Array.isArray(range) ? range : [];
  if (name.endsWith(".mp4") && Number.isSafeInteger(first) && Number.isSafeInteger(last))
    return join(folder, pieceName([Number(first), Number(last)]));
  throw new CodedError("address");
}
