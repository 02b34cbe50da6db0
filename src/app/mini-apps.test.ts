// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { UpvoteShare } from "../payloads/scores";
import { testApplication } from "./testing";

test("an app hears of the acts that it has caused for this person, and for nobody else on the device", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  await app.apps.host();
  const told = vi.spyOn(app.apps, "emit");
  const act = async (name: string) => {
    const account = await app.Actions.addAccount(person(name).address);
    const score = UpvoteShare.of("ab".repeat(32), person("Jonas Pell").address, 5);
    const action = account.addAction(score, undefined, { application: "chess.example" });
    action.rejectedByUser();
    return action.id;
  };
  await act("Wren Okafor");
  const own = await act("Nora Vance");
  const acts = told.mock.calls.flatMap(([key, data]) => (key === "action" ? [(data as { id: string }).id] : []));
  expect(new Set(acts)).toEqual(new Set([own]));
});
