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

/** Opens the address where the page stands as at first: from its top, where a reload wouldn't begin, and without the records that it has kept. */
export async function openAnew(page) {
  const address = page.url();
  await forgetRecords(page, address);
  await page.goto(address);
}

/** Whoever is signed in stays so. */
export async function forgetRecords(page, address) {
  // The application would hold on to them
  await page.goto(new URL("favicon.svg", address).href);
  await page.evaluate(deleteRecords);
}

/** Runs in the page. */
function deleteRecords() {
  return new Promise((resolve) => {
    const request = indexedDB.deleteDatabase("records");
    for (const end of ["success", "error", "blocked"]) request.addEventListener(end, resolve);
  });
}
