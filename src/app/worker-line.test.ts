import { expect, test, vi } from "vitest";
import { Broadcaster } from "../net/broadcaster";
import { throughTor } from "../net/road";
import { ShellRequests } from "../net/worker/shell-requests";
import { joinWorker } from "./worker-line";

test("a page that comes late still hears the worker's question, and with all through Tor nothing ever leaves directly", async () => {
  const report = vi.fn();
  vi.stubGlobal("reportError", report);
  const sent: string[] = [];
  const requests = new ShellRequests({
    fetch: async (address) => {
      sent.push(address instanceof Request ? `directly ${address.url}` : String(address));
      throw new TypeError("Failed to fetch");
    },
    channel: new Broadcaster("ServiceWorker"),
    origin: "https://a.example",
    mode: Promise.resolve(undefined),
    keepMode: () => {},
  });
  const ask = (address: string) => requests.ask(new Request(address)).catch(() => {});
  const picture = "https://pictures.example/a.png";
  const asked = ask(picture);

  let isBroken = false;
  let mode = "ALWAYS";
  const tor = {
    settings: () => ({ torMode: mode }),
    isUseWithTor: () => (isBroken ? Promise.reject(new Error("No plugin")) : Promise.resolve({ redirect: true })),
  };
  const sdk = { broadcaster: { init: () => {} } };
  vi.stubGlobal("navigator", { serviceWorker: { controller: {} } });
  void joinWorker({ meta: {}, sdk, shell: {} } as never, tor);
  await asked;
  isBroken = true;
  await ask(picture);
  await ask("https://youtube.com/a.png");
  // As while the desktop's proxy is still starting
  mode = "";
  await ask(picture);
  expect(sent).toEqual([
    throughTor(picture),
    throughTor(picture),
    "directly https://youtube.com/a.png",
    throughTor(picture),
  ]);
  expect(report.mock.calls).toEqual([]);
});

test("what a worker had sent when it ended isn't sent again by the next one, to which the browser gives it", async () => {
  vi.stubGlobal("navigator", { serviceWorker: { controller: {} } });
  void joinWorker({ meta: {}, sdk: { broadcaster: { init: () => {} } }, shell: {} } as never, undefined);
  const send = vi.fn(() => new Promise<Response>(() => {}));
  const begin = () =>
    new ShellRequests({
      fetch: send,
      channel: new Broadcaster("ServiceWorker"),
      origin: "https://a.example",
      mode: Promise.resolve(undefined),
      keepMode: () => {},
    });
  const payment = () => new Request("https://a.example/rpc", { method: "POST", body: "coins" });
  void begin().ask(payment());
  await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(1));
  const next = begin();
  await expect(next.ask(payment())).rejects.toThrow("may have arrived");
  expect(send).toHaveBeenCalledTimes(1);
  void next.ask(payment());
  await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(2));
});
