// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { FakePhone } from "../../tests/fake-phone";
import { CodedError } from "../base/coded-error";
import type { Translate } from "../localization/texts";
import { SaveImages, type SaveImagesHost } from "./save-images";
import type { MenuOptions } from "./widgets";

const PICTURE = "data:image/png;base64,AAH/";

function start(): { phone: FakePhone; images: SaveImages; shown: string[]; choose: () => Promise<string> } {
  const phone = new FakePhone();
  const shown: string[] = [];
  let menu: MenuOptions | undefined;
  const host: SaveImagesHost = {
    shell: phone,
    vibration: { small: () => {} },
    e: ((key: string) => key) as Translate,
    touch: () => true,
    widgets: {
      globalpreloader: (show) => shown.push(show ? "busy" : "ready"),
      successCheck: () => shown.push("success"),
      sitemessage: (message) => {
        shown.push(String(message));
        return () => {};
      },
      menuDialog: (options) => {
        menu = options;
        return { el: undefined, destroy: () => {} };
      },
    },
  };
  /** Takes the menu's one item; answers whether the menu closed. */
  const choose = async () => {
    const done = vi.fn<() => void>();
    menu?.items[0]?.action?.(done);
    await expect.poll(() => shown).toContain("ready");
    return done.mock.calls.length > 0 ? "closed" : "open";
  };
  return { phone, images: new SaveImages(host), shown, choose };
}

test.each([
  ["photo.png", "photo.png", "image/png"],
  ["photo.jpg", "photo.jpg", "image/jpeg"],
  ["pic.webp", "pic.webp", "image/webp"],
  ["summer.2024.png", "summer.2024.png", "image/png"],
  ["no extension", "no extension.png", "image/png"],
])("%s is written as %s", async (name, written, type) => {
  const { phone, images } = start();
  expect(await images.save(PICTURE, name)).toMatchObject({ name: written });
  expect(phone.calls()[0]).toBe(`files.write("persistent", "${written}", "${type}")`);
});

test("the menu saves the picture and tells how it went", async () => {
  const { phone, images, shown, choose } = start();
  images.dialog("photo.png", PICTURE);
  expect(await choose()).toBe("closed");
  expect(shown.splice(0)).toEqual(["busy", "success", "ready"]);

  phone.answers["files.write"] = new CodedError("nospace");
  expect(await choose()).toBe("closed");
  expect(shown.splice(0)).toEqual(["busy", "e13230: nospace", "ready"]);

  images.dialog("photo.png", "https://example.invalid/photo.png");
  vi.stubGlobal("fetch", () => Promise.reject(new TypeError("No network")));
  expect(await choose()).toBe("open");
  expect(shown).toEqual(["busy", "ready"]);
  vi.unstubAllGlobals();
});
