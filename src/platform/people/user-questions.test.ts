// @vitest-environment happy-dom
/** People who are recommended to be followed. */
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";

test("accounts to recommend are asked for as feeds are, and may come as a list or as a page", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  await app.sdk.activity.adduser("like", person("Marta Lindqvist").address, 5);
  const rpc = vi.spyOn(app.api, "rpc");
  const accounts = await app.sdk.users.getRecommendedAccounts();
  expect(accounts).not.toEqual([]);
  expect(network.proxy.requests.get("rpc-ex/getrecommendedaccountbyaddress")).toBe(1);
  expect(rpc.mock.calls.find(([method]) => method === "getrecommendedaccountbyaddress")?.[2]).toMatchObject({
    rpc: { cache: true, locally: true, fastvideo: true },
  });
  rpc.mockResolvedValue({ contents: accounts } as never);
  expect(await app.sdk.users.getRecommendedAccounts()).toEqual(accounts);
});
