// @vitest-environment happy-dom
import { expect, test } from "vitest";
import type { Application } from "../../frame/application";
import { LinkPreviews } from "./link-previews";

test("what a page says becomes plain words, and the address of its picture stays as it is", async () => {
  const image = "https://pictures.example/a.jpg?width=600&region=eu&timestamp=5";
  const og = { title: "Tea &amp; <b>bread</b>", image, url: image.replaceAll("&", "&amp;") };
  const app = {
    api: { fetch: async () => ({ og }) },
    localization: { key: "en" },
    nav: { ownLinks: { inApp: () => undefined } },
  } as unknown as Application;
  const page = await new LinkPreviews(app, new Map()).getnew("https://news.example/story");
  expect(page).toEqual({ title: "Tea & bread", image, url: image });
});
