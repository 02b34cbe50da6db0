/** The window that asks for pictures. */
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import type { EmbeddingQuestion } from "../src/components/embeding/options";
import { openPage } from "./browser";
import { openNetwork } from "./network";

let network: Network;

beforeAll(async () => {
  network = await openNetwork("samples");
});
afterAll(() => network.close());

const GIF = "R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7";

test.each([
  [{}, ["image/jpeg 1080 x 810", "image/gif 1 x 1", "image/png 30 x 20"]],
  [{ quality: 1 }, ["image/jpeg 1080 x 810", "image/gif 1 x 1", "image/jpeg 30 x 20"]],
  [{ noresize: true }, ["image/png 2000 x 1500", "image/gif 1 x 1", "image/png 30 x 20"]],
])("pictures chosen together are answered in their order once all are ready: %o", async (options, expected) => {
  const page = await openPage(network.address);
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  const me = network.world.people[0];
  await page.evaluate((secret) => window.app.user.signin(secret), Buffer.from(me?.privateKey ?? []).toString("hex"));
  const paint = async (width: number, height: number) => {
    const url = await page.evaluate(
      (size) => {
        const canvas = Object.assign(document.createElement("canvas"), size);
        canvas.getContext("2d")?.fillRect(0, 0, 9, 9);
        return canvas.toDataURL("image/png");
      },
      { width, height },
    );
    return Buffer.from(url.slice(url.indexOf(",") + 1), "base64");
  };
  const files = [
    { name: "large.png", mimeType: "image/png", buffer: await paint(2000, 1500) },
    { name: "moving.gif", mimeType: "image/gif", buffer: Buffer.from(GIF, "base64") },
    { name: "small.png", mimeType: "image/png", buffer: await paint(30, 20) },
  ];
  const question: EmbeddingQuestion = { type: "images", ...options };
  const answer = page.evaluate(async (asked) => {
    const pictures = (await window.app.nav.api.ask("embeding", asked)) ?? [];
    return Promise.all(
      pictures.map(async (picture) => {
        const { width, height } = await createImageBitmap(await (await fetch(picture)).blob());
        return `${picture.slice(5, picture.indexOf(";"))} ${width} x ${height}`;
      }),
    );
  }, question);
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Drop pictures" }).click();
  await (await chooser).setFiles(files);
  expect(await answer).toEqual(expected);
  await page.getByRole("dialog").waitFor({ state: "detached" });
});
