import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { LocalNodeWss } from "./sockets";

class Line extends EventTarget {
  readyState = 0;
  sent: string[] = [];
  send = (text: string) => void this.sent.push(text);
  close = vi.fn(() => this.#tell("close", 3));
  open = () => this.#tell("open", 1);

  say(data: unknown): void {
    this.dispatchEvent(new MessageEvent("message", { data }));
  }

  #tell(type: string, state: number): void {
    this.readyState = state;
    this.dispatchEvent(new Event(type));
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
});

function connect() {
  const lines: Line[] = [];
  const heard: unknown[] = [];
  const wss = new LocalNodeWss("ws://a.example:8087/ws", {
    now: Date.now,
    hear: (message) => heard.push(message),
    openSocket: () => {
      const line = new Line();
      lines.push(line);
      return line as unknown as WebSocket;
    },
  });
  return { wss, lines, heard, last: () => lines.at(-1) as Line };
}

test("introduces itself, and hears what is a record", () => {
  const { wss, last, heard } = connect();
  last().open();
  expect(last().sent.map((text) => JSON.parse(text) as object)).toEqual([
    { addr: expect.stringMatching(/^\w{34}$/), nonce: "0", signature: "0", pubkey: "0" },
  ]);
  for (const data of ["<html>", "7", "null", '{"msg":"new block"}', new ArrayBuffer(4)]) last().say(data);
  expect([wss.isOpen, heard]).toEqual([true, [{ msg: "new block" }]]);
});

test("a node that refuses, or accepts and hangs up, is called three times in a minute", async () => {
  for (const isAccepted of [false, true]) {
    const { lines, last } = connect();
    const hangUp = () => {
      const before = lines.length;
      if (isAccepted) last().open();
      last().close();
      return lines.length > before;
    };
    expect([hangUp(), hangUp(), hangUp()]).toEqual([true, true, false]);
    await vi.advanceTimersByTimeAsync(59_999);
    expect(lines).toHaveLength(3);
    await vi.advanceTimersByTimeAsync(1);
    expect(lines).toHaveLength(4);
    // One that has said something may begin anew
    last().open();
    last().say("{}");
    expect([hangUp(), hangUp(), hangUp()]).toEqual([true, true, true]);
  }
});

test("a line that has died in the night is opened again, one that works stays", async () => {
  const { wss, lines, last } = connect();
  last().open();
  wss.refresh(true);
  expect(lines).toHaveLength(1);
  vi.setSystemTime(Date.now() + 8 * 3_600_000);
  expect(wss.isOpen).toBe(false);
  wss.refresh();
  expect(lines).toHaveLength(2);
  last().open();
  expect(wss.isOpen).toBe(true);
  wss.close();
  await vi.advanceTimersByTimeAsync(300_000);
  expect([lines.length, last().close.mock.calls.length]).toEqual([2, 1]);
});
