import { expect, test } from "vitest";
import { pShare } from "../payloads/shown-post";
import { hiddenReason, type Reader } from "./hidden-reason";

const visitor: Reader = { address: "", moderator: false, sells: true, follows: () => true, paid: () => undefined };
const reader: Reader = { ...visitor, address: "PMe", follows: () => false };
const follower: Reader = { ...reader, follows: (author) => author === "PAuthor" };

test.each<[string, string, Reader, string | false]>([
  ["everybody", "0", visitor, false],
  ["members", "2", visitor, "reg"],
  ["members", "2", reader, false],
  ["followers", "1", visitor, "sub"],
  ["followers", "1", reader, "sub"],
  ["followers", "1", follower, false],
  ["payers", "3", reader, "paid"],
  ["payers", "3", { ...reader, sells: false }, "paid_paidsubscriptiondisable"],
  ["payers", "3", follower, "paid_check"],
  ["payers", "3", { ...follower, paid: () => ({ error: 408 }) }, "paid_error"],
  ["payers", "3", { ...follower, paid: () => ({ result: "paid_success" }) }, false],
  ["payers", "3", { ...follower, paid: () => ({ result: "expired" }) }, "paid"],
  ["payers", "3", { ...reader, moderator: true }, false],
  ["payers", "3", { ...reader, address: "PAuthor" }, false],
  ["a kind to come", "9", follower, "any"],
])("a post for %s (%s)", (_, f, who, reason) => {
  expect(hiddenReason(pShare.from({ address: "PAuthor", s: { f } }), who)).toBe(reason);
});
