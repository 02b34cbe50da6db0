import { expect, test } from "vitest";
import { firstWay, type Here } from "./slots";

const home: Here = { back: undefined, path: "index", parameters: {}, isMember: true, feed: "index?r=sub" };

test.each<[string, Partial<Here>, string, string]>([
  ["from the home screen to the videos", {}, "index?video=1", "video"],
  ["from the videos to all posts", { parameters: { video: "1" } }, "index", "e13136"],
  ["from an open video to the others", { parameters: { video: "1", v: "x" } }, "index?video=1", "back"],
  ["from a search to all posts", { parameters: { ss: "bread" } }, "index", "back"],
  ["visitors have no searches to leave", { isMember: false, parameters: { ss: "bread" } }, "index?video=1", "video"],
  ["from any page to the last feed", { path: "help" }, "index?r=sub", "back"],
  ["from any page home", { path: "help", feed: "index" }, "index?b=true", "back"],
  ["back to where one came from", { back: "author?address=P" }, "author?address=P", "back"],
])("%s", (_, here, href, label) => {
  expect(firstWay({ ...home, ...here })).toMatchObject({ href, label });
});
