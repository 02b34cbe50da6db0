// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { codeOf } from "../../base/coded-error";

/** A post in another language than the reader's. */
async function foreign() {
  const { app, network, person } = await testApplication({ as: "Nora Vance" });
  const author = person("Leyla Sommer").address;
  const { posts } = await app.sdk.node.shares.getprofilefeed({ author, lang: "all" });
  const post = posts.find(({ caption, message }) => caption && typeof message === "string" && message);
  if (!post) throw new Error("She has written nothing");
  const asked = () => network.proxy.requests.get("translate/share") ?? 0;
  return { app, network, post, asked, translations: app.sdk.translate.share };
}

test("a translation is asked for once, and shown once it is chosen and here", async () => {
  const { app, post, asked, translations } = await foreign();
  const { txid, language, caption } = post;
  expect(translations.needtranslate(txid)).toEqual([language, "en"]);
  expect(await translations.request(txid, language)).toBeUndefined();
  translations.set(txid, "en");
  expect([translations.lang(txid), translations.get(txid), asked()]).toEqual([language, undefined, 0]);

  await Promise.all([translations.request(txid, "en"), translations.request(txid, "en")]);
  await translations.request(txid, "en");
  app.sdk.translate.clear("light");
  expect([translations.lang(txid), translations.get(txid)?.["c"], asked()]).toEqual(["en", `[en] ${caption}`, 1]);

  // What its author has written since is no longer what was translated
  app.zsdk.share.insertFromResponseSmall([{ ...post.export(), c: "Neu" }]);
  expect([translations.lang(txid), translations.get(txid)]).toEqual([language, undefined]);
  expect([translations.lang("nobody's"), translations.needtranslate("nobody's")]).toEqual([null, []]);
});

test("a failure is told and leaves nothing behind", async () => {
  const { network, post, asked, translations } = await foreign();
  for (const [fault, code] of [
    [{ refuse: "busy" }, "busy"],
    [{ data: {} }, "translate.clean"],
  ] as const) {
    network.proxy.faults.next("translate/share", fault);
    expect(await translations.request(post.txid, "en").catch(codeOf)).toBe(code);
  }
  expect(await translations.request(post.txid, "en")).toBeDefined();
  expect(asked()).toBe(3);
});
