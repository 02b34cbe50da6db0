// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { pComment } from "../../payloads/shown-comment";
import { Drafts } from "./comment-drafts";
import { giveBack } from "./refused-comments";

test("a refused comment comes back once: later pages hear of it again, when its words may be out long since", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const { address } = person("Nora Vance");
  const drafts = new Drafts(app.settings, address, "1");
  const refused = pComment.from({ postid: "1", address, msgparsed: { message: "One too many today" } });
  await giveBack(app, refused, "act");
  expect(drafts.get("new")?.words).toBe("One too many today");
  drafts.drop("new");
  await giveBack(app, refused, "act");
  expect(drafts.get("new")).toBeUndefined();
});
