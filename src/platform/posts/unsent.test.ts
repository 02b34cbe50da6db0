// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { Drafts } from "./comment-drafts";
import { PostDrafts } from "./post-drafts";
import { forgetUnsent, hasUnsent } from "./unsent";

test("a sign-out that nobody was asked about leaves each account its words; who gives them up keeps others theirs", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const [nora, wren] = [person("Nora Vance").address, person("Wren Okafor").address];
  const { settings } = app;
  const post = (message: string) => ({ message, txidRepost: "", images: [] });
  await new PostDrafts(settings, wren).put(post("Wren's"));
  // Refused while she was at another one
  new PostDrafts(settings, wren).giveBack(post("Wren's first"), "act 1");
  await new PostDrafts(settings, nora).put(post("Nora's"));
  const comment = { words: "Nora's comment", images: [], coins: 0, order: "1", about: "" };
  await new Drafts(settings, nora, "1".repeat(64)).put("answer 2", comment);

  await app.user.signout();
  expect(new PostDrafts(settings, nora).get()?.["message"]).toBe("Nora's");
  expect(new Drafts(settings, nora, "1".repeat(64)).keys).toEqual(["answer 2"]);

  await forgetUnsent(settings, nora);
  expect([hasUnsent(settings, nora), hasUnsent(settings, wren)]).toEqual([false, true]);
  const drafts = new PostDrafts(settings, wren);
  drafts.drop();
  expect(drafts.get()?.["message"]).toBe("Wren's first");
});
