// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { call } from "../calling";

const sharing = {
  title: "Mate in <b>three</b>",
  text: { body: "Can you see it?" },
  image: "javascript:alert(1)",
  images: ["https://chess.example/board.png"],
  tags: ["chess"],
};
const tags = ["chess", "Chess"];
const images = ["https://chess.example/board.png"];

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
