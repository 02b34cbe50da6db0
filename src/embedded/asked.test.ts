import { expect, test } from "vitest";
import { readAsked } from "./asked";

test.each([
  ["action=collectionpreview&id=c1", "collection?c=c1"],
  ["action=lenta&ids=p1,p2", "post?s=p1"],
  ["action=channel&id=nora", "nora"],
  // Links with such words lead out of the application
  ["action=channel&id=blockexplorer.elsewhere.example", "blockexplorerelsewhereexample"],
  ["action=editImage&id=x", "index"],
])("what %s shows is at %s on the site", (search, href) => {
  expect(readAsked(`?${search}`).href).toBe(href);
});
