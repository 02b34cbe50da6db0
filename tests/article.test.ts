/** Articles: written, kept, found again, published and read. */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { compact } from "../localnet/people/writing";
import { expectAccessible } from "./accessible";
import { atRest, holdRequests, openPage, smallPicture, takeProblems } from "./browser";
import { confirmSent, openNetwork, personCalled, postsOf, signInByForm } from "./network";

test("an article is kept while it is written, is back after a reload, and reads as it was written", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network, { over: `authorn?address=${personCalled("Nora Vance", network).address}` });
  await page.reload();
  await page.locator(".ce-paragraph", { hasText: "piece of lead" }).waitFor();

  await publish(page);
  // Its card shows before the chain has it
  await page.locator(".article-editor").waitFor({ state: "detached" });
  const card = page.locator(".feed article").filter({ hasText: "The comma that stopped a ferry" });
  await card.first().waitFor();
  await confirmSent(network);
  await card
    .getByRole("link", { name: /The comma that stopped a ferry/ })
    .first()
    .click();
  await page.locator(".article_body p", { hasText: "In 1894 a single piece" }).waitFor();
  // Nobody reads what is just fading
  await page.getByText("SUCCESS", { exact: true }).waitFor({ state: "detached" });
  await expectAccessible(page);
  expect(await page.locator(".article_body").count()).toBe(1);

  await page.getByRole("dialog").getByText("Post is waiting for").waitFor({ state: "detached" });
  // To be changed it stands there whole, and unchanged it isn't published again
  await page.getByRole("dialog").getByRole("button", { name: "More" }).first().click();
  await page.getByRole("menuitem", { name: "Edit post" }).click();
  await page.locator(".article-editor[aria-busy=false] .ce-paragraph", { hasText: "piece of lead" }).waitFor();
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  await page.getByText("No changes").waitFor();
  await write(page, " Nobody knew.", "piece of lead");
  await page.getByRole("button", { name: "Cancel" }).click();
  await page.getByText("Discard your changes to this article?").waitFor();
  await page.getByRole("button", { name: "No", exact: true }).click();
  await written(page, "Nobody knew.").waitFor();
  await network.close();
});

test("the field for tags moves no title that somebody is pressing", async () => {
  const network = await openNetwork("product");
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  const release = await holdRequests(page, /\/taginput-/);
  await page.goto(`${network.address}articlev`);
  await page.locator(".ce-paragraph").waitFor();
  const title = page.getByRole("textbox", { name: "Caption" });
  const before = await title.boundingBox();
  release();
  await page.locator(".article-editor .tag-input").waitFor();
  expect(await title.boundingBox()).toEqual(before);
  await network.close();
});

test("an article is written in one window at a time: each finds all that was written in the other, also in one that has slept or deleted it", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  await page.waitForURL(/art=/);
  // By itself, without a feed behind it
  const address = `${network.address}articlev?art=${new URL(page.url()).searchParams.get("art")}`;
  await page.keyboard.type(" Nobody knew.");
  await page.goBack();
  await page.locator(".article-editor").waitFor({ state: "detached" });
  // The editor's parts tell of the last letters half a second late
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain("Nobody knew.");
  await page.goto(address);
  await write(page, " Nora did.", "missing. Nobody knew.");

  const other = await page.context().newPage();
  await other.goto(address);
  await write(other, " So did Ines.", "Nora did.");
  await writeHere(page);
  const session = await page.context().newCDPSession(page);
  await write(page, " And Wren.", "So did Ines.");
  await session.send("Page.setWebLifecycleState", { state: "frozen" });
  await writeHere(other);
  await write(other, " And Ayla.", "And Wren.");
  await session.send("Page.setWebLifecycleState", { state: "active" });
  await writeHere(page);
  await write(page, " And Bram.", "And Ayla.");

  await writeHere(other);
  await other.getByRole("button", { name: "My Longreads" }).first().click();
  await other.getByRole("dialog", { name: "Drafts" }).getByRole("button", { name: /^More/ }).click();
  await other.getByRole("menuitem", { name: "Delete article Draft" }).click();
  await other.getByRole("button", { name: "Yes" }).click();
  await other.getByRole("dialog", { name: "Drafts" }).getByText("Empty").waitFor();
  await writeHere(page);
  await write(page, " All of them.", "And Bram.");
  await page.reload();
  await written(
    page,
    "missing. Nobody knew. Nora did. So did Ines. And Wren. And Ayla. And Bram. All of them.",
  ).waitFor();
  await network.close();
});

test("an article without tags stays, and a hint points at them for a moment", async () => {
  const network = await openNetwork("product");
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  await page.goto(`${network.address}articlev`);
  await page.locator(".article-editor[aria-busy=false]").waitFor();
  const hint = "[data-tags] > .plissingCnt";
  // A slow machine may look only after its two seconds
  const shown = page.evaluate((selector) => {
    const isThere = () => document.querySelector(selector)?.checkVisibility() === true;
    return new Promise<void>((resolve) => {
      new MutationObserver(() => isThere() && resolve()).observe(document.body, { childList: true, subtree: true });
    });
  }, hint);
  await Promise.all([shown, page.getByText("Please add tags to your long read").waitFor(), publish(page)]);
  await page.locator(hint).waitFor({ state: "detached" });
  await network.close();
});

test("what was changed in an article that is deleted meanwhile is a new one", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  await publish(page);
  await page.locator(".article-editor").waitFor({ state: "detached" });
  await confirmSent(network);
  const newest = () => postsOf("Nora Vance", network)[0];
  const address = `${network.address}post?s=${newest()?.txid}`;
  const open = async (at: Page, deed: string) => {
    await at.goto(address);
    await at.getByRole("button", { name: "More" }).first().click();
    await at.getByRole("menuitem", { name: deed }).click();
  };
  await open(page, "Edit post");
  await write(page, " Nobody knew.", "went missing.");

  const other = await page.context().newPage();
  await open(other, "Delete post");
  await other.getByRole("button", { name: "Yes" }).click();
  await confirmSent(network);
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByRole("button", { name: "Yes" }).click();
  await page.getByText("You can publish your version as a new one").waitFor();
  await publish(page);
  await page.locator(".article-editor").waitFor({ state: "detached" });
  expect(page.url()).toBe(address);
  await confirmSent(network);
  expect(decodeURIComponent(newest()?.m ?? "")).toContain("Nobody");
  await network.close();
});

test("who turns to another article at once leaves each its words and its pictures", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network, { isAlone: true });
  await page.keyboard.press("Enter");
  await page.locator(".ce-toolbar__plus").click();
  const search = page.locator(".ce-popover--opened input");
  await search.fill("row of");
  await search.press("Enter");
  // Until the clock is put forward
  await makePicturesSlow(page, 60_000);
  const pictures = ["a.png", "b.png", "c.png"].map(smallPicture);
  await page.locator(".article-part input[type=file]").setInputFiles(pictures);
  await page.locator(".article-top input[type=file]").setInputFiles(pictures.slice(0, 1));
  await page.evaluate(() => {
    for (let size = 2 ** 22; size >= 1; size /= 2)
      try {
        localStorage.setItem(`filler${size}`, "x".repeat(size));
      } catch {
        // A smaller one may fit
      }
  });
  await write(page, " Nobody knew.", "went missing.");
  await page.getByText("This device has no room left").waitFor();
  await page.getByRole("button", { name: "My Longreads" }).first().click();
  await page.getByRole("button", { name: "Create", exact: true }).click();
  const caption = page.getByRole("textbox", { name: "Caption", exact: true });
  await expect.poll(() => caption.inputValue()).toBe("");
  await page.evaluate(() => {
    for (const key of Object.keys(localStorage)) if (key.startsWith("filler")) localStorage.removeItem(key);
  });
  // What found no room is tried again after a while
  await page.clock.fastForward(60_000);
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain("Nobody knew.");
  expect(await page.locator(".article-top > img").count()).toBe(0);

  // Before the editor is ready
  await page.addInitScript(() => {
    window.requestIdleCallback = (work) =>
      Number(setTimeout(() => work({ didTimeout: true, timeRemaining: () => 0 }), 1000));
  });
  await page.goto(`${network.address}articlev`);
  await page.getByRole("button", { name: "go to last draft" }).click();
  await written(page, "went missing. Nobody knew.").waitFor();
  await expect.poll(() => page.locator("[data-editor] img").count()).toBe(3);
  await page.locator(".article-top > img").waitFor();
  expect(await caption.inputValue()).toBe("The comma that stopped a ferry");
  await network.close();
});

test("a picture that is dropped above the article becomes its cover; who drops something else hears why it doesn't", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  const top = page.locator(".article-top");
  const drop = (name: string, type: string, place = top) =>
    place.evaluate(
      async (el, about) => {
        const picture = await new Promise<Blob | null>((resolve) => document.createElement("canvas").toBlob(resolve));
        const dataTransfer = new DataTransfer();
        const bytes = about.type === "image/png" && picture ? picture : "Words";
        dataTransfer.items.add(new File([bytes], about.name, { type: about.type }));
        // Browsers open what nobody takes in place of the page
        const given = { dataTransfer, bubbles: true, cancelable: true };
        return ["dragover", "drop"].map((act) => el.dispatchEvent(new DragEvent(act, given)));
      },
      { name, type },
    );
  expect(await drop("notes.txt", "text/plain")).toEqual([false, false]);
  expect(await drop("missed.png", "image/png", page.getByRole("textbox", { name: "Caption" }))).toEqual([false, false]);
  await page.getByText("We can't read the picture notes.txt").waitFor();
  await drop("a.png", "image/png");
  await page.getByRole("dialog", { name: "Picture editor" }).getByRole("button", { name: "Done" }).click();
  await top.locator("img").waitFor();
  await network.close();
});

test("what a lying proxy calls one's own article brings only words into the editor", async () => {
  const network = await openNetwork("product");
  const text =
    "Words<form></form><style>* { contain: none }</style><iframe src='about:blank' style='position: fixed; inset: 0'></iframe>";
  const blocks = [
    ...["paragraph", "header", "quote"].map((type) => ({ type, data: { text, caption: text } })),
    // The editor reads earlier lists, too, which had their words elsewhere
    ...[text, { text, checked: false }, { content: [text], items: [] }].map((item) => ({
      type: "list",
      data: { style: "unordered", items: [item] },
    })),
    { type: "image", data: { file: { url: "data:image/png;base64,AA==" }, caption: text } },
  ];
  const page = await editPublished(network, blocks);
  await written(page, "Words").click();
  await page.locator(".ce-toolbar__plus").click();
  await page.locator(".ce-popover-item", { hasText: /^Link$/ }).click();
  // Any page can put such parts into the clipboard, too, and into what is dragged from it
  const hand = (act: "drop" | "paste", place: Locator) =>
    place.evaluate(
      (el, [type, parts]) => {
        const given = new DataTransfer();
        given.setData("application/x-editor-js", JSON.stringify(parts));
        const options = { clipboardData: given, dataTransfer: given, bubbles: true, cancelable: true };
        el.dispatchEvent(type === "drop" ? new DragEvent(type, options) : new ClipboardEvent(type, options));
      },
      [act, blocks.slice(-1).map(({ type: tool, data }) => ({ tool, data }))] as const,
    );
  await hand("drop", page.getByPlaceholder("Add link to external site"));
  await hand("paste", written(page, "Words"));
  await expect.poll(() => page.locator(".image-tool__caption", { hasText: "Words" }).count()).toBe(2);
  const foreign = page.locator(".article-editor").locator("form, iframe, style");
  expect(await foreign.count()).toBe(0);
  // Frames and styles that get past the cleaning go, too
  await written(page, "Words").evaluate((el, markup) => void (el.innerHTML = markup), text);
  expect(await foreign.evaluateAll((found) => found.map(({ localName }) => localName))).toEqual(["form"]);
  await network.close();
});

test("a part that only other editors know comes back with all others after they were deleted", async () => {
  const network = await openNetwork("product");
  const blocks = [
    { type: "paragraph", data: { text: "It says:" } },
    { type: "code", data: { code: "lead" } },
  ];
  const page = await editPublished(network, blocks);
  await written(page, "It says:").click();
  const parts = page.locator(".ce-block");
  const before = await parts.allTextContents();
  await page.keyboard.press("ControlOrMeta+a");
  await page.keyboard.press("ControlOrMeta+a");
  await page.keyboard.press("Backspace");
  await expect.poll(() => parts.allTextContents()).toEqual([""]);
  await page.keyboard.press("ControlOrMeta+z");
  await expect.poll(() => parts.allTextContents()).toEqual(before);
  await network.close();
});

test("from a published article no step back leads into an empty editor", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network, { isAlone: true });
  await publish(page);
  await page.waitForURL(/index/);
  await page.goBack();
  expect(page.url()).not.toContain("articlev");
  await network.close();
});

test("while an article is being published nobody writes it, and who waits gets the result", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  await makePicturesSlow(page);
  await pastePicture(page);
  const address = page.url();
  await holdRequests(page, "**/images/upload");
  await publish(page);
  await page.locator(".article-editor[aria-busy=true]").waitFor();
  // A window over it would be taken for the editor's own, and an empty page stay
  expect(await page.getByRole("button", { name: "My Longreads" }).first().isDisabled()).toBe(true);

  // The page goes before the article has gone: it is a draft, with its picture
  const other = await page.context().newPage();
  await other.goto(address);
  await other.getByText("This article is being published").waitFor();
  await page.close();
  await write(other, " Nobody knew.", "went missing.");
  await other.locator(".image-tool__image-picture").waitFor();

  // Who leaves while it is being published and comes back waits, too
  const release = await holdRequests(other, "**/images/upload");
  await publish(other);
  await other.locator(".article-editor[aria-busy=true]").waitFor();
  await other.getByRole("button", { name: "Close" }).click();
  await other.locator(".article-editor").waitFor({ state: "detached" });
  await other.getByRole("button", { name: "What's new?" }).click();
  await other.getByRole("button", { name: "Write an article" }).click();
  await other.getByRole("button", { name: "go to last draft" }).click();
  await other.getByText("This article is being published").waitFor();
  release();
  await other.getByText("This article is being published").waitFor({ state: "detached" });
  expect(await other.getByRole("textbox", { name: "Caption" }).inputValue()).toBe("");
  const nora = network.world.people.find(({ name }) => name === "Nora Vance")?.address ?? "";
  const findPosts = () => {
    network.world.chain.mine();
    const asked = [0, "", 100, "", [], [], [], [], [], "", nora, ""];
    const { data } = network.world.records.answer("getprofilefeed", asked) as { data: { contents: object[] } };
    return data.contents.map((post) => JSON.stringify(post)).filter((post) => post.includes("ferry"));
  };
  await expect.poll(findPosts).toEqual([expect.stringMatching(/Nobody.*knew.*images/)]);
  await network.close();
});

test("who has chosen a picture goes on with its caption", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network, { isAlone: true });
  await page.keyboard.press("Enter");
  await page.locator(".ce-toolbar__plus").click();
  const chooser = page.waitForEvent("filechooser");
  await page.locator(".ce-popover-item", { hasText: /^Image$/ }).click();
  await (await chooser).setFiles(smallPicture("a.png"));
  await page.locator(".image-tool__caption:focus").waitFor();
  await network.close();
});

test("a picture's frame and half an address are back after the page is killed, and that goes out only as a whole link", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network, { isAlone: true });
  await pastePicture(page);
  await page.locator(".image-tool__image-picture").click();
  await page.locator(".ce-toolbar__settings-btn").click();
  await page.locator(".ce-popover-item", { hasText: "With border" }).click();
  await page.reload();
  await page.locator(".article-editor[aria-busy=false] .image-tool--withBorder").waitFor();

  await page.locator(".ce-paragraph").last().click();
  await page.keyboard.press("End");
  await page.keyboard.press("Enter");
  await page.locator(".ce-toolbar__plus").click();
  await page.locator(".ce-popover-item", { hasText: "Link" }).click();
  const typed = "https://lead.example/?a=1&b=<2";
  await page.getByPlaceholder("Add link to external site").pressSequentially(typed);
  const again = await page.context().newPage();
  await page.close();
  await again.goto(page.url());
  const field = again.locator(".article-editor[aria-busy=false]").getByPlaceholder("Add link to external site");
  await expect.poll(() => field.inputValue()).toBe(typed);

  await publish(again);
  await again.locator(".toast", { hasText: "Add link to external site" }).waitFor();
  expect(await field.evaluate((el) => el === document.activeElement)).toBe(true);
  await again.keyboard.press("End");
  await again.keyboard.type("3");
  await again.keyboard.press("Enter");
  // The link takes its place, under the title of its page if that answers
  await field.waitFor({ state: "detached" });
  await again.keyboard.type("So it says");
  await written(again, "So it says").waitFor();
  await publish(again);
  await again.locator(".article-editor").waitFor({ state: "detached" });
  await again
    .getByRole("link", { name: /The comma that stopped a ferry/ })
    .first()
    .click();
  expect(await again.locator(".article_link_custom").innerText()).toContain(`${typed}3`);
  await network.close();
});

test("marked parts go with one key and come back with another, and Escape closes a menu before the window", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  const parts = () => page.locator(".ce-block").allTextContents();
  const lead = "In 1894 a single piece of lead went missing.";
  await page.keyboard.press("Enter");
  await page.keyboard.type("Nobody knew.");
  await page.getByRole("textbox", { name: "Caption" }).press("Enter");
  await page.keyboard.press("Shift+ArrowDown");
  await page.keyboard.press("Shift+ArrowDown");
  await expect.poll(() => page.locator(".ce-block--selected").count()).toBe(2);
  // What follows a pause is a step of its own, and a busy machine makes pauses
  await page.clock.setFixedTime(new Date());
  await page.keyboard.type("Ines did.");
  await expect.poll(parts).toEqual(["Ines did."]);
  await page.keyboard.press("ControlOrMeta+z");
  await expect.poll(parts).toEqual([lead, "Nobody knew."]);

  // Joined, and apart again
  const join = async () => {
    // What has just come back may be drawn once more, without the caret
    await written(page, "Nobody knew.").click();
    await page.keyboard.press("Home");
    await page.keyboard.press("Backspace");
    return atRest(parts);
  };
  await expect.poll(join).toEqual([`${lead}Nobody knew.`]);
  await page.keyboard.press("ControlOrMeta+z");
  await expect.poll(parts).toEqual([lead, "Nobody knew."]);

  await written(page, "Nobody knew.").click();
  await page.locator(".ce-toolbar__plus").click();
  await page.getByRole("option", { name: "Quote" }).waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("option", { name: "Quote" }).waitFor({ state: "hidden" });
  expect(await parts()).toEqual([lead, "Nobody knew."]);
  await page.keyboard.press("Escape");
  await page.locator(".article-editor").waitFor({ state: "detached" });
  await network.close();
});

test("Enter begins a new paragraph, however busy the page is", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  await page.evaluate(() => (window.requestIdleCallback = () => 0));
  for (const words of ["Nobody knew.", "Ines did."]) {
    await page.keyboard.press("Enter");
    await page.keyboard.type(words);
  }
  for (let letter = 0; letter < 4; letter += 1) await page.keyboard.press("ArrowLeft");
  await page.keyboard.press("Enter");
  const parts = () => page.locator(".ce-block").allTextContents();
  await expect.poll(parts).toEqual([expect.stringContaining("1894"), "Nobody knew.", "Ines ", "did."]);
  await network.close();
});

test("what is pasted from another page brings its lists and pictures along, or says that they can't be had", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  const { buffer: body } = smallPicture();
  await page.route("https://lead.example/*", (route) =>
    route.request().url().endsWith("open.png") ? route.fulfill({ body, contentType: "image/png" }) : route.abort(),
  );
  const paste = async (markup: string, typed = "") => {
    await page.keyboard.press("Enter");
    await page
      .locator(".ce-paragraph")
      .last()
      .evaluate(
        (el, [given, words]) => {
          const clipboardData = new DataTransfer();
          clipboardData.setData("text/html", given);
          el.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
          if (words) document.execCommand("insertText", false, words);
        },
        [markup, typed] as const,
      );
  };
  await paste(
    `<p>A table:</p><table><tr><td>lead</td><td>tin</td></tr></table><p>A picture:</p><img src="https://lead.example/open.png">`,
  );
  const picture = page.locator(".image-tool__image-picture");
  await expect.poll(() => picture.getAttribute("src")).toMatch(/^data:image/);
  await written(page, "lead tin").waitFor();
  // Whoever goes on writing does so behind it
  await page.locator(".ce-paragraph[data-empty=true]:focus").waitFor();
  await page.keyboard.type("Words below");
  await written(page, "Words below").waitFor();
  await paste(`<p>Another one:</p><img src="https://lead.example/closed.png">`);
  await page.getByText("We couldn't upload the picture").waitFor();
  await paste("<ul><li>Boots</li><li>Food<ol><li>Bread</li></ol></li><ul><li>Cheese</li></ul></ul><p>Good</p>");
  const items = page.locator(".cdx-list__item-content");
  await expect.poll(() => items.allTextContents()).toEqual(["Boots", "Food", "Bread", "Cheese"]);
  await expect.poll(() => page.evaluate(() => getSelection()?.focusOffset)).toBe("Good".length);
  await page.keyboard.type("bye");
  await written(page, "Goodbye").waitFor();
  // The line that is written stands above the article's size
  const end = async () => {
    const { y = 0, height = 0 } = (await written(page, "Goodbye").boundingBox()) ?? {};
    return y + height - ((await page.locator(".article-size").boundingBox())?.y ?? 0);
  };
  await expect.poll(end).toBeLessThan(0);
  // What is typed before the pasted words are there stands behind them
  await paste("<p>Salt</p><p>and pepper</p>", "At once");
  const last = async () => (await page.locator(".ce-block").allTextContents()).slice(-3);
  await expect.poll(last).toEqual(["Salt", "and pepper", "At once"]);
  // Whoever publishes before that waits for them
  await page.evaluate(() => (window.requestIdleCallback = (come) => window.setTimeout(come, 3000)));
  await paste("<p>Nobody knew,</p><p>but Ines did.</p>");
  await publish(page);
  const published = () => {
    network.world.chain.mine();
    return JSON.stringify(postsOf("Nora Vance", network));
  };
  await expect.poll(published).toMatch(/but.*Ines.*did/);
  takeProblems(page);
  await network.close();
});

function written(page: Page, words: string) {
  return page.locator(".article-editor[aria-busy=false] .ce-paragraph", { hasText: words });
}

async function write(page: Page, words: string, after: string): Promise<void> {
  await written(page, after).click();
  await page.keyboard.press("ControlOrMeta+End");
  await page.keyboard.type(words);
}

async function writeHere(page: Page): Promise<void> {
  await page.getByText("You have opened this article in another window").waitFor();
  await page.getByRole("button", { name: "Write here" }).click();
}

/** Opens the editor for an article of Nora Vance's that the chain has already. */
async function editPublished(network: Network, blocks: readonly object[]): Promise<Page> {
  const { world } = network;
  const txid = "a".repeat(64);
  const record = compact("en", { c: "Mine", m: { blocks }, s: { v: "a", version: 2 } });
  const author = personCalled("Nora Vance", network).address;
  world.records.file({ txid, tag: "article", record, author, time: world.clock(), burnt: 0, payments: new Map() }, 1);
  world.chain.mine();
  const page = await openPage("about:blank");
  await signInByForm(page, "Nora Vance", network);
  await page.goto(`${network.address}post?s=${txid}`);
  await page.getByRole("button", { name: "More" }).first().click();
  await page.getByRole("menuitem", { name: "Edit post" }).click();
  return page;
}

/** In a window over the feed or another page; or `isAlone` on a page, whose clock can be put forward. */
async function beginArticle(network: Network, { isAlone = false, over = "" } = {}): Promise<Page> {
  const page = await openPage("about:blank");
  if (isAlone) await page.clock.install();
  await page.goto(`${network.address}authorization`);
  const phrase = network.world.people.find(({ name }) => name === "Nora Vance")?.phrase ?? "";
  await page.getByLabel("Your Private Login Key").fill(phrase);
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  if (isAlone) {
    await page.waitForURL(/index/);
    await page.goto(`${network.address}articlev`);
  } else {
    const field = page.getByRole("button", { name: "What's new?" });
    await field.waitFor();
    if (over) await page.goto(network.address + over);
    await field.click();
    await page.getByRole("button", { name: "Write an article" }).click();
  }
  const tags = page.locator(".article-editor").getByRole("searchbox", { name: "Add topics or tags" });
  await tags.fill("letterpress");
  await tags.press("Enter");
  await page.locator(".article-editor").getByText("#letterpress", { exact: true }).waitFor();
  await page.getByRole("textbox", { name: "Caption" }).fill("The comma that stopped a ferry");
  await page.getByRole("textbox", { name: "Caption" }).press("Tab");
  await page.locator(".ce-paragraph").first().click();
  await page.keyboard.type("In 1894 a single piece of lead went missing.");
  await page.getByText("Draft saved").waitFor();
  return page;
}

/** As large photographs are. */
async function makePicturesSlow(page: Page, wait = 1000): Promise<void> {
  await page.evaluate((late) => {
    const post = Worker.prototype.postMessage as (...given: unknown[]) => void;
    Worker.prototype.postMessage = function (...given: unknown[]) {
      setTimeout(() => post.apply(this, given), late);
    };
  }, wait);
}

async function pastePicture(page: Page): Promise<void> {
  await page.keyboard.press("Enter");
  await page
    .locator(".ce-paragraph")
    .last()
    .evaluate(async (el) => {
      const picture = await new Promise<Blob | null>((resolve) => document.createElement("canvas").toBlob(resolve));
      const clipboardData = new DataTransfer();
      if (picture) clipboardData.items.add(new File([picture], "a.png", { type: "image/png" }));
      el.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
    });
}

async function publish(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Publish" }).click();
  await page.getByRole("button", { name: "Yes" }).click();
}
