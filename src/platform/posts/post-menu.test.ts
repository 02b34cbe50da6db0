// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { parsed, record, text } from "../../payloads/reading";
import { PostDeeds } from "./post-deeds";

test("a pinned post's menu takes the pin away, also where the author's page was never open", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const { address } = person("Nora Vance");
  const { pin } = record(parsed(await app.api.rpc("getaccountsetting", [address])));
  const [post] = await app.sdk.node.shares.getbyid(text(pin));
  const open = vi.spyOn(app.widgets, "menuDialog").mockImplementation((() => {}) as never);
  const deeds = new PostDeeds(app);
  const press = async () => post && deeds.menu(post, document.body, { el: document.body });
  await Promise.all([press(), press()]);
  expect(open).toHaveBeenCalledOnce();
  const names = open.mock.calls[0]?.[0].items.map((item) => item.text);
  expect(names).toContain("Unpin post");
  expect(names).not.toContain("Pin post");
});
