import { expect, test } from "vitest";
import { codeOf } from "../base/coded-error";
import { keptManifest, manifestToKeep, readManifest } from "./manifest";
import { Sites } from "./sites";

const FILE = {
  id: "notes.daily",
  name: "Notes & more!",
  version: "1.2.30",
  descriptions: { en: "x".repeat(2500), constructor: "C", de: 7 },
  author: "PDt5s2twsosKwSKWX51X1YKwCYS1bore9W",
  permissions: ["authFetch", "__proto__", "authFetch"],
  grantedPermissions: ["payment"],
};
const read = (change: object) => readManifest(JSON.stringify({ ...FILE, ...change }), "https://notes.example");

test("a manifest holds what is known of it, also after it was kept on the device", () => {
  const manifest = read({});
  expect(manifest).toMatchObject({ name: "Notes  more", version: 1.20003, versiontxt: "1.2.30", develop: true });
  expect([...manifest.descriptions].map(([language, { length }]) => [language, length])).toEqual([
    ["en", 2000],
    ["constructor", 1],
  ]);
  expect(manifest.permissions).toEqual(["authFetch", "proto"]);
  expect(manifest).not.toHaveProperty("grantedPermissions");
  expect(keptManifest(JSON.parse(JSON.stringify(manifestToKeep(manifest))))).toEqual(manifest);
  expect(read({ name: `${"\u3164".repeat(900)}Free ${"of charge ".repeat(9)}` }).name).toMatch(/^Free of.{33}$/);
  expect(read({ version: `1.2${" and harmless".repeat(999)}` }).versiontxt).toHaveLength(40);
  expect(read({ version: undefined, develop: false })).toMatchObject({ version: 1.0, versiontxt: "", develop: false });
});

test.each([
  [{ permissions: "account", id: "" }, "broken:permissions"],
  [{ permissions: [""] }, "broken:permissions"],
  [{ id: 7 }, "missing:id"],
  [{ id: "A-B" }, "missing:id"],
  [{ name: "!" }, "missing:name"],
  [{ name: "\u3164\u115f \uffa0" }, "missing:name"],
  [{ version: "0" }, "missing:version"],
  [{ descriptions: { de: "Notizen" } }, "missing:description"],
  [{ author: "PDt5s2twsosKwSKWX51X1YKwCYS1bore9w" }, "broken:author"],
])("%j fails with %s", (change, code) => {
  let found: unknown;
  try {
    read(change);
  } catch (error) {
    found = codeOf(error);
  }
  expect(found).toBe(code);
});

const options = { address: "https://corvella.example" } as never;
const sites = new Sites({ meta: { url: "network.example", localApps: "localhost:8089" } as never, options });

test.each([
  ["notes.example", "https://notes.example"],
  ["https://Notes.example:8443/", "https://notes.example:8443"],
  ["köln.example", "https://xn--kln-sna.example"],
  ["toolbox.localhost:8089", "http://toolbox.localhost:8089"],
  ["corvella.example", undefined],
  ["corvella.example:443", undefined],
  ["corvella.example.", undefined],
  ["WWW.network.example", undefined],
  ["notes.example/corvella", undefined],
  ["notes.example?", undefined],
  ["notes.example\\@corvella.example", undefined],
  ["notes.example@corvella.example", undefined],
  ["http://notes.example", undefined],
  ["javascript:alert(1)", undefined],
  ["localhost:8089", undefined],
  ["evil.localhost:80890", undefined],
  ["0x7f.1", undefined],
  ["router", undefined],
  ["", undefined],
])("an app at %j runs at %s", (scope, origin) => {
  expect(sites.isPlace(scope) ? sites.originOf(scope) : undefined).toBe(origin);
});

test("no path leads out of an app's site", () => {
  for (const path of ["//corvella.example", "\\\\corvella.example", "https://corvella.example", "../..", "@x"])
    expect(new URL(sites.addressOf("notes.example", path)).origin).toBe("https://notes.example");
});
