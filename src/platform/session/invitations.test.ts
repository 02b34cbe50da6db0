import { expect, test } from "vitest";
import { invitationFor } from "./invitations";

const NOW = Date.UTC(2026, 0, 22);
const computer = { isTouch: false, isApple: false, page: "index", stored: () => null };
const phone = { ...computer, isTouch: true };

test.each([
  ["a computer", computer, "desktop-app"],
  ["a computer that reads about boosts", { ...computer, page: "boost" }, undefined],
  ["a phone", phone, "android-app"],
  ["an iPhone", { ...phone, isApple: true }, undefined],
  ["somebody who has said later", { ...phone, stored: () => String(NOW + 1) }, undefined],
  ["the same after that time", { ...phone, stored: () => String(NOW - 1) }, "android-app"],
  ["an answer that nobody can read", { ...phone, stored: () => "soon" }, undefined],
])("%s", (_, device, invitation) => {
  expect(invitationFor(device, NOW)).toBe(invitation);
});
