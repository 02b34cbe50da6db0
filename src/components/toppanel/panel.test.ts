// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { Scope } from "../../base/scope";
import { TopPanel } from "./panel";

test("the list of feeds counts their new posts, follows the address and leads to each", async () => {
  const { app } = await testApplication({ as: "Priya Raman" });
  await app.localization.more("interface");
  const [el, scope] = [document.createElement("div"), new Scope()];
  document.body.append(el);
  const present = vi.spyOn(app.nav.get, "href").mockReturnValue("index?r=best");
  const load = vi.spyOn(app.nav.api, "load").mockRejectedValue(new Error("Not now"));
  new TopPanel(app, el, scope).show();
  const list = el.querySelector("select") ?? document.createElement("select");
  const names = () => [...list.options].map(({ textContent }) => textContent?.trim());
  // How many cases wait for the jury may be known already
  expect([list.value, ...names().map((name) => name?.replace(/ \(\d+\)$/, ""))]).toEqual([
    "",
    "",
    "All Posts",
    "My Subscriptions",
    "Most Discussed",
    "Video",
    "Downloaded",
    "Jury",
  ]);

  app.sdk.newmaterials.count("video", 150);
  expect(names()).toContain("Video (99)");
  app.sdk.newmaterials.see("video");
  expect(names()).toContain("Video");

  list.value = "index?r=sub";
  list.dispatchEvent(new Event("change"));
  expect(load).toHaveBeenCalledWith({ href: "index?r=sub", history: true });
  // It didn't open
  await expect.poll(() => list.value).toBe("");
  present.mockReturnValue("index?read=1");
  for (const changed of app.nav.clbks.history.values()) changed("index?read=1");
  expect(list.value).toBe("");
  present.mockReturnValue("index?video=1");
  for (const changed of app.nav.clbks.history.values()) changed("index?video=1");
  expect(list.value).toBe("index?video=1");

  scope.close();
  expect(el.textContent).toBe("");
});
