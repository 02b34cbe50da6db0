/**
 * A page without the test driver, whose own pages hold scripts and worlds of the driver: as much as a tenth of what the application takes.
 * For measurements of memory.
 */

/** `script` runs before the page's own ones. */
export async function openBarePage(browser, { address, script, width, height }) {
  const driver = await browser.newBrowserCDPSession();
  const { targetId } = await driver.send("Target.createTarget", { url: "about:blank" });
  const { sessionId } = await driver.send("Target.attachToTarget", { targetId });
  const waiting = new Map();
  driver.on("Target.receivedMessageFromTarget", ({ message }) => {
    const { id, result, error } = JSON.parse(message);
    const { resolve, reject } = waiting.get(id) ?? {};
    waiting.delete(id);
    if (error) reject?.(new Error(error.message));
    else resolve?.(result);
  });
  let last = 0;
  const send = (method, params = {}) =>
    new Promise((resolve, reject) => {
      const id = ++last;
      waiting.set(id, { resolve, reject });
      const message = JSON.stringify({ id, method, params });
      driver.send("Target.sendMessageToTarget", { sessionId, message }).catch(reject);
    });
  await send("Page.enable");
  await send("Emulation.setDeviceMetricsOverride", { width, height, deviceScaleFactor: 1, mobile: false });
  await send("Page.addScriptToEvaluateOnNewDocument", { source: `(${script})()` });
  await send("Page.navigate", { url: address });
  return {
    send,
    /** As the driver's pages do it. */
    async evaluate(work, given) {
      const expression = `(${work})(${JSON.stringify(given)})`;
      const options = { expression, awaitPromise: true, returnByValue: true };
      const { result, exceptionDetails: fault } = await send("Runtime.evaluate", options);
      if (fault) throw new Error(fault.exception?.description ?? fault.text);
      return result.value;
    },
    close: () => driver.send("Target.closeTarget", { targetId }),
  };
}
