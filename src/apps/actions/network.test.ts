// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { hexEncode } from "../../base/hex-text";
import type { Proxy16 } from "../../net/proxy";
import { call } from "../testing";

test("nodes get a method and its parameters, and the client's own answers stay its own", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const rpc = vi.spyOn(app.api, "rpc");
  const options = { cachetime: 60, rpc: { fnode: "evil.example:1" }, proxy: "evil.example:2:3" };
  // Who asks the same at the same time shares the answer
  await Promise.all([
    call(app, "rpc", { method: "getpeerinfo", parameters: [], options }),
    app.zsdk.rpc.request("getpeerinfo", []),
  ]);
  expect(rpc.mock.calls.filter(([method]) => method === "getpeerinfo")).toEqual([
    ["getpeerinfo", []],
    ["getpeerinfo", []],
  ]);
  for (const method of ["signrawtransactionwithkey", "importprivkey", "../fetch/free/registration"])
    await expect(call(app, "rpc", { method, parameters: [] })).rejects.toMatchObject({ code: "method:notallowed" });
});

test("whoever signs in while a signed request is prepared signs nothing", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const sign = vi.spyOn(app.user, "signature");
  vi.spyOn(app.api, "fetch").mockImplementation(() => {
    vi.spyOn(app.user, "address", "get").mockReturnValue({ value: person("Wren Okafor").address });
    return Promise.resolve({ 1: ["videos.example"] } as never);
  });
  await expect(call(app, "authFetch", { url: "https://chess.example/" })).rejects.toThrow("closed");
  expect(sign).not.toHaveBeenCalledWith("chess.example");
});

test("signed requests tell an app's own server who asks, and no server of the network", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  vi.spyOn(app.api.get, "proxies").mockReturnValue([{ host: "proxy.example" } as unknown as Proxy16]);
  vi.spyOn(app.api, "fetch").mockResolvedValue({ 1: ["videos.example:9000"] });
  const browserFetch = fetch;
  const sent: { readonly url: string; readonly options: RequestInit }[] = [];
  vi.stubGlobal("fetch", (url: string, options: RequestInit = {}) => {
    if (!url.includes(".example")) return browserFetch(url, options);
    sent.push({ url, options });
    return Promise.resolve(new Response('{"welcome":true}'));
  });
  for (const url of [
    "https://PROXY.example/",
    "https://proxy.example./",
    "https://videos.example/",
    "https://10.0.0.1/",
  ])
    await expect(call(app, "authFetch", { url })).rejects.toMatchObject({ code: "url:notallowed" });
  expect(sent).toEqual([]);
  const given = { headers: { "x-game": "7" }, credentials: "include", redirect: "follow", data: { move: "e4" } };
  const { answer } = await call(app, "authFetch", { url: "https://chess.example/login", ...given });
  expect(answer).toEqual({ welcome: true });
  const options = { method: "POST", headers: given.headers, credentials: "omit", redirect: "error" };
  expect(sent).toMatchObject([{ url: "https://chess.example/login", options }]);
  expect(JSON.parse(sent[0]?.options.body as string)).toMatchObject({
    move: "e4",
    signature: { address: app.user.address.value, nonce: expect.stringContaining(`s=${hexEncode("chess.example")}`) },
  });
});
