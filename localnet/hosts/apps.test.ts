import { get } from "node:http";
import { text } from "node:stream/consumers";
import { afterAll, beforeAll, expect, test } from "vitest";
import { pMiniapp } from "../../src/payloads/shown-app";
import { startNetwork, type Network } from "../network";

let network: Network;
beforeAll(async () => {
  network = await startNetwork();
});
afterAll(() => network.close());

/** Node doesn't know that names under localhost lead here. */
async function ask(site: string, path: string): Promise<{ readonly type: string; readonly body: string }> {
  const { port, scopeOf } = network.hosts.apps;
  return new Promise((resolve, reject) => {
    const headers = { host: scopeOf(site) };
    get({ host: "127.0.0.1", port, path, headers }, (answer) => {
      const type = answer.headers["content-type"] ?? "";
      text(answer).then((body) => resolve({ type, body }), reject);
    }).on("error", reject);
  });
}

function registered(search: string, pageSize = 50): readonly pMiniapp[] {
  const { data = [] } = network.world.records.answer("getapps", [{ search, pageSize }]) ?? {};
  return (data as readonly Readonly<Record<string, unknown>>[]).map((record) => pMiniapp.from(record));
}

test.each(["toolbox", "magpie"])("%s is served as its registration says", async (site) => {
  const [app] = registered(site).filter(({ scope }) => scope === network.hosts.apps.scopeOf(site));
  const { type, body } = await ask(site, "/b_manifest.json");
  expect(type).toBe("application/json");
  expect(JSON.parse(body)).toMatchObject({ id: app?.id, author: app?.address });
  expect((await ask(site, "/b_icon.png")).type).toBe("image/png");
  expect((await ask(site, "/any/path")).body).toContain("<!doctype html>");
});

test("the registry grows on order", () => {
  network.hosts.apps.fill(500);
  expect(registered("", 1000).length).toBeGreaterThan(500);
  expect(registered("Patient Ladder")).toHaveLength(5);
});
