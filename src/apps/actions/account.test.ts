// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { hexDecode } from "../../base/hex-text";
import type { AddressSignature } from "../../identity/keys";
import { call } from "../testing";

test("apps may know whether somebody is signed in", async () => {
  for (const [as, state] of [
    ["Nora Vance", 1],
    [undefined, 0],
  ] as const) {
    const { app, close } = await testApplication(as ? { as } : {});
    expect((await call(app, "userstate")).answer).toBe(state);
    close();
  }
});

test.each([
  [{}, "chess.example"],
  [{ string: "" }, "chess.example"],
  [{ string: "I am Nora" }, "I am Nora/chess.example"],
  // Greek letters become Latin ones, and could say what opens another door
  [{ string: "\u03b1\u03c5\u03c4\u03b8" }, "auth/chess.example"],
])("people read just what they sign: %o", async (data, text) => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const { answer, questions } = await call(app, "sign", data);
  const signed = hexDecode(/s=(\w+)$/.exec((answer as AddressSignature).nonce)?.[1] ?? "");
  expect(questions).toEqual([{ words: signed }]);
  expect(signed).toBe(text);
});

test("nobody is asked to sign what nobody could read", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  await expect(call(app, "sign", { string: "a".repeat(50_001) })).rejects.toThrow("permission:request:error:sign");
});

test("an app keeps its address when the person makes more of them", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  await app.sdk.addresses.init();
  const { answer } = await call(app, "zaddress");
  const first = app.user.wallet.map(({ address }) => address);
  expect(first.slice(0, -1)).toContain(answer);
  for (let more = 0; more < 3; more++) await app.sdk.addresses.add();
  expect((await call(app, "zaddress")).answer).toBe(answer);
});
