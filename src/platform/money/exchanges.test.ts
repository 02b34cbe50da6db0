// @vitest-environment happy-dom
/** The exchange desk as people meet it: addresses that can be paid, deals that outlast a visit, and plain words when it says no. */
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { codeOf } from "../../base/coded-error";

test("deals are kept in their order, follow the desk, and go one by one", async () => {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const { exchanges } = app.sdk;
  const nora = person("Nora Vance").address;
  expect(await exchanges.get()).toEqual([]);
  expect(await exchanges.rates()).toEqual({ btc: 0.000_001_25, ltc: 0.000_91 });
  const first = await exchanges.open("btc", nora);
  // One deal comes alone, several as a list
  expect(await exchanges.statuses()).toEqual([
    { Address: first.info.address, Status: "AWAITINGFUNDS", MinutesLeft: 180 },
  ]);
  const second = await exchanges.open("ltc", nora);
  network.hosts.exchange.expire(second.info.address);
  expect((await exchanges.statuses()).map(({ Status }) => Status)).toEqual(["AWAITINGFUNDS", "EXPIREDAWAITINGFUNDS"]);
  const again = await exchanges.reactivate({ currency: "ltc", address: second.info.address });
  expect(again.status).toBe("AWAITINGFUNDS");
  await exchanges.remove("btc", first.info.address);
  expect(await exchanges.get()).toEqual([second]);
  await exchanges.remove("ltc", second.info.address);
  expect(localStorage.getItem(`${nora}exchanges2`)).toBe("{}");
});

test("letters to the makers arrive as they were written", async () => {
  const { app, network } = await testApplication();
  const letter = { paddress: "", subject: "Bread & butter", email: "ann@example.org", text: "100 % = all?\nYes" };
  await app.sdk.exchanges.support(letter);
  expect(network.hosts.exchange.tickets.at(-1)).toEqual(letter);
});

test.each([
  ["XMR", {}, "notavailable"],
  ["BTC", { garbage: true }, "empty"],
  ["BTC", { status: 500 }, "server"],
] as const)("no address for %s after %o", async (currency, fault, code) => {
  const { app, network } = await testApplication();
  network.hosts.exchange.faults.next(`Shifter/ZelShifter/donations/${currency}/`, fault);
  expect(await app.sdk.exchanges.address(currency).catch(codeOf)).toBe(code);
});

test("what the desk refuses with a good status isn't taken for done", async () => {
  const { app, network } = await testApplication();
  network.hosts.exchange.faults.next("Shop/AJAXMain.aspx", { refuse: "busy" });
  expect(await app.sdk.exchanges.rates().catch(codeOf)).toBe("server");
});
