// @vitest-environment happy-dom
/** What notices say of things that not everybody may see. */
import { expect, test } from "vitest";
import { testApplication } from "../app/testing";
import { pShare } from "../payloads/shown-post";
import { viewOf } from "./notice-view";

test("a notice has no word of a post for payers, also where nobody can become one", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  await app.localization.more("interface");
  const { address } = person("Marta Lindqvist");
  const share = pShare.from({
    txid: "1",
    address,
    m: "The tide is out",
    i: ["https://a.example/1.png"],
    s: { f: "3" },
  });
  for (const isOff of [false, true]) {
    const shell = { zeltdisable: { value: isOff }, paidsubscriptiondisable: { value: isOff } };
    const host = Object.create(app, shell) as typeof app;
    const view = viewOf({ mesType: "postfromprivate", msg: "event", addrFrom: address, share }, host);
    expect(view).toMatchObject({ quote: "Publication for privileged subscribers", given: true });
    expect(view?.picture).toBeUndefined();
  }
});
