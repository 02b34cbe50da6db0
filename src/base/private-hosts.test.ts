import { expect, test } from "vitest";
import { isPrivateHost } from "./private-hosts";

test.each([
  ["https://localhost:3000", true],
  ["https://notes.localhost", true],
  ["https://127.0.0.1", true],
  ["https://0x7f.1", true],
  ["https://2130706433", true],
  ["https://0", true],
  ["https://10.1.2.3", true],
  ["https://172.31.0.1", true],
  ["https://172.32.0.1", false],
  ["https://192.168.1.1", true],
  ["https://169.254.169.254", true],
  ["https://100.64.0.1", true],
  ["https://255.255.255.255", true],
  ["https://router", true],
  ["https://printer.local.", true],
  ["https://LOCALHOST.", true],
  ["https://[::1]", true],
  ["https://[::ffff:192.168.0.1]", true],
  ["https://[fe80::1]", true],
  ["https://[fd00::1]", true],
  ["https://[2002:7f00:1::]", true],
  ["https://[2001:db8::1]", false],
  ["https://8.8.8.8", false],
  ["https://local.example.net", false],
  ["https://notes.example.net", false],
])("%s is private: %s", (address, isPrivate) => {
  expect(isPrivateHost(new URL(address).hostname)).toBe(isPrivate);
});
