import { expect, test } from "vitest";
import { shapeOf } from "./post-link";

test("a video has the shape that its server tells, unless servers didn't know it then", () => {
  const video = { createdAt: "2021-05-20T10:00:00.000Z", isLive: false };
  const told = [0.5625, "0.5625", 0, null, '1"><script>', { toString: "" }].map((aspectRatio) =>
    shapeOf({ ...video, aspectRatio }),
  );
  expect(told).toEqual([0.5625, 0.5625, undefined, undefined, undefined, undefined]);
  expect(shapeOf({ ...video, createdAt: "2021-05-18T10:00:00.000Z", aspectRatio: 1 })).toBe(1.78);
  expect(shapeOf({ ...video, isLive: true, aspectRatio: 0 })).toBe(1.78);
});
