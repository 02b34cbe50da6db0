import { expect, test } from "vitest";
import { frames } from "./frames";

const ALL = { section: "common", words: "", tags: [], material: "" } as const;

test.each([
  ["kinds", {}, ALL],
  ["kinds", { video: "1", read: "1" }, { ...ALL, section: "video" }],
  ["kinds", { audio: "1", ssa: "harbour" }, { ...ALL, section: "audio" }],
  ["kinds", { ssa: "low tide", ssat: "sea" }, { ...ALL, words: "low tide" }],
  ["kinds", { ssat: "#море, 바다  море" }, { ...ALL, tags: ["море", "바다"] }],
  ["reports", {}, ALL],
  ["reports", { report: "toString" }, ALL],
  ["reports", { report: "followers", ssa: "x" }, { ...ALL, section: "followers" }],
  ["reports", { report: "post", mt: "id" }, { ...ALL, section: "post", material: "id" }],
] as const)("%s: the address %j", (frame, address, view) => {
  const read = frames[frame].read(address);
  expect(read).toEqual(view);
  expect(frames[frame].read(frames[frame].write(read))).toEqual(view);
});
