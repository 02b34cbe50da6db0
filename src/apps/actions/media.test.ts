// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { call } from "../testing";

test.each([
  ["images.upload", { images: Array(11).fill("data:image/png;base64,AA==") }, "images:max:10"],
  ["get.videos", { urls: Array(101).fill("peertube://videos.example/1") }, "urls:max:100"],
  ["get.videosWithShares", { links: Array(101).fill("peertube://videos.example/1") }, "links:max:100"],
  ["zsdk.userInfoLoad", { addresses: Array(101).fill("P") }, "addresses:max:100"],
  ["videos.remove", { url: "https://videos.example/1" }, "parameters:missing:url"],
  // The person says no
  ["videos.remove", { url: "peertube://videos.example/1" }, "forbid"],
  ["mobile.camera", {}, "mobile:camera:notsupported"],
])("%s with %o fails with %s", async (path, data, code) => {
  const { app } = await testApplication({ as: "Nora Vance" });
  await expect(call(app, path, data, { refuses: true })).rejects.toThrow(code);
});

test("a small file with a picture that would take all of the memory is never painted", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  class Picture extends EventTarget {
    readonly naturalWidth = 20_000;
    readonly naturalHeight = 20_000;
    set src(_: string) {
      this.dispatchEvent(new Event("load"));
    }
  }
  vi.stubGlobal("Image", Picture);
  onTestFinished(() => void vi.unstubAllGlobals());
  const paint = vi.fn();
  vi.stubGlobal("createImageBitmap", paint);
  const { answer } = await call(app, "images.upload", { images: ["data:image/png;base64,AA=="] });
  expect([answer, paint.mock.calls]).toEqual([[{ error: "image" }], []]);
});
