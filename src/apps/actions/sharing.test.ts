// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { call } from "../testing";

const sharing = {
  title: "Mate in <b>three</b>",
  text: { body: "Can you see it?" },
  image: "javascript:alert(1)",
  images: ["https://chess.example/board.png"],
  tags: ["chess"],
};
const tags = ["chess", "Chess"];
const images = ["https://chess.example/board.png"];

test("the page doesn't stand still for a text that nobody would read", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const load = vi.spyOn(app.nav.api, "load").mockResolvedValue({} as never);
  const long = "word ".repeat(100_000);
  const many = Array.from({ length: 1000 }, (_, place) => `tag${place}`);
  await call(app, "shareOnCorvella", { sharing: { title: long, text: { body: long }, tags: [long, ...many] } });
  expect(JSON.stringify(load.mock.calls).length).toBeLessThan(110_000);
  await expect(call(app, "ext", { ext: long })).rejects.toThrow("ext:max:50000");
});

test.each([
  ["share", { url: "https://chess.example/7" }, { url: "https://chess.example/7", canmakepost: true }],
  ["share", { url: "javascript:alert(1)" }, { withouturl: true }],
  ["share", { sharing }, { withouturl: true, sharing: { title: "Mate in three", images, tags } }],
  [
    "shareOnCorvella",
    { sharing, url: "https://chess.example/7" },
    { description: "Mate in three\nCan you see it?\n\nhttps://chess.example/7", images, tags, dontsave: true },
  ],
])("%s shows what an app hands on: %o", async (path, data, shown) => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const load = vi.spyOn(app.nav.api, "load").mockResolvedValue({} as never);
  await call(app, path, data);
  expect(load.mock.calls).toMatchObject([[{ inWnd: true, essenseData: shown }]]);
});
