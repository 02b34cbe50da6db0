/** Changes that wait: for which server, and what a save leaves of them. */
import { expect, test } from "vitest";
import { Scope } from "../../../base/scope";
import type { ServerSettings } from "../../../net/administration";
import { changesFor, ServerChanges, tidyPort } from "./server-changes";

const settings: ServerSettings = {
  isOn: true,
  hexCaptcha: false,
  domain: "pearl.example",
  https: 8899,
  wss: 8099,
  tor: "auto",
  useSnowFlake2: false,
  bridges: ["one", "two"],
  firebaseId: "app",
  node: { isOn: false, binPath: "", ndataPath: "" },
};

test("what is as the server has it doesn't wait", () => {
  const changes = new ServerChanges();
  changes.put("enabled", true);
  changes.put("domain", "pearl.example");
  changes.put("https", "8899");
  changes.put("torenabled3", "always");
  // Nobody can see whether a list is the same, so it is sent
  changes.put("customObfs4", ["one", "two"]);
  changes.compare(settings);
  expect(changes.names).toEqual(["torenabled3", "customObfs4"]);
});

test("a save sends the changed ports once more, and leaves what was changed since", () => {
  const changes = new ServerChanges();
  changes.put("domain", "reef.example");
  changes.put("https", "8443");
  const sent = changes.copy();
  expect(sent).toEqual({ domain: "reef.example", https: "8443", ports: { https: "8443" } });
  changes.put("https", "8444");
  changes.put("hexCaptcha", true);
  changes.settle(sent);
  expect(changes.copy()).toEqual({ https: "8444", ports: { https: "8444" }, hexCaptcha: true });
});

test("after a lost answer only that waits which the server doesn't have", () => {
  const changes = new ServerChanges();
  changes.put("wss", "8100");
  changes.put("customObfs4", ["one", "two"]);
  changes.put("firebase", { id: "app" });
  changes.put("ssl", { cert: "data:,c", key: "data:,k", passphrase: "p", name: "c.pem" });
  changes.settleBy(settings);
  expect(changes.names).toEqual(["wss", "ssl"]);
});

test.each([
  ["-5", 0],
  ["70000", 9999],
  ["8443", "8443"],
  ["bread", "bread"],
])("a port written as %s becomes %s", (words, port) => {
  const changes = new ServerChanges();
  changes.put("https", tidyPort(words));
  expect(changes.get("https")).toBe(port);
  expect(changes.hasWrongPort).toBe(port === 0 || port === "bread");
});

test("they stay with their server at other ports, but follow it to no other host and to nobody else", () => {
  const visit = new Scope();
  const proxy = { host: "pearl.example", port: 8899 };
  changesFor(proxy, visit, "nora").put("ssl", { cert: "", key: "data:,secret", passphrase: "p", name: "c.pem" });
  proxy.port = 8443;
  expect(changesFor(proxy, visit, "nora").names).toEqual(["ssl"]);
  expect(changesFor({ ...proxy }, visit, "nora").names).toEqual([]);
  expect(changesFor(proxy, visit, "marta").names).toEqual([]);
  changesFor(proxy, visit, "marta").put("hexCaptcha", true);
  proxy.host = "evil.example";
  expect(changesFor(proxy, visit, "marta").names).toEqual([]);
  expect(changesFor(proxy, new Scope(), "marta").names).toEqual([]);
});
