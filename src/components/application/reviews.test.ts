// @vitest-environment happy-dom
import { render } from "lit-html";
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import type { Screen } from "../../frame/screen";
import type { ReviewedPage } from "./parts";
import { Reviews } from "./reviews";

const WORDS = "Every drawer shuts by itself.";

/** Nora's toolbox as somebody sees it who has installed it. */
async function openReviews(as: string) {
  const { app, network, person } = await testApplication({ as });
  await app.localization.more("interface");
  const found = await app.sdk.miniapps.getbyid("learn.toolbox");
  const said: unknown[] = [];
  vi.spyOn(app.widgets, "sitemessage").mockImplementation((words) => {
    said.push(words);
    return () => {};
  });
  vi.spyOn(app.platform, "errorHandler").mockImplementation((error: unknown) => void said.push(error));
  const { localization, platform, sdk, user, widgets, zsdk } = app;
  const screen = { app, e: localization.e, localization, platform, sdk, user, widgets, zsdk };
  const page = {
    screen: screen as unknown as Screen<"application">,
    application: { ...found?.export(), icon: "", installed: true },
    author: person("Nora Vance").address,
    scope: app.scope,
    view: "reviews",
    isCovered: false,
    draw: () => draw(),
    show(view: ReviewedPage["view"]) {
      this.view = view;
      draw();
    },
  };
  const ground = document.body.appendChild(document.createElement("main"));
  const reviews = new Reviews(page as unknown as ReviewedPage);
  const draw = () => render(page.view === "rating" ? reviews.rating() : reviews.reviews(), ground);
  await reviews.load();
  draw();
  const press = (name: string) => {
    const isMeant = (one: Element) => (one.getAttribute("aria-label") ?? one.textContent).trim() === name;
    [...document.querySelectorAll("button")].find(isMeant)?.click();
  };
  const rate = async (words = WORDS) => {
    press("Rate the app");
    await vi.waitFor(() => expect(page.view).toBe("rating"), 30_000);
    press("4 stars");
    const field = document.querySelector("textarea") as HTMLTextAreaElement;
    field.value = words;
    field.dispatchEvent(new Event("input"));
  };
  const stars = () =>
    app.api
      .rpc("getpostscores", [found?.hash ?? ""])
      .then((scores) => scores.filter(({ address }) => address === app.user.address.value));
  return { network, page, press, rate, said, stars, words: () => document.querySelector("textarea")?.value };
}

test("stars and words go out, and are shown until nodes know them", async () => {
  const { page, press, rate, said, stars } = await openReviews("Wren Okafor");
  expect(document.body.textContent).toContain("forty drawers");
  await rate();
  press("Send rating");
  expect(page.view).toBe("reviews");
  expect(document.body.textContent).toContain(WORDS);
  await vi.waitFor(() => expect(said).toHaveLength(1), 30_000);
  expect(said[0]).toMatch(/^Rating sent/);
  expect(await stars()).toMatchObject([{ value: "4" }]);
  await vi.waitFor(() => expect(document.body.textContent).toContain("You have already rated this app"), 30_000);
  expect(document.body.textContent).toContain(WORDS);
});

test("refused stars don't count as given, and the words stay in the form", async () => {
  const { network, page, press, rate, said, stars, words } = await openReviews("Wren Okafor");
  await rate();
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 60 });
  press("Send rating");
  await vi.waitFor(() => expect(said).toHaveLength(1), 30_000);
  expect(page.view).toBe("rating");
  expect(words()).toBe(WORDS);
  expect(Object.keys(localStorage).filter((key) => key.startsWith("pendingRating"))).toEqual([]);
  press("Send rating");
  await vi.waitFor(() => expect(said).toHaveLength(2), 30_000);
  expect(await stars()).toHaveLength(1);
});

test("a refused review stays in the form, which says so; sent again, the stars aren't given twice", async () => {
  const { network, page, press, rate, said, stars, words } = await openReviews("Wren Okafor");
  await rate();
  // The stars pass
  network.proxy.faults.next("sendrawtransactionwithmessage", { late: 1 });
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 32 });
  press("Send rating");
  await vi.waitFor(() => expect(said).toHaveLength(1), 30_000);
  expect(page.view).toBe("rating");
  expect(words()).toBe(WORDS);
  expect(document.body.textContent).toContain("The review wasn't accepted");
  press("Send review");
  await vi.waitFor(() => expect(said).toHaveLength(2), 30_000);
  expect(said[1]).toMatch(/^Rating sent/);
  expect(await stars()).toHaveLength(1);
});

test("stars that wait can be taken back", async () => {
  const { network, press, rate, said, stars } = await openReviews("Wren Okafor");
  await rate("");
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 28 }, 10);
  press("Send rating");
  await vi.waitFor(() => expect(said).toHaveLength(1), 30_000);
  await vi.waitFor(() => expect(document.body.textContent).toContain("Sending to the network"), 30_000);
  press("Cancel");
  await vi.waitFor(() => expect(document.body.textContent).toContain("Rate the app"), 30_000);
  expect(document.body.textContent).not.toContain("Sending to the network");
  expect(await stars()).toEqual([]);
  expect(said).toHaveLength(1);
});
