// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { testApplication } from "../../app/testing";
import { call } from "../calling";

test.each([
  ["images.upload", { images: Array(11).fill("data:image/png;base64,AA==") }, "images:max:10"],
  ["videos.remove", { url: "https://videos.example/1" }, "parameters:missing:url"],
  // The person says no
  ["videos.remove", { url: "peertube://videos.example/1" }, "forbid"],
  ["mobile.camera", {}, "mobile:camera:notsupported"],
])("%s with %o fails with %s", async (path, data, code) => {
  const { app } = await testApplication({ as: "Nora Vance" });
  await expect(call(app, path, data, { refuses: true })).rejects.toThrow(code);
});
