/** Opens screens for somebody who is signed in. */

/** `network` serves the application with sample screens, and `person` is one of its people. */
export async function openAs({ privateKey }, browser, network, href) {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
  await page.addInitScript(() => (window.hasRealScreens = true));
  // A page without posts: those would only be drawn for a visitor first
  await page.goto(`${network.address}page404`);
  await page.waitForFunction(() => "app" in window);
  const secret = Buffer.from(privateKey).toString("hex");
  await page.evaluate(
    async ([key, wanted]) => {
      await window.app.appready;
      await window.app.user.signin(key);
      await window.app.reload({ href: wanted });
    },
    [secret, href],
  );
  return page;
}
