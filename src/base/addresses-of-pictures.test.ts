import { expect, test } from "vitest";
import {
  checkIfAllowedImage,
  checkIfAllowedImageApply,
  nameFromScr,
  replaceArchiveInImage,
} from "./addresses-of-pictures";

const domains = ["site.example"];
const digits = "0123456789abcdef".repeat(2);

test.each([
  ["data:image/png;base64,AA==", true],
  ["img/logo.png", true],
  ["https://i.imgur.com/a.png", true],
  ["https://site.example/a.png", true],
  [`https://anywhere.example/lazy/images/${digits}/${digits}-original.jpg`, true],
  [`https://anywhere.example/?images/${digits}/${digits}-original.jpg`, false],
  ["https://notsite.example/a.png", false],
  ["https://site.example.org/a.png", false],
  // Without a scheme, and yet on another host
  ["//elsewhere.example/a.png", false],
  ["/\\elsewhere.example/a.png", false],
  ["https:elsewhere.example/a.png", false],
  ["javascript:alert(1)", false],
  ["", false],
])("%s may be shown: %s", (address, allowed) => {
  expect(checkIfAllowedImage(address, domains)).toBe(allowed);
  expect(checkIfAllowedImageApply(address, domains)).toBe(allowed ? address : "");
});

test("pictures are fetched from where they are now", () => {
  const moved = new Map([
    ["old.example", "archive.example"],
    ["site.example:8092", "net.example:8092"],
  ]);
  const now = (address: string) => replaceArchiveInImage(address, moved);
  expect(now("https://OLD.example/a?b=old.example")).toBe("https://archive.example/a?b=old.example");
  expect(now("https://http://site.example:8092/i/a.png")).toBe("http://net.example:8092/i/a.png");
  expect(now("https://site.example/old.example/a")).toBe("https://site.example/old.example/a");
  expect(replaceArchiveInImage(undefined, moved)).toBe("");
  expect(nameFromScr("https://site.example/i/a.png")).toBe("a.png");
});
