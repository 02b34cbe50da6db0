/** Our own desktop shell: what people had stays theirs over restarts, and every page of the window reaches the process. */
import { createServer } from "node:http";
import { join } from "node:path";
import type { Page, WebSocketRoute } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { close, listen } from "../desktop/listening";
import { codeOf } from "../src/base/coded-error";
import type { Shell } from "../src/page/shell";
import { ownComputer } from "./desktop";
import { openNetwork, signInByForm } from "./network";

declare const corvellaShell: Required<Pick<Shell, "channels">>;

test("the account and the half-written post are there at the next start, without the network, too", async () => {
  const network = await openNetwork("product");
  const start = await ownComputer(network);
  const first = await start();
  await first.page.goto(`${first.address}authorization`);
  await signInByForm(first.page, "Nora Vance", { ...network, address: first.address });
  await first.page.locator(".write-closed").click();
  await first.page.getByRole("textbox", { name: "What's new?" }).fill("Half a post");
  await first.page.getByText("Draft saved").waitFor();
  // Another one would share their drafts and keys
  await expect(start()).rejects.toMatchObject({ code: "EADDRINUSE" });
  await first.close();
  await network.close();

  // Another program, where browsers ask first
  const asked: (string | undefined)[] = [];
  const stranger = createServer(({ headers }, response) => {
    asked.push(headers.cookie);
    response.end("<title>Corvella</title>");
  });
  onTestFinished(() => close(stranger));
  // Not every computer has this address
  const isThere = await listen(stranger, Number(new URL(first.address).port), "::1").then(Boolean, () => false);
  expect(isThere ? await start().catch(codeOf) : "EADDRINUSE").toBe("EADDRINUSE");
  await close(stranger);

  const { page } = await start();
  await page.getByRole("button", { name: "Profile: Nora Vance" }).waitFor();
  await page.getByText("Continue your draft").click();
  await expect.poll(() => page.getByRole("textbox", { name: "What's new?" }).inputValue()).toBe("Half a post");
  // Other ports have the same name, and hear nothing of ours
  const picture = `http://corvella.localhost:${await listen(stranger, 0)}/a.png`;
  await page.evaluate((src) => fetch(src, { mode: "no-cors", credentials: "include" }).then(String), picture);
  expect(asked).toEqual([undefined]);
});

test("each page of the window reaches the process, which knows chosen files and says what it would show", async () => {
  const network = await openNetwork("product", { ownProxy: true });
  onTestFinished(() => network.close());
  const start = await ownComputer(network);
  const { page, log, address } = await start();
  const startsAtLogin = (one: Page) =>
    one.evaluate(
      () =>
        new Promise((resolve) => {
          corvellaShell.channels.listen("ipc-bridge", (answer) => resolve(answer?.data));
          corvellaShell.channels.send("ipc-bridge", { action: "autoLaunchIsEnabled", id: "1" });
        }),
    );
  // The first page has its title before its scripts
  await page.waitForFunction(() => "corvellaShell" in globalThis);
  await page.evaluate(() => {
    const { channels } = corvellaShell;
    channels.send("electron-autoLaunchManage", { enable: true });
    // Otherwise nobody would need a notice
    channels.send("electron-focus", false);
    channels.send("electron-notification-show", { title: "Wren\n\u001B[2J", body: "has written", image: "" });
    channels.send("update-badge", 3);
  });
  expect(await startsAtLogin(page)).toBe(true);
  const answer = page.evaluate(
    () =>
      new Promise((resolve) => {
        corvellaShell.channels.listen("proxy-message", (heard) => heard?.id === "own" && resolve(heard));
        const data = { key: "registration", privatekey: "a secret" };
        corvellaShell.channels.send("proxy-message", { action: "set.wallet.setkey", data, id: "own" });
      }),
  );
  expect(await answer).toMatchObject({ error: "noadmin" });
  expect(log.join()).not.toContain("secret");
  for (const line of ["Start at login: on (noted, nothing is registered)", "Notice: Wren [2J: has written", "Badge: 3"])
    expect(log).toContain(line);
  const lines: WebSocketRoute[] = [];
  await page.routeWebSocket(/\/desktop$/, (line) => {
    line.connectToServer();
    lines.push(line);
  });
  await page.reload();
  const tooMuch = page.evaluate(() =>
    corvellaShell.channels.ask?.("saveShareImages", "", ["x".repeat(70_000_000)]).then(String, ({ code }) => code),
  );
  expect(await tooMuch).toBe("size");
  expect(lines).toHaveLength(1);
  await lines[0]?.close();
  // The page connects again
  await expect.poll(() => lines.length).toBe(2);
  const other = await page.context().newPage();
  await other.goto(address);
  expect([await startsAtLogin(page), await startsAtLogin(other)]).toEqual([true, true]);

  const chosen = join(import.meta.dirname, "desktop.ts");
  await other.evaluate(() =>
    document.body.append(Object.assign(document.createElement("input"), { id: "any", type: "file" })),
  );
  // Playwright itself would bring the file's bytes, and not the file
  const tools = await other.context().newCDPSession(other);
  const { result } = await tools.send("Runtime.evaluate", { expression: "document.querySelector('#any')" });
  await tools.send("DOM.setFileInputFiles", { files: [chosen], objectId: result.objectId ?? "" });
  // A question of the browser's own stops the other page
  const question = page.waitForEvent("dialog");
  await page.evaluate(() => void setTimeout(() => alert("?")));
  const dialog = await question;
  onTestFinished(() => dialog.dismiss());
  const paths = other.evaluate(() => {
    const file = document.querySelector<HTMLInputElement>("#any")?.files?.[0] ?? new File([], "");
    return Promise.all([file, new File(["a"], "/etc/hosts")].map(async (one) => corvellaShell.channels.pathOf?.(one)));
  });
  expect(await paths).toEqual([chosen, ""]);
});
