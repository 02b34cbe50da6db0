// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { actions } from "../action";
import type { Asking } from "../host-contract";

const host: Asking = { inTurn: (open) => open(), ask: () => Promise.reject(new Error("forbid")) };

test("apps may know whether somebody is signed in", async () => {
  for (const [as, state] of [
    ["Nora Vance", 1],
    [undefined, 0],
  ] as const) {
    const { app, close } = await testApplication(as ? { as } : {});
    const asked = actions.get("userstate")!;
    expect(await asked.run(asked.read({}), { app, id: "chess.example", host })).toBe(state);
    close();
  }
});
