import { afterEach, expect, test, vi } from "vitest";
import type { Application } from "../frame/application";
import type { DeviceStorage } from "../page/device-storage";
import { Resources } from "./resources";
import { Sites } from "./sites";

afterEach(() => void vi.unstubAllGlobals());

test("without a server the manifest is missing, whichever request fails first", async () => {
  const app = { meta: {}, options: { address: "https://corvella.example" } } as unknown as Application;
  const resources = new Resources(new Sites(app), {} as DeviceStorage, "");
  vi.stubGlobal("fetch", async (address: string) => {
    if (address.endsWith("json")) await new Promise((resolve) => setTimeout(resolve, 5));
    throw new TypeError("gone");
  });
  const about = { name: "Chess", description: "", tags: [], address: "" };
  const loading = resources.load({ ...about, id: "chess.example", scope: "chess.example", tscope: "" });
  await expect(loading).rejects.toThrow("import:manifest");
});
