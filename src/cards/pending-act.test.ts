// @vitest-environment happy-dom
import { expect, test } from "vitest";
import type { Action } from "../queue/action";
import { element, html } from "../ui/html";
import { pendingAct, type PendingActHost } from "./pending-act";

test("an act that may have arrived isn't called refused, or people would pay anew", () => {
  const host = {
    e: (key: string) => key,
    app: { reltime: () => "", platform: { errorHandlerSimple: String } },
  } as unknown as PendingActHost;
  const act = {
    object: { type: "transaction" },
    account: { status: { value: true } },
    added: new Date(0),
    status: "relay",
    rejected: -26,
    get: () => ({}),
  };
  const words = (isInDoubt: boolean) =>
    element(html`<div>${pendingAct({ ...act, isInDoubt } as unknown as Action, host)}</div>`).querySelector(".note")
      ?.textContent;
  expect([words(true), words(false)]).toEqual(["actions_alreadySending", "-26"]);
});
