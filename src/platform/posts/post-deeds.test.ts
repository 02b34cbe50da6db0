// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { siteOf } from "../../frame/links";
import { pShare } from "../../payloads/shown-post";
import { PostDeeds } from "./post-deeds";

test("a post that is shared from a screen of its own says what it is, and on whose page it stands", async () => {
  const { app } = await testApplication();
  const load = vi.spyOn(app.nav.api, "load").mockResolvedValue(undefined as never);
  vi.spyOn(app.nav.get, "href").mockReturnValue("authorn?address=PkR&s=7");
  const article = new pShare();
  article._import({ txid: "7", address: "PkR", m: { blocks: [] }, s: { v: "a", version: 2 } });
  const deeds = new PostDeeds(app);
  const el = document.createElement("article");
  await deeds.share(article, { el, thread: () => undefined });
  await deeds.share(article, { el });
  const site = siteOf(app.options);
  expect(load.mock.calls.map(([{ essenseData }]) => essenseData)).toMatchObject([
    { url: `${site}/post?s=7&address=PkR`, caption: "Share article" },
    { url: `${site}/post?s=7`, caption: "Share" },
  ]);
});
