// @vitest-environment happy-dom
/** Who carries a mark. */
import { expect, test, vi } from "vitest";
import { testApplication } from "../app/testing";
import { element, html } from "../ui/html";
import { markUser } from "./person";

test("each kind of account has its own mark with a label, and nobody is asked for it", async () => {
  const { app, person } = await testApplication();
  const [nora, tilda] = [person("Nora Vance").address, person("Tilda Brimm").address];
  await app.zsdk.userState.load([tilda]);
  const rpc = vi.spyOn(app.api, "rpc");
  const markOf = (address: string, dev = false) => {
    const mark = element(html`<p>${markUser({ address, dev }, { app, e: app.localization.e })}</p>`).firstElementChild;
    return mark && [mark.getAttribute("aria-label"), mark.querySelector("use")?.getAttribute("href")?.split("#")[1]];
  };
  expect(markOf(person("Wren Okafor").address)).toBeNull();
  expect(markOf(nora)).toEqual(["Verified", "seal-check-fill"]);
  expect(markOf(nora, true)).toEqual(["Corvella developer", "seal-code-fill"]);
  expect(markOf(tilda)).toEqual(["Moderator", "seal-crown-fill"]);
  app.zsdk.userState.change(tilda, (state) => Object.assign(state, { badges: ["shark"] }));
  expect(markOf(tilda)).toEqual(["High reputation", "seal-flag-fill"]);
  expect(rpc).not.toHaveBeenCalled();
});
