import { expect, test } from "vitest";
import type { PaymentFields, PaymentLink } from "../base/request-links";
import PaymentsService from "../platform/money/payments.service";

declare const __CorvellaLib: new (config: object) => {
  payments(parameters: { payment: PaymentFields }): PaymentLink;
};

// It leaves its class on the page, as shops load it
await import("./index");

const address = "PDt5s2twsosKwSKWX51X1YKwCYS1bore9W";
const date = 1_700_000_000_000;

test.each<[PaymentFields, string]>([
  [
    { address, value: 1.5, description: "Rye bread", payload: { order: "7" } },
    `{"a":"p","ad":"${address}","pl":{"order":"7"},"v":1.5,"de":"Rye bread","h":"1764092768"}`,
  ],
  [
    {
      address,
      items: [{ name: "Rye bread", value: 3, count: 2 }],
      store: { name: "Slow bread", site: "https://shop.example" },
      s_url: "https://shop.example/ship",
      c_url: "https://shop.example/paid",
      c_url_type: "redirect",
      expired: 3600,
      date,
    },
    `{"a":"p","s":"https://shop.example/ship","c":"https://shop.example/paid","ct":"redirect","ad":"${address}","e":1,"p":1,"d":${date},"ex":3600,"h":"178571318","st":{"n":"Slow bread","s":"https://shop.example"},"i":[{"n":"Rye bread","v":3,"c":2}]}`,
  ],
  [
    {
      address,
      value: 12,
      description: "Two loaves",
      shipmentValue: 2.5,
      saltValue: 0.12345678,
      discount: 1,
      tax: 0.5,
      anonimus: true,
      date,
    },
    `{"a":"p","sv":2.5,"ad":"${address}","an":1,"d":${date},"v":12,"de":"Two loaves","sav":0.12345678,"di":1,"ta":0.5,"h":"1733105735"}`,
  ],
])("shops and the application write the same request, letter by letter: %o", async (payment, written) => {
  const url = "corvella.example";
  const shops = new __CorvellaLib({ url }).payments({ payment: { ...payment } });
  const own = await new PaymentsService({ meta: { url } } as never).make({ payment: { ...payment } });
  const links = [`_${Buffer.from(written).toString("hex")}`, encodeURI(written)].map(
    (ext) => `https://${url}/index?ext=${ext}`,
  );
  expect([shops.makeURL(), shops.makeURL(true)]).toEqual(links);
  expect([own.makeURL(), own.makeURL(true)]).toEqual(links);
});
