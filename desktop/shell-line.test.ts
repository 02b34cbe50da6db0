import { expect, test, vi } from "vitest";
import { pageEnd, processEnd, type Line } from "./shell-line";
import { packFrame, readFrame } from "./socket-frames";

/** Both ends in memory; each frame arrives in a moment of its own, as over a socket. */
function joined() {
  const reported = vi.fn();
  vi.stubGlobal("reportError", reported);
  const listeners: Record<"page" | "process", (frame: unknown) => void> = { page: () => {}, process: () => {} };
  const lineOf = (own: "page" | "process", other: "page" | "process"): Line => ({
    send: (frame) => void setTimeout((packed) => listeners[other](readFrame(packed)), 0, packFrame(frame)),
    onFrame: (listener) => (listeners[own] = listener),
  });
  let close = () => {};
  const page = pageEnd({ ...lineOf("page", "process"), onClose: (listener) => (close = listener) });
  return { page, process: processEnd(lineOf("process", "page"), reported), close: () => close(), reported };
}

test("the first bytes of a file wait until the page knows under which name they come, and keep their order", async () => {
  const { page, process } = joined();
  process.answer("CorvellaFsFetch : GetFile", async () => {
    process.send("CorvellaFsFetch : a : Progress", Uint8Array.of(1));
    process.send("CorvellaFsFetch : a : Progress", Uint8Array.of(2));
    process.send("CorvellaFsFetch : a : Close", undefined);
    return "a";
  });
  const id = await page.ask("CorvellaFsFetch : GetFile", "", "", undefined);
  const heard: string[] = [];
  page.listen(`CorvellaFsFetch : ${id} : Close`, () => heard.push("end"));
  page.listen(`CorvellaFsFetch : ${id} : Progress`, (bytes) => heard.push(bytes.join()));
  await vi.waitFor(() => expect(heard).toEqual(["1", "2", "end"]), 30_000);
});

test("a link that has started the application waits until the page listens", async () => {
  const { page, process } = joined();
  process.answer("getShareList", async () => ({ savedShares: [], pausedShares: [] }));
  const link = { type: "action", msg: "corvella://electron/index" };
  process.send("nav-message", link);
  // It has come by now
  await page.ask("getShareList");
  const heard = vi.fn();
  page.listen("nav-message", heard);
  await vi.waitFor(() => expect(heard).toHaveBeenCalledExactlyOnceWith(link), 30_000);
});

test("an answer that comes after its question was given up isn't taken for that to the next one", async () => {
  const { page, process } = joined();
  const piece = "Transcoder:Transcode:Chunk[0:1]:Result";
  process.answer("getShareList", async () => {
    process.send(piece, "late");
    return { savedShares: [], pausedShares: [] };
  });
  await page.ask("getShareList");
  const heard: unknown[] = [];
  page.listen(piece, (bytes) => heard.push(bytes));
  process.send(piece, "right");
  await vi.waitFor(() => expect(heard).toContain("right"), 30_000);
  expect(heard).toEqual(["right"]);
});

test("failures carry their code; a listener that throws keeps the words from nobody; a line that closes answers at once", async () => {
  const { page, process, close, reported } = joined();
  process.answer("getShareList", () => Promise.reject(Object.assign(new Error("No room"), { code: "storage" })));
  await expect(page.ask("getShareList")).rejects.toMatchObject({ code: "storage", message: "No room" });

  const heard = vi.fn();
  process.listen("quitAndInstall", () => {
    throw new Error("broken");
  });
  process.listen("quitAndInstall", heard);
  page.send("quitAndInstall", undefined);
  await vi.waitFor(() => expect(heard).toHaveBeenCalled(), 30_000);
  expect(reported).toHaveBeenCalledTimes(1);

  process.answer("getShareList", () => new Promise(() => {}));
  const waiting = page.ask("getShareList");
  const end = vi.fn();
  page.listen("line-closed", end);
  close();
  await expect(waiting).rejects.toMatchObject({ code: "desktop" });
  // Listeners are told as well: they may wait for messages that nobody asked for
  expect(end).toHaveBeenCalledTimes(1);
});
