/** Somebody's own films: their words, their posts, and what becomes of both when a server or the network says no. */
import { beforeEach, expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { takeProblems } from "./browser";
import { confirmSent, openNetwork } from "./network";
import { openAs } from "./signed-in";

let network: Network;

beforeEach(async () => {
  network = await openNetwork("samples");
  return () => network.close();
});

test("words that a server doesn't take stay in their window; a film is in the other list as long as it has a post", async () => {
  const { attic, video } = network.hosts;
  attic.fill("Nora Vance", 12);
  const page = await openAs("Nora Vance", network, "userpage?id=videoCabinet");
  const [waiting, posted] = ["Not posted", "Posted"].map((name) =>
    page.getByRole("list", { name, exact: true }).getByRole("listitem").filter({ hasText: "Low tide" }),
  );
  if (!waiting || !posted) throw new Error("There are two lists");
  // Two presses open one window
  await page.getByRole("button", { name: "Upload", exact: true }).dblclick();
  await page.getByText("Choose a video file").first().waitFor();
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });

  await page.getByRole("button", { name: "More for “Tide, from the roof, 9”" }).click();
  await page.getByRole("menuitem", { name: "Edit name and description" }).click();
  await page.getByLabel("Title").fill("Low tide");
  await page.getByRole("button", { name: "Cancel", exact: true }).click();
  await page.getByRole("button", { name: "No", exact: true }).click();
  const film = video.studio.videos.find(({ record }) => record.name === "Tide, from the roof, 9");
  video.faults.next(`api/v1/videos/${film?.record.uuid}`, { status: 500 });
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByRole("alert").filter({ hasText: "We couldn't save the change" }).waitFor();
  expect(await page.getByLabel("Title").inputValue()).toBe("Low tide");
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await waiting.waitFor();
  expect(film?.record.name).toBe("Low tide");

  const post = async () => {
    await waiting.getByRole("button", { name: "Post this video" }).click();
    const words = page.getByRole("textbox", { name: "What's new?" });
    await words.fill("The whole harbour in four minutes #river ");
    await page.getByRole("button", { name: "Post", exact: true }).click();
  };
  network.proxy.faults.next("sendrawtransactionwithmessage", { refuse: 29 });
  await post();
  await page.getByText("The network refused your post").waitFor();
  await waiting.waitFor();
  expect(await posted.count()).toBe(0);

  await page.getByRole("dialog").getByRole("button", { name: "Close" }).click();
  await post();
  await posted.waitFor();
  await expect.poll(() => network.proxy.requests.get("rpc/sendrawtransactionwithmessage")).toBe(2);
  network.world.chain.mine();
  await posted.getByRole("link", { name: "Posted" }).waitFor();
  expect(await waiting.count()).toBe(0);

  const offered = async () => {
    await posted.getByRole("button", { name: /^More for/ }).click();
    const items = await page.getByRole("menuitem").allInnerTexts();
    await page.keyboard.press("Escape");
    return items.filter((item) => item.endsWith("post"));
  };
  expect(await offered()).toEqual(["Edit post", "Delete post"]);
  await posted.getByRole("button", { name: /^More for/ }).click();
  await page.getByRole("menuitem", { name: "Edit post" }).click();
  await page.getByRole("textbox", { name: "What's new?" }).fill("The whole harbour in five minutes #river ");
  await page.getByRole("button", { name: "Save changes" }).click();
  // Until the chain has the change nothing else can be done to the post
  await posted.getByText("Being changed").waitFor();
  expect(await offered()).toEqual([]);
  await confirmSent(network);
  await posted.getByText("Being changed").waitFor({ state: "detached" });
  expect(await offered()).toEqual(["Edit post", "Delete post"]);
  takeProblems(page);
});

test("a picture that is dropped on its menu item, or on the film in a new post, becomes its preview", async () => {
  const { attic, video } = network.hosts;
  attic.fill("Nora Vance", 12);
  const page = await openAs("Nora Vance", network, "userpage?id=videoCabinet");
  const more = page.getByRole("button", { name: "More for “Tide, from the roof, 9”" });
  const dragged = (name: string, type: string) =>
    page.evaluateHandle(
      async (file) => {
        const canvas = new OffscreenCanvas(16 * file.name.length, 90);
        canvas.getContext("2d");
        const transfer = new DataTransfer();
        transfer.items.add(new File([await canvas.convertToBlob()], file.name, { type: file.type }));
        return transfer;
      },
      { name, type },
    );
  const drop = async (name: string, type: string) => {
    const dataTransfer = await dragged(name, type);
    await more.click();
    await page.getByRole("menuitem", { name: "Change the preview picture" }).dispatchEvent("drop", { dataTransfer });
    await page.getByRole("menu").waitFor({ state: "detached" });
  };
  await more.waitFor();
  const preview = () =>
    video.studio.videos.find(({ record }) => record.name === "Tide, from the roof, 9")?.record.previewPath;
  await drop("tide.txt", "text/plain");
  await page.getByText(/format/i).waitFor();
  await drop("tide.png", "image/png");
  const cut = async () => {
    const last = preview();
    await page.locator(".crop-box").waitFor();
    await page.getByRole("button", { name: "Done" }).click();
    await expect.poll(preview).not.toBe(last);
  };
  await cut();
  await page.getByRole("listitem").filter({ has: more }).getByRole("button", { name: "Post this video" }).click();
  const film = page.locator(".write-part[data-id=u] .write-removable");
  await film.dispatchEvent("drop", { dataTransfer: await dragged("low.png", "image/png") });
  await cut();
  expect(await page.locator(".write-post .thumb").count()).toBe(0);
});
