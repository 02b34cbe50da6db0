// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { FakePhone } from "../../../../tests/fake-phone";
import { testApplication } from "../../../app/testing";
import { hearOutside } from "./hearing";
import { openLink } from "./links";

const SITE = { url: "corvella.example", turl: "test.corvella.example" };

async function openPhone(as?: string) {
  const phone = new FakePhone();
  const { app, person } = await testApplication({ ...(as && { as }), shell: phone, configuration: SITE });
  app.isReady();
  hearOutside(app);
  const load = vi.spyOn(app.nav.api, "load").mockImplementation(() => new Promise(() => {}));
  return { app, phone, person, load };
}

test.each([
  ["tessarine://post?s=abc", ["post?s=abc"]],
  ["corvella://post?s=abc&mpkview=true", ["post?s=abc"]],
  ["https://corvella.example/post?s=abc", ["post?s=abc"]],
  ["https://test.corvella.example/post?s=abc", ["post?s=abc"]],
  ["corvella://electron/post?s=abc", ["post?s=abc"]],
  ["post?s=abc", ["post?s=abc"]],
  ["corvella://welcome?connect=PNora", []],
  ["corvella://", []],
  ["https://evil.example/?x=https://corvella.example/wallet", []],
  ["//evil.example/wallet", []],
  ["javascript:alert(1)", []],
])("%s opens %o", async (url, hrefs) => {
  const { app, load } = await openPhone("Nora Vance");
  await openLink(app, { url });
  expect(load.mock.calls.map(([record]) => record.href)).toEqual(hrefs);
  expect(app.platform.matrixchat.connectWith).toBe(url.includes("connect=") ? "PNora" : undefined);
});

test("a link to the secret words asks first", async () => {
  const { app, phone, load } = await openPhone("Nora Vance");
  const ask = vi.spyOn(app.widgets, "ask").mockResolvedValue(false);
  phone.say("ownLinks.onOpen", { url: "corvella://pkview" });
  await expect.poll(() => ask.mock.calls.length).toBe(1);
  expect(load).not.toHaveBeenCalled();
});

test("shared words and pictures become a post, after the lock", async () => {
  const { app, phone, load } = await openPhone("Nora Vance");
  const lock = await app.sdk.pinlock.load();
  await lock.set("1234");
  lock.lock();
  const menu = vi.spyOn(app.widgets, "menuDialog");
  const items = [{ text: "Look at this" }, { type: "public.image", base64: "AAAA" }, null, { type: "image/png" }];
  phone.say("sharedIn.onIntent", { items, exit: true });
  await expect.poll(() => phone.calls().includes("sharedIn.leave()")).toBe(true);
  expect(menu).not.toHaveBeenCalled();
  await lock.unlock("1234");
  await expect.poll(() => menu.mock.calls.length).toBe(1);
  menu.mock.calls[0]?.[0].items.at(-1)?.action?.(() => {});
  expect(load.mock.lastCall?.[0]).toMatchObject({
    id: "share",
    essenseData: {
      description: "Look at this",
      images: ["data:image/jpeg;base64,AAAA", "data:image/png;base64,QUJD"],
    },
  });
});

test.each(["video/mp4", "application/pdf"])("%s alone can't be posted, and the person hears it", async (type) => {
  const { app, phone } = await openPhone("Nora Vance");
  const note = vi.spyOn(app.widgets, "sitemessage");
  phone.say("sharedIn.onIntent", { items: [{ type }] });
  await expect.poll(() => note.mock.lastCall?.[0]).toContain("/ul101");
});
