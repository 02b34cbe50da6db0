/** Signing in as a person does it, and what stays of the secret on the way: nothing that anybody could read. */
import { encodeQR } from "qr";
import type { Page } from "playwright-core";
import { beforeEach, expect, onTestFinished, test } from "vitest";
import type { Network } from "../localnet/network";
import { expectAccessible } from "./accessible";
import { changeAnswers, openPage, takeProblems } from "./browser";
import { openNetwork, postsOf } from "./network";
import { openAs } from "./signed-in";

let network: Network;
let phrase: string;
let address: string;
let digits: string;

beforeEach(async () => {
  network = await openNetwork("product");
  const nora = network.world.people.find(({ name }) => name === "Nora Vance");
  if (!nora?.phrase) throw new Error("Nora lives here and has a phrase");
  ({ phrase, address } = nora);
  digits = Buffer.from(nora.privateKey).toString("hex");
  // After the pages: one that still stands would report the end of its connection
  return () => network.close();
});

const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key);
const isSignedIn = async (page: Page) => {
  await page.goto(`${network.address}authorization`);
  await page.getByRole("heading").first().waitFor();
  return (await page.getByLabel("Your Private Login Key").count()) === 0;
};

async function openSignIn(options: Parameters<typeof openPage>[1] = {}): Promise<Page> {
  const page = await openPage(`${network.address}authorization`, options);
  await page.getByLabel("Your Private Login Key").waitFor();
  return page;
}

async function signIn(page: Page, secret: string): Promise<void> {
  await page.getByLabel("Your Private Login Key").fill(secret);
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.getByLabel("Your Private Login Key").waitFor({ state: "detached" });
}

test.each([{ touch: false }, { touch: true, theme: "black" }] as const)(
  "the screen is fit for all: %o",
  async (look) => {
    const page = await openSignIn(look);
    await expectAccessible(page);
  },
);

test("with the phrase people stay signed in, also in a second window, until one of them signs out", async () => {
  const page = await openSignIn();
  // As people write words on paper, and phones the first one. Copied ones may have an invisible mark
  const typed = phrase.replace(/^\w/, (letter) => letter.toUpperCase()).replace(" ", "\u200B  2. ");
  await signIn(page, `  1. ${typed.replace(/ (?=\w+$)/, "\t")} `);
  expect(await stored(page, "useraddress")).toBe(address);
  await expect.poll(() => stored(page, "mnemonic")).toMatch(/^v2:/);
  const other = await page.context().newPage();
  expect([await isSignedIn(page), await isSignedIn(other)]).toEqual([true, true]);

  // As signing out leaves the device
  await other.evaluate(() => {
    localStorage.setItem("mnemonic", "");
    localStorage.setItem("useraddress", "");
  });
  await expect.poll(() => isSignedIn(page)).toBe(false);
});

test("a question that one account was asked is not answered by the next", async () => {
  const samples = await openNetwork("samples");
  onTestFinished(() => samples.close());
  const page = await openPage(samples.address);
  await page.getByRole("heading", { name: "Feed" }).waitFor();
  await page.evaluate((secret) => window.app.user.signin(secret), phrase);
  await page.evaluate(() => {
    const { widgets, nav } = window.app;
    Object.assign(window, {
      asked: Promise.all([widgets.ask("Send 5 ZELT?"), nav.api.ask("wallet", { api: true, action: "send" })]),
    });
  });
  await page.getByText("Send 5 ZELT?").waitFor();
  const other = await page.context().newPage();
  await other.goto(`${samples.address}config.js`);
  await other.evaluate(() => {
    localStorage.setItem("mnemonic", "");
    localStorage.setItem("useraddress", "");
  });
  const answers = () => page.evaluate(() => (window as unknown as { asked: Promise<unknown> }).asked);
  expect(await answers()).toEqual([false, undefined]);
  await page.getByText("Send 5 ZELT?").waitFor({ state: "detached" });
});

test.each(["key", "code", "file"])("the %s opens the same account", async (kind) => {
  const page = await openSignIn();
  const input = page.locator("input[type=file]");
  if (kind === "key") await signIn(page, digits);
  if (kind === "file")
    await input.setInputFiles({ name: "key.txt", mimeType: "text/plain", buffer: Buffer.from(`x/${phrase}/y`) });
  if (kind === "code") {
    const picture = await page.evaluate(
      async (svg) => {
        const image = new Image(600, 600);
        image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
        await image.decode();
        const canvas = document.createElement("canvas");
        canvas.width = canvas.height = 600;
        canvas.getContext("2d")?.drawImage(image, 0, 0, 600, 600);
        return canvas.toDataURL("image/png").split(",")[1] ?? "";
      },
      encodeQR(phrase, "svg"),
    );
    await input.setInputFiles({ name: "key.png", mimeType: "image/png", buffer: Buffer.from(picture, "base64") });
  }
  await page.getByLabel("Your Private Login Key").waitFor({ state: "detached" });
  expect(await stored(page, "useraddress")).toBe(address);
});

test("browsers keep the words of each account under a name of its own", async () => {
  const page = await openSignIn();
  const names = new Set<string>();
  for (const words of [phrase, "wear craft general traffic", phrase]) {
    await page.getByLabel("Your Private Login Key").fill(words);
    names.add(await page.locator("form [autocomplete=username]").inputValue());
  }
  expect(names.size).toBe(2);
  // Else the name of nothing would stand beside what somebody then chooses from the browser's list
  await page.getByLabel("Your Private Login Key").fill("");
  expect(await page.locator("form [autocomplete=username]").inputValue()).toBe("");
});

test("on the test network the same phrase opens an address of that network", async () => {
  const page = await openPage("about:blank");
  const flag = "vuvuzivorarav = true; project_config.servers = { test: project_config.servers.production };";
  await changeAnswers(page, "**/config.js", (script) => `${script}\n${flag}`);
  await page.goto(`${network.address}authorization`);
  await signIn(page, phrase);
  expect(await stored(page, "useraddress")).toMatch(/^T/);
});

test("a wrong phrase says so and destroys nothing", async () => {
  const page = await openSignIn();
  const wrong = phrase.split(" ").toReversed().join(" ");
  await page.getByLabel("Your Private Login Key").fill(wrong);
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.getByText("This private key is not valid").waitFor();
  const field = page.getByLabel("Your Private Login Key");
  expect(await field.inputValue()).toBe(wrong);
  // Stays, also after a press elsewhere, until somebody types
  await expectAccessible(page);
  await page.getByText("This private key is not valid").click();
  await field.press("End");
  await field.press("x");
  await page.getByText("This private key is not valid").waitFor({ state: "detached" });
  await field.fill(phrase.replace(/ .*? /, " rivver "));
  await field.press("Enter");
  await page.getByText("“rivver” isn't one of the words").waitFor();
  await page
    .locator("input[type=file]")
    .setInputFiles({ name: "key.txt", mimeType: "text/plain", buffer: Buffer.from("nothing") });
  await page.getByText("File doesn't contain a valid private key").waitFor();
});

test("without a connection the page says so, and a second try signs in", async () => {
  const page = await openSignIn();
  await page.context().setOffline(true);
  await page.getByLabel("Your Private Login Key").fill(phrase);
  await page.getByRole("button", { name: "Sign In", exact: true }).click();
  await page.locator("#secret-error").getByText("We can't reach the network").waitFor();
  await page.context().setOffline(false);
  await signIn(page, phrase);
  takeProblems(page);
});

test("an account that was chosen without a network is known as soon as that is back", async () => {
  const samples = await openNetwork("samples");
  onTestFinished(() => samples.close());
  const page = await openAs("Marta Lindqvist", samples, "index");
  await page.getByRole("button", { name: "Profile: Marta Lindqvist" }).waitFor();
  await page.context().setOffline(true);
  await page.evaluate(async (secret) => {
    await window.app.user.signin(secret);
    await window.app.reload({ current: true });
  }, digits);
  expect(await page.evaluate(() => window.app.user.validate())).toBe(false);
  await page.context().setOffline(false);
  await page.getByRole("button", { name: "Profile: Nora Vance" }).waitFor();
  await page.getByText("200.00").first().waitFor();
  takeProblems(page);
});

test("the secret appears in no request, address, log line, attribute or stored text", async () => {
  const seen: string[] = [];
  const page = await openSignIn();
  page.on("request", (request) => seen.push(request.url(), request.postData() ?? ""));
  page.on("console", (message) => seen.push(message.text()));
  page.on("framenavigated", (frame) => seen.push(frame.url()));
  page.on("websocket", (socket) => socket.on("framesent", ({ payload }) => seen.push(String(payload))));
  await signIn(page, phrase);
  await expect.poll(() => stored(page, "mnemonic")).toMatch(/^v2:/);
  await page.reload();
  await page.getByRole("heading").first().waitFor();
  const texts = await page.evaluate(() => [
    JSON.stringify([localStorage, sessionStorage]),
    document.documentElement.outerHTML,
  ]);
  seen.push(...texts);
  const words = phrase.split(" ");
  for (const text of seen) {
    expect(text).not.toContain(`${words[0]} ${words[1]}`);
    expect(text.toLowerCase()).not.toContain(digits);
  }
  expect(seen.some((text) => text.includes(address))).toBe(true);
});

test("what an older version kept opens once and is kept anew", async () => {
  const page = await openSignIn();
  await signIn(page, phrase);
  await expect.poll(() => stored(page, "mnemonic")).toMatch(/^v2:/);
  const before = await stored(page, "mnemonic");
  await page.evaluate(async (secret) => {
    const text = (bytes: ArrayBuffer | Uint8Array) =>
      Array.from(new Uint8Array(bytes), (byte) => byte.toString(16).padStart(2, "0")).join("");
    const encoder = new TextEncoder();
    const name = text(encoder.encode("quietharborlamp"));
    const base = await crypto.subtle.importKey("raw", encoder.encode(name), "PBKDF2", false, ["deriveBits"]);
    const salt = encoder.encode("vombix");
    const bits = await crypto.subtle.deriveBits({ name: "PBKDF2", hash: "SHA-1", salt, iterations: 1 }, base, 128);
    const key = await crypto.subtle.importKey("raw", encoder.encode(text(bits)), "AES-CBC", false, ["encrypt"]);
    const iv = Uint8Array.of(151, 7, 96, 143, 58, 170, 11, 182, 89, 64, 117, 45, 198, 6, 139, 77);
    localStorage.setItem(
      "mnemonic",
      text(await crypto.subtle.encrypt({ name: "AES-CBC", iv }, key, encoder.encode(secret))),
    );
  }, phrase);
  expect(await isSignedIn(page)).toBe(true);
  await expect.poll(() => stored(page, "mnemonic")).toMatch(/^v2:/);
  expect(await stored(page, "mnemonic")).not.toBe(before);
});

test("services that fail or never answer don't keep the first screen from anybody", async () => {
  const page = await openSignIn();
  await signIn(page, phrase);
  await page.evaluate(() => indexedDB.deleteDatabase("records"));
  network.proxy.faults.next("getuserstate", { refuse: -32_601 }, 9);
  network.proxy.faults.next("getuserprofile", { late: 60_000 }, 9);
  await page.clock.install();
  const asked = page.waitForRequest(/getuserprofile/);
  await page.goto(network.address);
  await asked;
  await page.clock.runFor(8000);
  await page.getByRole("heading").first().waitFor();
});

test("a member lands at home although the proxy has had trouble of its own", async () => {
  const page = await openSignIn();
  network.proxy.faults.next("getuserstate", { refuse: 500 });
  const visited: string[] = [];
  page.on("framenavigated", (frame) => visited.push(frame.url().replace(network.address, "")));
  await signIn(page, phrase);
  await page.getByRole("button", { name: "Profile: Nora Vance" }).waitFor();
  await expect.poll(() => visited.find((href) => href !== "authorization")).toBe("index");
});

test("a member whom a proxy has called unknown can't replace her profile by signing up", async () => {
  const page = await openSignIn();
  network.proxy.faults.next(["getuserstate", "getuserprofile"], { data: null }, 1000);
  await signIn(page, phrase);
  await page.getByRole("textbox", { name: "Nickname" }).fill("Somebody");
  network.proxy.faults.forget();
  await page.getByRole("button", { name: "Continue" }).click();
  await page.getByRole("button", { name: "Profile: Nora Vance" }).waitFor();
  expect((await stored(page, "actions_v0")) ?? "").not.toContain("Somebody");
});

test("without a network, a database or cryptography the first screen still opens", async () => {
  const page = await openSignIn();
  await signIn(page, phrase);
  await network.proxy.close();
  expect(await isSignedIn(page)).toBe(true);
  const told = page.getByRole("alert").or(page.getByRole("status"));
  await told.filter({ hasText: "We can't reach the network right now" }).first().waitFor();

  await page.addInitScript(() => {
    Object.defineProperty(window, "indexedDB", { value: { open: () => ({}) } });
  });
  expect(await isSignedIn(page)).toBe(false);
  await page.getByText("Your key is on this device").waitFor();
  expect(takeProblems(page).every((problem) => problem.includes("WebSocket"))).toBe(true);
});

test("a silent key store keeps the page from nobody, and whoever signs out without it hears what may remain", async () => {
  const page = await openSignIn();
  await signIn(page, phrase);
  await account(page, "Nora Vance").waitFor();
  await page.addInitScript(() => {
    const { decrypt } = SubtleCrypto.prototype;
    const answers = new Promise<void>((resolve) => addEventListener("answer", () => resolve(), { once: true }));
    SubtleCrypto.prototype.decrypt = async function (...given) {
      await answers;
      return decrypt.apply(this, given);
    };
  });
  await page.clock.install();
  await page.goto(network.address);
  const isOpen = async () => {
    await page.clock.fastForward(1000);
    return page.getByRole("heading", { name: "All Posts" }).isVisible();
  };
  await expect.poll(isOpen).toBe(true);
  await page.locator("#splashScreen").waitFor({ state: "detached" });
  // They read at once. Without their key the page is a visitor's after a while
  const count = async () => {
    await page.clock.fastForward(1000);
    return account(page, "Nora Vance").count();
  };
  await expect.poll(count).toBe(0);
  await page.evaluate(() => dispatchEvent(new Event("answer")));
  await account(page, "Nora Vance").waitFor();

  await page.evaluate(() => {
    SubtleCrypto.prototype.decrypt = () => Promise.reject(new Error("Locked"));
    // As another window has stored it meanwhile
    localStorage.setItem("mnemonic", `${localStorage.getItem("mnemonic")}00`);
  });
  await signOut(page);
  await page.getByText("whether it still keeps your key").waitFor();
});

const account = (page: Page, name: string) => page.getByRole("button", { name: `Profile: ${name}` });

async function signOut(page: Page): Promise<void> {
  await page.getByRole("button", { name: /^Profile: / }).click();
  await page.getByRole("menuitem", { name: "Sign out" }).click();
  await page.getByLabel("Your Private Login Key").waitFor();
}

/** How often a page's content has been drawn anew since. */
const countDrawings = (page: Page) =>
  page.evaluate(() => {
    document.body.dataset["drawings"] = "0";
    const isPage = (node: Node) => node instanceof Element && (node.matches("h1") || node.querySelector("h1") !== null);
    new MutationObserver((changes) => {
      const isNew = changes.some(({ addedNodes }) => [...addedNodes].some(isPage));
      if (isNew) document.body.dataset["drawings"] = String(Number(document.body.dataset["drawings"]) + 1);
    }).observe(document.body, { childList: true, subtree: true });
  });
const drawings = (page: Page) => page.evaluate(() => Number(document.body.dataset["drawings"]));

test.each([false, true])(
  "two windows with two accounts leave each other alone; the second one stays: %s",
  async (stays) => {
    const other = network.world.people.find((person) => person.phrase && person.address !== address);
    const page = await openSignIn();
    const second = await page.context().newPage();
    await second.goto(`${network.address}authorization`);
    await page.getByRole("switch").uncheck();
    await signIn(page, phrase);
    await account(page, "Nora Vance").waitFor();
    await second.getByRole("switch").setChecked(stays);
    await signIn(second, other?.phrase ?? "");
    await account(second, other?.name ?? "").waitFor();

    await Promise.all([page.reload(), second.reload()]);
    await account(page, "Nora Vance").waitFor();
    await account(second, other?.name ?? "").waitFor();
    await Promise.all([countDrawings(page), countDrawings(second)]);
    const third = await page.context().newPage();
    await third.goto(network.address);
    await (
      stays ? account(third, other?.name ?? "") : third.getByRole("button", { name: "Sign In" }).first()
    ).waitFor();
    // They can still be busy with their own start, but not again and again
    expect(Math.max(await drawings(page), await drawings(second))).toBeLessThan(4);
    await third.close();

    await signOut(page);
    await second.reload();
    await account(second, other?.name ?? "").waitFor();
  },
);

test("who signs out is signed out in a duplicated tab, too", async () => {
  const page = await openSignIn();
  await page.getByRole("switch").uncheck();
  await signIn(page, phrase);
  await account(page, "Nora Vance").waitFor();
  // As browsers do it: the copy has all that the tab has kept for itself
  const kept = await page.evaluate(() => Object.entries(sessionStorage));
  const copy = await page.context().newPage();
  await copy.goto(`${network.address}favicon.svg`);
  await copy.evaluate((entries) => {
    for (const [key, value] of entries) sessionStorage.setItem(key, value);
  }, kept);
  await copy.goto(network.address);
  await account(copy, "Nora Vance").waitFor();
  await signOut(page);
  await account(copy, "Nora Vance").waitFor({ state: "detached" });
  await copy.reload();
  await copy.getByRole("button", { name: "Sign In" }).first().waitFor();
});

test("a window without an account follows a sign-in and a change of account", async () => {
  const other = network.world.people.find((person) => person.phrase && person.address !== address);
  const page = await openSignIn();
  const second = await page.context().newPage();
  await second.goto(network.address);
  await second.getByRole("button", { name: "Sign In" }).first().waitFor();
  await signIn(page, phrase);
  await account(second, "Nora Vance").waitFor();
  await signOut(page);
  await signIn(page, other?.phrase ?? "");
  await account(second, other?.name ?? "").waitFor();
});

test("no link shows the words before somebody says yes", async () => {
  const page = await openSignIn();
  await signIn(page, phrase);
  await page.goto(`${network.address}pkview`);
  const yes = page.getByRole("button", { name: "Yes" });
  await yes.waitFor();
  expect(await page.locator(".phrase").count()).toBe(0);
  await yes.click();
  const words = page.locator(".phrase li");
  await expect.poll(async () => (await words.allTextContents()).map((word) => word.trim()).join(" ")).toBe(phrase);
});

test.each([
  ["answer a comment", "Reply", /^Your reply to/],
  ["write a comment", "Sign in to comment", /^Your comment/],
])("a visitor who wants to %s finds the field open after signing in", async (_, button, name) => {
  const post = postsOf("Marta Lindqvist", network).find(({ comments }) => comments > 15 && comments < 50);
  const page = await openPage(`${network.address}post?s=${post?.txid}`);
  await page.locator(".comment").nth(1).waitFor();
  await page.locator(".comments").getByRole("button", { name: button }).first().click();
  await signIn(page, phrase);
  const field = page.getByRole("textbox", { name });
  await expect.poll(() => field.evaluate((el) => el === document.activeElement)).toBe(true);
  // Once is enough
  await page.reload();
  await page.locator(".comment").first().waitFor();
  expect(await page.evaluate(() => document.activeElement === document.body)).toBe(true);
});
