// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { Share } from "../../payloads/share";
import { PostDrafts } from "./post-drafts";

test("what the queue sends again by itself doesn't come back to be sent twice; what is refused for good does", async () => {
  const { app, network } = await testApplication({ as: "Nora Vance" });
  const drafts = new PostDrafts(app.settings, app.user.address.value);
  const send = (message: string, refuse: number) => {
    network.proxy.faults.next("sendrawtransactionwithmessage", { refuse });
    const payload = new Share("en");
    payload.import({ message, tags: ["river"] });
    return app.sdk.orders.pay({ id: message, payload });
  };
  expect(await send("later", 28)).toMatchObject({ status: "waiting", code: 28 });
  expect(await send("never", 2)).toMatchObject({ status: "refused", code: 2 });
  await expect.poll(() => drafts.get()?.["message"]).toBe("never");
  drafts.drop();
  expect(drafts.get()).toBe(undefined);
});
