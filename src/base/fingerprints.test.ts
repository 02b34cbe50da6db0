import { expect, test } from "vitest";
import { MD5, rot13 } from "./fingerprints";

test.each([
  ["", "d41d8cd98f00b204e9800998ecf8427e"],
  ["message digest", "f96b697d7cb7938d525a2f31aaf161d0"],
  ["\xe9", "3406877694691ddd1dfb0aca54681407"],
  ["Привет 😀", "a310a64b7c7f259520cdcc12a50d3b06"],
])("the digest of %j", (text, digest) => {
  expect(MD5(text)).toBe(digest);
});

test("letters move by 13 places", () => {
  expect([rot13("abc"), rot13("Hello, World")]).toEqual(["NOP", "URYYB, JBEYQ"]);
});
