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

/** Opens the address where the page stands from its top. A reload would go back to where it was scrolled to. */
export async function openAnew(page) {
  const address = page.url();
  await page.goto("about:blank");
  await page.goto(address);
}
