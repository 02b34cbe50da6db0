import { expect, test, vi } from "vitest";
import { hexEncode } from "../../base/hex-text";
import { parameters } from "../../base/parameters";
import { PaymentLink, AuthLink, ShareLink, type PaymentFields } from "../../base/request-links";
import { readRequest, type PaymentRequest } from "./outside-requests";

const ADDRESS = "PDt5s2twsosKwSKWX51X1YKwCYS1bore9W";
const config = { url: "corvella.example", name: "Corvella" };
const read = (request: object) => readRequest(`_${hexEncode(JSON.stringify(request))}`);
const link = (payment: PaymentFields) => new PaymentLink(config, { payment });

test("requests are written letter by letter as shops have printed them", () => {
  const payment = link({ address: "A", value: 1.5, payload: { order: "7" } });
  expect(JSON.stringify(payment.makeURLParameters())).toBe(
    `{"a":"p","ad":"A","pl":{"order":"7"},"v":1.5,"h":"${payment.getHash()}"}`,
  );
  // Adler-32 of `A_1.5_{"order":"7"}`
  expect(payment.getHash()).toBe("951584161");
  expect(new AuthLink(config, { auth: { c_url: "https://a.example", c_url_type: "fetch" } }).makeURL()).toBe(
    `https://corvella.example/index?ext=_${hexEncode('{"a":"a","c":"https://a.example","ct":"fetch"}')}`,
  );
  expect(new ShareLink(config, { share: { tags: ["bread"] } }).makeURL(true)).toBe(
    "https://corvella.example/index?ext=%7B%22a%22:%22share%22,%22tg%22:%5B%22bread%22%5D%7D",
  );
});

test("a payment's fields are put right, and any words come back whole", () => {
  vi.setSystemTime(5000);
  const description = "Café & 100% “müsli” #1 + 한";
  const asked = link({
    address: ADDRESS,
    value: 2,
    description,
    s_url: "https://a.example/s",
    email: false,
    expired: -5,
  });
  expect(asked.payment).toMatchObject({ email: true, phone: true, date: 5000 });
  expect(asked.payment).not.toHaveProperty("expired");
  for (const ext of [asked.makeURLHash(), asked.makeURLQHash()])
    expect(readRequest(ext)).toMatchObject({ action: "pay", description, value: 200_000_000, email: true });
  const hidden = link({ address: ADDRESS, value: 2, s_url: "https://a.example", anonimus: true }).makeURLParameters();
  expect(Object.keys(hidden)).toEqual(["a", "ad", "an", "d", "v", "h"]);
});

test("one purchase is the same order by link, by code and on a page that was drawn anew; two that share a mark are two", () => {
  const buy = (order: string, date: number) =>
    link({ address: ADDRESS, value: 5, payload: { order }, description: "Wow!! Größe", expired: 60, date });
  const [first, again, other] = [buy("1020", 1000), buy("1020", 2000), buy("1101", 1000)];
  expect(other.getHash()).toBe(first.getHash());
  const orderOf = (ext: string) => (readRequest(ext) as PaymentRequest).order;
  const order = orderOf(first.makeURLHash());
  expect([orderOf(first.makeURLQHash()), orderOf(again.makeURLHash())]).toEqual([order, order]);
  expect(orderOf(other.makeURLHash())).not.toBe(order);
  expect(parameters(first.makeURL(true), true)).toMatchObject({ ext: decodeURI(first.makeURLQHash()) });
});

test("prices add up, whether written as numbers or as texts", () => {
  const items = [{ n: "A", v: "2", c: 3 }];
  const order = read({ ad: ADDRESS, v: "9", i: items, ta: "0.5", di: 1, sav: 0.12345678, sv: 2.5 }) as PaymentRequest;
  expect(order).toMatchObject({ value: 562_345_678, shipmentValue: 250_000_000 });
});

test.each([
  [{}, "missing:address"],
  [{ ad: "nobody", v: 1 }, "wrong:address:notvalid"],
  [{ ad: ADDRESS, v: 0 }, "missing:valueOritems"],
  [{ ad: ADDRESS, v: 5, i: [] }, "missing:value"],
  [{ ad: ADDRESS, i: [{ v: 1 }] }, "missing:items:0:name"],
  [{ ad: ADDRESS, i: [{ n: "A", v: 1, c: -1 }] }, "wrong:items:0:count:nan"],
  [{ ad: ADDRESS, v: "1e999" }, "wrong:value:nan"],
  [{ ad: ADDRESS, v: 1, sav: 0.5 }, "wrong:saltValue:8digitsRule"],
  [{ ad: ADDRESS, v: 1, di: 1 }, "missing:value"],
  [{ ad: ADDRESS, v: 1, sv: -1 }, "wrong:shipmentValue:lessthan:0"],
  [{ ad: ADDRESS, v: 1, ex: 60 }, "missing:date"],
  [{ ad: ADDRESS, v: 1, ex: 60, d: "soon" }, "wrong:expired:nan"],
  [{ ad: ADDRESS, v: 1, ex: 1e300, d: 1 }, "wrong:expired:nan"],
  [{ ad: ADDRESS, v: 22_000_000 }, "wrong:value:nan"],
  [{ ad: ADDRESS, i: [{ n: "A", v: 20_000_000, c: 1e9 }] }, "wrong:value:nan"],
  [{ ad: ADDRESS, v: 1, c: "javascript://shop.example/%0aalert(1)" }, "wrong:c_url:notvalid"],
  [{ ad: ADDRESS, v: 1, e: 1, c: "http://shop.example/paid" }, "wrong:c_url:notvalid"],
  [{ a: "a" }, "missing:c_url"],
  [{ a: "a", c: "/in" }, "wrong:c_url:notvalid"],
  [{ a: "a", c: "http://forum.example/in" }, "wrong:c_url:notvalid"],
  [{ a: "share", tg: "bread" }, "tags:array"],
])("%o is refused with %s", (request, code) => {
  expect(() => read(request)).toThrow(code);
});

test("markup in a link stays words, and unknown wishes do nothing", () => {
  const smuggled = String.raw`{"a":"\u003cimg src=x onerror=alert(1)\u003e"}`;
  expect(readRequest(`_${hexEncode(smuggled)}`).action).toBe("unknown");
  expect(read({ ad: ADDRESS, v: 1, de: "<b>bold</b>" })).toMatchObject({ description: "bold" });
});
