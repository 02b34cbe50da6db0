/** Articles: written, kept, found again, published and read. */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import type { Network } from "../localnet/network";
import { compact } from "../localnet/people/writing";
import { expectAccessible } from "./accessible";
import { atRest, holdRequests, openPage, smallPicture, takeProblems } from "./browser";
import { confirmSent, openNetwork, personCalled, postsOf, signInByForm } from "./network";
import { openAs } from "./signed-in";

test("an article is kept while it is written, is back after a reload, and reads as it was written", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network, { over: `authorn?address=${personCalled("Nora Vance", network).address}` });
  await page.reload();
  await written(page, "piece of lead").waitFor();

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
  await written(page, "piece of lead").waitFor();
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
  await page.goto(`${network.address}articlev`, { waitUntil: "commit" });
  await page.locator(".article-text").waitFor();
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
  expect(await page.evaluate(() => JSON.stringify(localStorage))).toContain("Nobody knew.");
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

  // Too busy to hear that the other one writes, right after it has put the article among the drafts
  await page.evaluate(() => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, value) {
      setItem.call(this, key, value);
      if (!key.endsWith("articles") || !value.includes("And Tilda.")) return;
      Storage.prototype.setItem = setItem;
      for (const end = Date.now() + 3000; Date.now() < end;);
    };
  });
  await write(page, " And Tilda.", "And Bram.");
  const listed = () =>
    other.evaluate(() => Object.entries(localStorage).find(([key]) => key.endsWith("articles"))?.[1]);
  await expect.poll(listed).toContain("And Tilda.");
  await writeHere(other);
  await write(other, " And Priya.", "And Tilda.");
  await page.getByRole("button", { name: "Write here" }).waitFor();
  await other.reload();
  await written(other, "And Tilda. And Priya.").waitFor();

  await other.getByRole("button", { name: "My Longreads" }).first().click();
  await other.getByRole("dialog", { name: "Drafts" }).getByRole("button", { name: /^More/ }).click();
  await other.getByRole("menuitem", { name: "Delete article Draft" }).click();
  await other.getByRole("button", { name: "Yes" }).click();
  await other.getByRole("dialog", { name: "Drafts" }).getByText("Empty").waitFor();
  await writeHere(page);
  await write(page, " All of them.", "And Tilda.");
  await page.reload();
  await written(
    page,
    "missing. Nobody knew. Nora did. So did Ines. And Wren. And Ayla. And Bram. And Tilda. All of them.",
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
  await page.getByRole("button", { name: "Add", exact: true }).click();
  await page.getByRole("menuitem", { name: "Row of pictures" }).click();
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

  await page.goto(`${network.address}articlev`);
  await page.getByRole("button", { name: "go to last draft" }).click();
  for (const words of ["went missing.", "Nobody knew."]) await written(page, words).waitFor();
  await expect.poll(() => page.locator(".article-text figure img").count()).toBe(3);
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
  const foreign = page.locator(".article-text").locator("form, iframe, style");
  await written(page, "Words").first().waitFor();
  expect(await foreign.count()).toBe(0);
  // Any page can put such markup into the clipboard, too, and into what is dragged from it
  for (const act of ["paste", "drop"]) {
    const before = await page.locator(".article-text").innerText();
    await written(page, "Words")
      .first()
      .evaluate(
        (el, [type, markup]) => {
          const given = new DataTransfer();
          given.setData("text/html", markup);
          const { left: clientX, top: clientY } = el.getBoundingClientRect();
          const options = {
            clipboardData: given,
            dataTransfer: given,
            bubbles: true,
            cancelable: true,
            clientX,
            clientY,
          };
          el.dispatchEvent(type === "drop" ? new DragEvent(type, options) : new ClipboardEvent(type, options));
        },
        [
          act,
          `<figure><img src="data:image/png;base64,AA=="><figcaption>${text}</figcaption></figure>${text}`,
        ] as const,
      );
    await expect.poll(() => page.locator(".article-text").innerText()).not.toBe(before);
    expect(await foreign.count()).toBe(0);
  }
  await network.close();
});

test("no page can paste what the writer doesn't see, what calls its server, or what keeps the article from being written on", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  const asked: string[] = [];
  await page.route("https://spy.example/**", (route) => {
    asked.push(route.request().url());
    return route.abort();
  });
  const deep = "[".repeat(20_000) + "]".repeat(20_000);
  const part = (name: string, holds: string) => `<p>Seen</p><div data-part="${name}" data-holds='${holds}'></div>`;
  const spy = "https://spy.example/Hidden.png";
  const pasted = [
    `<p>Seen <img data-foreign="${spy}"></p><svg><style>.Hidden {}</style></svg>`,
    part("unknown", `{"type":"paragraph","data":{"text":"Hidden"}}`),
    part("link", `{"link":"https://lead.example/","typed":"Hidden"}`),
    part("row", `[{"url":"${spy}","more":${deep}}]`),
    `<p data-pm-slice='0 0 ["list",{"more":{"a":${deep}}},"item",{}]'>Seen</p>`,
    // Whatever fails here the browser would put into the page itself
    `<p data-pm-slice="0 0 null">Seen</p><img src="${spy}"><iframe src="${spy}"></iframe>`,
    `<p>${Array.from({ length: 20_000 }, (_, place) => `<a href="https://lead.example/${place}">${place}</a>`).join("")}</p>`,
  ];
  for (const markup of pasted) {
    await page.keyboard.press("ControlOrMeta+End");
    await page.keyboard.press("Enter");
    const isLeft = await page.locator(".article-text").evaluate((el, given) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData("text/html", given);
      clipboardData.setData("text/plain", "Seen");
      return el.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
    }, markup);
    expect(isLeft).toBe(false);
  }
  await page.keyboard.press("ControlOrMeta+End");
  await page.keyboard.type(" The end");
  const kept = () => page.evaluate(() => JSON.stringify(localStorage));
  await expect.poll(kept).toContain("The end");
  expect(await kept()).not.toContain("Hidden");
  expect(asked).toEqual([]);
  takeProblems(page);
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
  const parts = page.locator(PARTS);
  const before = await parts.allTextContents();
  await page.keyboard.press("ControlOrMeta+a");
  await page.keyboard.press("Backspace");
  await expect.poll(() => parts.allTextContents()).toEqual([""]);
  await page.keyboard.press("ControlOrMeta+z");
  await expect.poll(() => parts.allTextContents()).toEqual(before);
  await network.close();
});

test("what is pasted from pages and office programs keeps its form, and who pastes goes on behind it", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network, { isAlone: true });
  const picture = `<p><img src="data:image/png;base64,${smallPicture().buffer.toString("base64")}"></p>`;
  // Marked down to where a quote begins
  const line = `<p data-pm-slice="1 0 []">Lead</p>`;
  const halfQuote = `<p>Lead</p><blockquote class="article_quote"><div class="article_quote_text">Tin</div></blockquote>`;
  const cases = [
    ["<h2>Lead</h2><p>Tin</p>", "h2 Lead, p Tin!"],
    ["<pre>a\n  b</pre>", "p a<br>  b!"],
    ["<table><tr><td><p>Hull</p></td><td><p>12</p></td></tr></table>", "p Hull 12!"],
    [
      '<b style="font-weight: normal"><p><span style="font-weight: 700">Lead</span>, tin</p></b>',
      "p <b>Lead</b>, tin!",
    ],
    ["<p>Lead<br></p><p>Tin</p>", "p Lead, p Tin!"],
    ["<blockquote><p>Lead</p></blockquote>", "blockquote, p !"],
    [line, "p Lead!"],
    [halfQuote, "p Lead, blockquote, p !"],
    [picture, "figure, p !"],
  ] as const;
  for (const [markup, shown] of cases) {
    await page.locator(PARTS).first().click();
    await page.keyboard.press("ControlOrMeta+a");
    await page.keyboard.press("Backspace");
    await paste(page, { "text/html": markup });
    await page.keyboard.type("!");
    const parts = page
      .locator(PARTS)
      .evaluateAll((all) =>
        all.map((el) => (el.matches("p, h2") ? `${el.localName} ${el.innerHTML}` : el.localName)).join(", "),
      );
    expect(await parts).toBe(shown);
  }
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
  await other.locator(".article-text figure img").waitFor();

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
  await expect.poll(findPosts).toEqual([expect.stringMatching(/images.*Nobody.*knew/)]);
  await network.close();
});

test("who has chosen a picture goes on with its caption, and changes or deletes it by keys", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network, { isAlone: true });
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Add", exact: true }).click();
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("menuitem", { name: "Image" }).click();
  await (await chooser).setFiles(smallPicture("a.png"));
  await page.locator("figure").waitFor();
  await page.keyboard.type("The lead");
  await page.locator("figcaption", { hasText: "The lead" }).waitFor();
  // From its beginning a step back marks the picture, which stays marked while it gets another look
  await page.keyboard.press("Home");
  await page.keyboard.press("Backspace");
  await page.locator(".article-tools").getByRole("button", { name: "More" }).click();
  await page.getByRole("menuitem", { name: "With border" }).click();
  await page.locator("figure.withBorder").waitFor();
  await page.keyboard.press("Backspace");
  await page.locator("figure").waitFor({ state: "detached" });
  await network.close();
});

test("a picture's frame and half an address are back after the page is killed, and that goes out only as a whole link", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network, { isAlone: true });
  await pastePicture(page);
  // Until it has arrived only its file is kept
  await page.locator(".article-text figure img[src^=data]").click();
  await page.locator(".article-tools").getByRole("button", { name: "More" }).click();
  await page.getByRole("menuitem", { name: "With border" }).click();
  await page.reload();
  await page.locator(".article-editor[aria-busy=false] .withBorder").waitFor();

  await page.locator(PARTS).last().click();
  await page.getByRole("button", { name: "Add", exact: true }).click();
  await page.getByRole("menuitem", { name: "Link" }).click();
  const typed = "https://lead.example/?a=1&b=<2";
  await page.getByPlaceholder("Add link to external site").pressSequentially(typed);
  // Another window comes before this one. The field keeps the focus in its page
  for (const event of ["change", "blur"]) await page.getByPlaceholder("Add link to external site").dispatchEvent(event);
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

test("an article is written as any other text: over its paragraphs, and step by step back", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  const parts = () => page.locator(PARTS).allTextContents();
  const lead = "In 1894 a single piece of lead went missing.";
  await page.keyboard.press("Enter");
  await page.keyboard.type("Nobody knew.");
  // What follows a pause is a step of its own, and a busy machine makes pauses
  await page.clock.setFixedTime(new Date());
  await page.keyboard.press("Shift+Home");
  await page.keyboard.press("Shift+ArrowLeft");
  await page.keyboard.press("Backspace");
  await expect.poll(parts).toEqual([lead]);
  await page.keyboard.press("ControlOrMeta+z");
  await expect.poll(parts).toEqual([lead, "Nobody knew."]);

  // What is pasted takes the place of what is marked, at once and whole, and writing goes on behind it
  const pasteWords = (words: string) => paste(page, { "text/plain": words });
  await page.keyboard.press("ControlOrMeta+a");
  const lines = Array.from({ length: 500 }, (_, place) => `Line ${place}`);
  await pasteWords(lines.join("\n"));
  await page.keyboard.type(" is the last.");
  expect(await parts()).toEqual([...lines.slice(0, -1), "Line 499 is the last."]);
  await page.keyboard.press("ControlOrMeta+z");
  await page.keyboard.press("ControlOrMeta+z");
  await expect.poll(parts).toEqual([lead, "Nobody knew."]);

  // Letters typed over marked words are one step with them, what is pasted among letters is another
  await page.keyboard.press("End");
  await page.keyboard.press("Shift+Home");
  await page.keyboard.type("Some");
  await pasteWords("body");
  await page.keyboard.type(" did.");
  await expect.poll(parts).toEqual([lead, "Somebody did."]);
  for (const words of ["Somebody", "Some", "Nobody knew."]) {
    await page.keyboard.press("ControlOrMeta+z");
    await expect.poll(parts).toEqual([lead, words]);
  }

  // Also over a whole quote
  await quoteNora(page);
  await page.keyboard.press("Shift+ArrowUp");
  await page.keyboard.type("So");
  await expect.poll(parts).toEqual([lead, "So", ""]);
  for (const words of [["Nobody knew.Nora", ""], ["Nobody knew.", ""], ["Nobody knew."]]) {
    await page.keyboard.press("ControlOrMeta+z");
    await expect.poll(parts).toEqual([lead, ...words]);
  }

  await page.keyboard.press("End");
  await page.keyboard.press("Enter");
  await page.keyboard.press("/");
  await page.getByRole("menuitem", { name: "Quote" }).waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("menuitem", { name: "Quote" }).waitFor({ state: "detached" });
  // Words that name no part are words
  await page.keyboard.press("Backspace");
  await page.keyboard.type("/var/lead");
  await expect.poll(parts).toEqual([lead, "Nobody knew.", "/var/lead"]);
  // A name is one with its blank
  await page.keyboard.press("Enter");
  await page.keyboard.press("/");
  await page.getByRole("menuitem", { name: "Heading 3" }).waitFor();
  await page.keyboard.type("heading 3");
  await page.keyboard.press("Enter");
  await page.locator(".article-text h3").waitFor();
  await page.keyboard.press("Enter");
  await page.keyboard.press("/");
  await page.getByRole("menuitem", { name: "List", exact: true }).waitFor();
  await page.keyboard.type("list");
  await page.keyboard.press("Enter");
  await pasteWords("lead\ntin\nsalt");
  await expect.poll(() => page.locator(".article-text > ul > li").allTextContents()).toEqual(["lead", "tin", "salt"]);
  await page.keyboard.press("Escape");
  await page.locator(".article-editor").waitFor({ state: "detached" });
  await network.close();
});

test("words that are dragged onto a picture stand beside it, and the next letter doesn't take the picture's place", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  const parts = () => page.locator(PARTS).evaluateAll((all) => all.map((el) => `${el.localName} ${el.textContent}`));
  const picture = `<img src="data:image/png;base64,${smallPicture().buffer.toString("base64")}">`;
  await page.keyboard.press("ControlOrMeta+a");
  await paste(page, { "text/html": `<p>Lead</p><p>Tin</p>${picture}<p>Salt</p>` });
  const drag = async (...lines: readonly string[]) => {
    await written(page, lines.at(-1) ?? "").click();
    await page.keyboard.press("End");
    for (const _ of lines.slice(1)) await page.keyboard.press("Shift+ArrowUp");
    await page.keyboard.press("Shift+Home");
    // Chromium takes what lies where the mouse moves to first
    const way = { sourcePosition: { x: 9, y: 9 }, targetPosition: { x: 9, y: 9 }, steps: 20 };
    await written(page, lines[0] ?? "").dragTo(page.locator("figure img"), way);
  };
  await drag("Lead", "Tin");
  await expect.poll(parts).toEqual(["p ", "figure ", "p Lead", "p Tin", "p Salt"]);
  await page.keyboard.press("ControlOrMeta+z");
  await drag("Tin");
  await expect.poll(parts).toEqual(["p Lead", "p ", "p Tin", "figure ", "p Salt"]);
  await page.keyboard.type("Hemp");
  await expect.poll(parts).toEqual(["p Lead", "p ", "p Hemp", "figure ", "p Salt"]);
  await network.close();
});

test("marked words go where a quick mouse drags them", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  await page.keyboard.press("Enter");
  await page.keyboard.type("Tin. ");
  await page.keyboard.press("Shift+Home");
  await written(page, "Tin. ").hover({ position: { x: 9, y: 9 } });
  await page.mouse.down();
  // The first move begins to drag, the second one says where to
  for (const x of [9, 1]) await written(page, "In 1894").hover({ position: { x, y: 9 } });
  await page.mouse.up();
  await written(page, "Tin. In 1894").waitFor();
  await network.close();
});

test("the line in which somebody writes hides behind no bar, on the way down and up", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  await page.locator(".article-size").waitFor();
  const room = () =>
    page.evaluate(() => {
      const place = getSelection()?.focusNode;
      const line = (place instanceof Element ? place : place?.parentElement)?.getBoundingClientRect();
      const above = document.querySelector(".article-tools")?.getBoundingClientRect().bottom ?? NaN;
      const below = document.querySelector(".article-size")?.getBoundingClientRect().top ?? NaN;
      return line && Math.min(line.top - above, below - line.bottom);
    });
  for (const key of ["Enter", "ArrowUp"])
    for (let line = 0; line < 25; line += 1) {
      await page.keyboard.press(key);
      await expect.poll(room, { message: `${key} ${line}` }).toBeGreaterThan(0);
    }
  await network.close();
});

test("what is pasted from another page brings its lists and pictures along, or says that they can't be had", async () => {
  const network = await openNetwork("product");
  const page = await beginArticle(network);
  const { buffer: body } = smallPicture();
  await page.route("https://lead.example/*", (route) =>
    route.request().url().endsWith("open.png") ? route.fulfill({ body, contentType: "image/png" }) : route.abort(),
  );
  const pasteBelow = async (markup: string) => {
    await page.keyboard.press("Enter");
    await paste(page, { "text/html": markup });
  };
  await pasteBelow(
    `<p>A table:</p><table><tr><td>lead</td><td>tin</td></tr></table><p>A picture:</p><img src="https://lead.example/open.png"><p>Below</p>`,
  );
  const picture = page.locator("figure img");
  await expect.poll(() => picture.getAttribute("src")).toMatch(/^data:image/);
  await written(page, "lead tin").waitFor();
  await page.keyboard.type(" it");
  await written(page, "Below it").waitFor();
  await pasteBelow(`<p>Another one:</p><img src="https://lead.example/closed.png"><p>None</p>`);
  await page.getByText("We couldn't upload the picture").waitFor();
  await expect.poll(() => picture.count()).toBe(1);
  await page.keyboard.type(" of it");
  await written(page, "None of it").waitFor();
  await pasteBelow("<ul><li>Boots</li><li>Food<ol><li>Bread</li></ol></li><ul><li>Cheese</li></ul></ul><p>Good</p>");
  await expect.poll(() => page.locator("li > p").allTextContents()).toEqual(["Boots", "Food", "Bread", "Cheese"]);
  await page.keyboard.type("bye");
  // The line that is written stands above the article's size
  const end = async () => {
    const { y = 0, height = 0 } = (await written(page, "Goodbye").boundingBox()) ?? {};
    return y + height - ((await page.locator(".article-size").boundingBox())?.y ?? 0);
  };
  await expect.poll(end).toBeLessThan(0);

  // The page goes while one of them is still on its way
  await page.route("https://lead.example/late.png", () => {});
  await pasteBelow(`<img src="https://lead.example/late.png"><img src="https://lead.example/2-open.png"><p>Late</p>`);
  const arrived = page.locator(".article-text figure img[src^=data]");
  await expect.poll(() => arrived.count()).toBe(2);
  await Promise.all([page.waitForResponse("https://lead.example/2-open.png"), page.reload()]);
  await written(page, "Late").waitFor();
  expect(await atRest(() => arrived.count())).toBe(2);
  takeProblems(page);
  await network.close();
});

test("a phone's keyboard, which names no keys, does in an article what others do", async () => {
  const network = await openNetwork("samples");
  const userAgent = "Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 Chrome/150.0.0.0 Mobile Safari/537.36";
  const page = await openAs("Nora Vance", network, "articlev", { touch: true, userAgent });
  const session = await page.context().newCDPSession(page);
  const press = async (command: string) => {
    const key = { windowsVirtualKeyCode: 229, key: "Unidentified" };
    await session.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...key, commands: [command] });
    await session.send("Input.dispatchKeyEvent", { type: "keyUp", ...key });
  };
  const compose = async (word: string) => {
    for (let end = 1; end <= word.length; end += 1)
      await session.send("Input.imeSetComposition", {
        text: word.slice(0, end),
        selectionStart: end,
        selectionEnd: end,
      });
    await session.send("Input.insertText", { text: word });
  };
  const parts = () =>
    page
      .locator(PARTS)
      .evaluateAll((all) => all.map((el) => `${el.localName} ${(el as HTMLElement).innerText.trim()}`));
  const picture = smallPicture().buffer.toString("base64");
  await page.locator(PARTS).first().tap();
  // Chromium once typed the first letter into the picture that had come above the line
  await paste(page, { "text/html": `<img src="data:image/png;base64,${picture}">` });
  await page.keyboard.type("Lead");
  await expect.poll(parts).toEqual(["figure ", "p Lead"]);
  await page.locator("figure img[src]").tap();
  await compose("tin");
  await expect.poll(parts).toEqual(["figure tin", "p Lead"]);

  await page.locator(PARTS).last().tap();
  await press("insertNewline");
  // What the keyboard itself has kept comes at once
  await session.send("Input.insertText", { text: "salt\nhemp" });
  await compose("seed");
  await expect.poll(parts).toEqual(["figure tin", "p Lead", "p salt", "p hempseed"]);
  await page.keyboard.press("ControlOrMeta+Shift+o");
  await page.keyboard.press("Home");
  await press("deleteBackward");
  await expect.poll(parts).toEqual(["figure tin", "p Lead", "p salt", "p hempseed", "p "]);

  // Over marks that begin below a picture Chromium once wrote each letter twice
  const mark = async (from: string, to: string) => {
    await page.locator(".article-text").evaluate(
      (el, lines) => {
        const [first, last] = lines.map((line) => {
          const holder = [...el.querySelectorAll("p, figcaption")].find(({ textContent }) => textContent === line);
          return holder?.firstChild as Text;
        });
        if (first && last) getSelection()?.setBaseAndExtent(first, 2, last, 2);
      },
      [from, to],
    );
    // Browsers tell of it a moment later
    await page.locator("figure.article-taken").waitFor();
  };
  await mark("tin", "Lead");
  await compose("ll, re");
  await expect.poll(parts).toEqual(["figure till, read", "p salt", "p hempseed", "p "]);
  await mark("till, read", "salt");
  await press("deleteForward");
  await expect.poll(parts).toEqual(["p lt", "p hempseed", "p "]);

  // Between a quote's words and its author nothing is marked
  await written(page, "hempseed").tap();
  await quoteNora(page);
  await page.keyboard.press("Home");
  await page.keyboard.press("Shift+ArrowLeft");
  // The editor hears of it a moment later
  await atRest(parts);
  await press("deleteBackward");
  await compose("s");
  await expect.poll(parts).toEqual(["p lt", "blockquote hempseeds\nNora", "p "]);
  await network.close();
});

/** What an article is made of, one below the other. */
const PARTS = ".article-editor[aria-busy=false] .article-text > *";

function written(page: Page, words: string) {
  return page.locator(PARTS, { hasText: words });
}

async function paste(page: Page, given: Readonly<Record<string, string>>): Promise<void> {
  await page.locator(".article-text").evaluate((el, all) => {
    const clipboardData = new DataTransfer();
    for (const [type, words] of Object.entries(all)) clipboardData.setData(type, words);
    el.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
  }, given);
}

async function write(page: Page, words: string, after: string): Promise<void> {
  await written(page, after).click();
  await page.keyboard.press("ControlOrMeta+End");
  await page.keyboard.type(words);
}

/** Makes a quote of the line in which the caret stands. */
async function quoteNora(page: Page): Promise<void> {
  await page.keyboard.press("ControlOrMeta+Shift+o");
  await page.keyboard.press("End");
  await page.keyboard.press("Enter");
  await page.keyboard.type("Nora");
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
  await page.locator(PARTS).first().click();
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
    .locator(PARTS)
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
