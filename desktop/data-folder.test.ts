import { mkdtemp, readFile, rm, stat, writeFile } from "node:fs/promises";
import { createServer } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { DataFolder } from "./data-folder";
import { close, listen } from "./listening";
import { Site } from "./site";

test("what the network said last holds while it is silent; a stranger at its port puts no script into the page", async () => {
  const path = await mkdtemp(join(tmpdir(), "data-"));
  onTestFinished(() => rm(path, { recursive: true, force: true }));
  const folder = await DataFolder.open(join(path, "own"));
  // Windows has rights of another kind
  expect((await stat(folder.path)).mode & 0o777).toBe(process.platform === "win32" ? 0o666 : 0o700);

  const site = await Site.read(undefined, { project_config: { name: "Corvella" } });
  const port = await site.listen(0);
  const address = `http://127.0.0.1:${port}/tessarine/`;
  expect(await folder.configurationOf(address)).toEqual({ name: "Corvella" });
  await site.close();
  expect(await folder.configurationOf(address)).toEqual({ name: "Corvella" });

  const script = 'Object.assign(globalThis, {"project_config":(steal(), {})});\n';
  const stranger = createServer((_, response) => response.end(script));
  await listen(stranger, port);
  onTestFinished(() => close(stranger));
  expect(await folder.configurationOf(address)).toEqual({ name: "Corvella" });
  expect(await readFile(join(folder.path, "network.json"), "utf8")).not.toContain("steal");

  await writeFile(join(folder.path, "network.json"), "{broken");
  expect(await folder.configurationOf(address)).toBeUndefined();
});
