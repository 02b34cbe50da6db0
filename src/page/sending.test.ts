import { expect, test, vi } from "vitest";
import { exchange } from "./sending";

/** Nobody hears how far it is. */
class SilentUpload extends EventTarget {
  readonly upload = new EventTarget();
  readonly status = 0;
  open(): void {}
  send(): void {}
  abort(): void {
    this.dispatchEvent(new Event("loadend"));
  }
}

test("an upload without any sign of life ends, but not in the shells, where slow ones give none", async () => {
  vi.useFakeTimers();
  vi.stubGlobal("XMLHttpRequest", SilentUpload);
  const ended = vi.fn();
  const upload = () => exchange("https://a.example/", new Blob(["a"]), { progress: () => {} }).catch(ended);
  void upload();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ended).toHaveBeenCalledTimes(1);
  vi.stubGlobal("corvellaShell", { kind: "phone" });
  void upload();
  await vi.advanceTimersByTimeAsync(180_000);
  expect(ended).toHaveBeenCalledTimes(1);
});
