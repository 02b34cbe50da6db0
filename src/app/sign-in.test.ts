// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from "vitest";
import type { User } from "../identity/user";
import { proxySigner } from "./sign-in";
import { testApplication } from "./testing";

test("a proxy gets no signature that opens another door", () => {
  const signature = (context = "") => context;
  const signer = proxySigner(() => ({ signature }) as unknown as User);
  for (const context of ["", "k3vT0a9Qx1LmZ8rB", "text/with/parts="]) expect(signer.signature(context)).toBe(context);
  for (const context of [
    "peertube",
    "auth:site.example",
    "app.example.org",
    "hello/app.example.org",
    "hello/app",
    "a\nb/App.example.org",
  ])
    expect(() => signer.signature(context)).toThrow("context");
});

test("records that another window holds keep nobody from leaving", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  vi.spyOn(app.zsdk, "clearDevice").mockReturnValue(new Promise(() => {}));
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const left = vi.fn();
  void app.user.signout().then(left);
  await expect.poll(() => vi.advanceTimersByTimeAsync(1000).then(() => left.mock.calls)).toHaveLength(1);
});
