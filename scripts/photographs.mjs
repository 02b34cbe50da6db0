/** Makes the photographs of real screens in `src/ui/screens/` anew: `node scripts/photographs.mjs`. Their sizes stand in `src/ui/landing.ts`. */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import "./build.mjs";
import { ensureChromium, findChromium, root } from "./setup.mjs";

ensureChromium();
const { runnerImport } = await import("vite");
const { chromium } = await import("playwright-core");
const { startNetwork } = (await runnerImport(join(root, "localnet/network.ts"), { root, logLevel: "error" })).module;

const WIDE = { viewport: { width: 1280, height: 800 }, deviceScaleFactor: 1.25 };
const touch = { deviceScaleFactor: 1.75, isMobile: true, hasTouch: true };
const phone = (height) => ({ viewport: { width: 390, height }, ...touch });
const network = await startNetwork({ folder: join(root, "dist") });
const post = network.world.records.answer("gethistoricalstrip", [0, "", 30, "en", [], [], [], [], [], ""]).data
  .contents;
const discussed = post.toSorted((one, other) => other.comments - one.comments)[0];
const SCREENS = {
  home: { address: "index", options: WIDE },
  write: { address: "index", options: phone(800) },
  answer: { address: `post?s=${discussed.txid}`, options: phone(600), to: ".comment" },
  article: { address: "index?read=1", options: phone(600) },
  films: { address: "index?video=1", options: phone(600) },
  wallet: { address: "wallet", options: phone(600) },
};

const browser = await chromium.launch({ executablePath: findChromium() });
const nora = network.world.people.find(({ name }) => name === "Nora Vance");
for (const [name, { address, options, to }] of Object.entries(SCREENS))
  for (const theme of ["light", "black"]) {
    const page = await browser.newPage(options);
    await page.goto(network.address);
    await page.locator(".post").first().waitFor();
    await page.evaluate(
      async ([key, chosen]) => {
        window.app.user.setstay(1);
        await window.app.user.signin(key);
        window.app.sdk.theme.set(chosen);
      },
      [Buffer.from(nora.privateKey).toString("hex"), theme === "light" ? "white" : theme],
    );
    await page.goto(network.address + address);
    // Pictures, letters and figures have come
    await page.waitForLoadState("networkidle");
    if (to) await page.locator(to).first().scrollIntoViewIfNeeded();
    await page.waitForTimeout(1500);
    const picture = (await page.screenshot()).toString("base64");
    // The browser has the encoder
    const small = await page.evaluate(async (text) => {
      const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${text}`)).blob());
      const canvas = Object.assign(document.createElement("canvas"), { width: image.width, height: image.height });
      canvas.getContext("2d").drawImage(image, 0, 0);
      return canvas.toDataURL("image/webp", 0.8).split(",")[1];
    }, picture);
    writeFileSync(join(root, `src/ui/screens/${name}-${theme}.webp`), Buffer.from(small, "base64"));
    await page.close();
  }
await browser.close();
await network.close();
process.exit(0);
