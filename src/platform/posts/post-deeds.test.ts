// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { siteOf } from "../../frame/links";
import { pShare } from "../../payloads/shown-post";
import { PostDeeds } from "./post-deeds";
import { openPostMenu } from "./post-menu";

test("a post that is shared from a screen of its own says what it is, and on whose page it stands", async () => {
  const { app } = await testApplication();
  const load = vi.spyOn(app.nav.api, "load").mockResolvedValue(undefined as never);
  vi.spyOn(app.nav.get, "href").mockReturnValue("authorn?address=PkR&s=7");
  const article = new pShare();
  article._import({ txid: "7", address: "PkR", m: { blocks: [] }, s: { v: "a", version: 2 } });
  const deeds = new PostDeeds(app);
  const el = document.createElement("article");
  await deeds.share(article, { el, thread: () => undefined });
  await deeds.share(article, { el });
  const site = siteOf(app.options);
  expect(load.mock.calls.map(([{ essenseData }]) => essenseData)).toMatchObject([
    { url: `${site}/post?s=7&address=PkR`, caption: "Share article" },
    { url: `${site}/post?s=7`, caption: "Share" },
  ]);
});

test.each([
  ["its name, since links can't hold a long text", undefined, "Fog"],
  ["all its words through a phone's own sheet", async () => {}, "Fog\n\nIt came at noon"],
])("others get of an article %s", async (_, sheet, body) => {
  const { app } = await testApplication({ shell: { plugins: { sharing: { sheet } } } });
  const load = vi.spyOn(app.nav.api, "load").mockResolvedValue(undefined as never);
  const blocks = [{ type: "paragraph", data: { text: "It came at noon" } }];
  const article = pShare.from({ txid: "7", address: "PkR", c: "Fog", m: { blocks }, s: { v: "a", version: 2 } });
  await new PostDeeds(app).share(article, { el: document.createElement("article") });
  expect(load.mock.lastCall?.[0].essenseData).toMatchObject({ sharing: { text: { body } } });
});

test("of a post that isn't for everybody only its author and its link are passed on, and nothing is kept of it", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  const load = vi.spyOn(app.nav.api, "load").mockResolvedValue(undefined as never);
  const menu = vi.spyOn(app.widgets, "menuDialog").mockReturnValue(undefined as never);
  const { e } = app.localization;
  const el = document.createElement("article");
  const { address } = person("Marta Lindqvist");
  const offers = async (f: string) => {
    const post = pShare.from({ txid: f, address, u: "https://vimeo.com/76979871", m: "The tide", s: { f } });
    await new PostDeeds(app).share(post, { el });
    openPostMenu(app, { post, anchor: el, place: { el }, kept: "cansave" });
    const items = menu.mock.lastCall?.[0].items.map(({ text }) => text) ?? [];
    const ways = (["share", "videoshare", "savePost"] as const).filter((way) => items.includes(e(way)));
    return { ways, passedOn: JSON.stringify(load.mock.lastCall) };
  };
  const [open, closed] = [await offers("0"), await offers("3")];
  expect(open).toEqual({ ways: ["share", "videoshare", "savePost"], passedOn: expect.stringContaining("The tide") });
  expect(closed).toEqual({ ways: ["share"], passedOn: expect.stringContaining("Post by") });
  expect(closed.passedOn).not.toMatch(/The tide|vimeo/);
});

test("the coin button lets members give coins for the post, and tells visitors where those for its author go", async () => {
  const zelt = { id: "zelt", essenseData: { id: "7", format: "sendToAuthor" } };
  for (const { as, opens, dialogs } of [
    { as: "Nora Vance", opens: [[zelt]], dialogs: 0 },
    { as: undefined, opens: [], dialogs: 1 },
  ]) {
    const { app, person } = await testApplication({ as });
    const load = vi.spyOn(app.nav.api, "load").mockResolvedValue(undefined as never);
    const dialog = vi.spyOn(app.widgets, "dialog").mockReturnValue(undefined as never);
    const post = pShare.from({ txid: "7", address: person("Marta Lindqvist").address });
    await new PostDeeds(app).donate(post);
    expect(load.mock.calls).toMatchObject(opens);
    expect(dialog).toHaveBeenCalledTimes(dialogs);
  }
});
