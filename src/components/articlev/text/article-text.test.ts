// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { Scope } from "../../../base/scope";
import { picturesIn } from "../../../payloads/article-document";
import { KEPT } from "../../../platform/posts/article-draft";
import { ArticleText, type TextHost } from "./article-text";

test("no step back takes a picture away that came after the page was opened again", () => {
  const place = document.createElement("div");
  const host = { e: String, widgets: { prepare: () => Promise.resolve() } } as unknown as TextHost;
  const scope = new Scope();
  const text = new ArticleText(place, host, () => {}, scope);
  text.show([{ id: "a", type: "image", data: { file: { url: `${KEPT}1` } } }]);
  const picture = "data:image/png;base64,AAAA";
  text.putPicture(picture);
  place.querySelector(".article-text")?.dispatchEvent(new KeyboardEvent("keydown", { key: "z", ctrlKey: true }));
  expect(picturesIn({ blocks: text.blocks })).toEqual([picture]);
  scope.close();
});
