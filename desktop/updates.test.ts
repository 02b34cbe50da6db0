import { createServer } from "node:http";
import { expect, onTestFinished, test } from "vitest";
import { servePage } from "./index";
import { close, listen } from "./listening";
import { joinedChannels, quietHost } from "./testing";

const file = "corvella";
const release = (name: string, assets: readonly string[] = [file]) => ({
  name,
  assets: assets.map((asset) => ({ name: asset })),
});

test.for([
  ["a newer release", release("99.0.0"), { type: "info", msg: "update-available" }],
  ["the same one", release(__VERSION__), { type: "info", msg: "update-not-available" }],
  ["a newer one that isn't out yet", { ...release("99.0.0"), prerelease: true }, { msg: "update-not-available" }],
  ["a newer one without a file for this system", release("99.0.0", ["other"]), { msg: "update-not-available" }],
  ["nothing that can be read", "<title>Sign in</title>", { type: "error" }],
] as const)("who looks for updates hears of %s", async ([, answer, said]) => {
  const server = createServer((_, response) => response.end(JSON.stringify(answer).replace(/^"|"$/g, "")));
  onTestFinished(() => close(server));
  const github = { url: `http://localhost:${await listen(server, 0)}/`, name: file };
  const ui = { windows: { github }, macos: { github }, linux: { github } };
  const { page, process } = joinedChannels();
  onTestFinished(servePage(process, quietHost({ configuration: async () => ({ applications: { ui } }) })));
  const heard = new Promise((resolve) => page.listen("updater-message", resolve));
  page.send("electron-checkForUpdates", undefined);
  expect(await heard).toMatchObject(said);
});
