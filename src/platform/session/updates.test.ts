import { beforeEach, expect, test, vi } from "vitest";
import { FakePhone } from "../../../tests/fake-phone";
import type { Application } from "../../frame/application";
import PhoneUpdates from "./updates.service";

const feed = { url: "https://releases/latest", name: "app.apk", gfname: "free.apk" };
const file = (name: string, address = `https://files/${name}`) => ({ name, browser_download_url: address });
const latest = { name: "0.11.0", tag_name: "v0.11.0", assets: [file("free.apk"), file("app.apk")] };
const progress = vi.fn<(percent: number, text?: string) => void>();
let phone: FakePhone;

function open(release: object = latest, withoutGoogle = false): PhoneUpdates {
  vi.stubGlobal("fetch", async () => Response.json(release));
  return new PhoneUpdates({
    localization: { e: String },
    meta: { applications: { ui: { android: { github: feed } } }, version: "0.10.0", withoutGoogle },
    shell: phone,
    widgets: { topPreloader2: progress },
  } as unknown as Application);
}

beforeEach(() => {
  phone = new FakePhone();
  return () => {
    vi.unstubAllGlobals();
    vi.clearAllMocks();
  };
});

test.each([
  ["an older one", { ...latest, name: "0.9.99" }],
  ["the same", { ...latest, name: "0.10.0" }],
  ["one that is being tried out", { ...latest, prerelease: true }],
  ["one without this package", { ...latest, assets: [file("free.apk")] }],
  ["one from an address that anybody could change", { ...latest, assets: [file("app.apk", "http://files/app.apk")] }],
  ["something else", { message: "Not Found" }],
])("%s is no update", async (_, release) => {
  const updates = open(release);
  expect(await updates.hasupdatecheck()).toBeUndefined();
  await expect(updates.downloadAndInstall()).rejects.toThrow("hasnotupdates");
});

test("a newer package is installed once, and only where no store does it", async () => {
  const updates = open(latest, true);
  expect(await updates.hasupdatecheck()).toEqual({ version: "0.11.0" });
  phone.answers["packages.installer"] = "com.android.vending";
  await expect(updates.downloadAndInstall()).rejects.toThrow("cantmanageupdate");
  phone.answers["packages.installer"] = "";
  phone.calls();
  await Promise.all([updates.downloadAndInstall(), updates.downloadAndInstall()]);
  expect(phone.calls()).toEqual([
    "packages.installer()",
    'packages.download("https://files/free.apk")',
    "packages.install()",
  ]);
  expect(progress.mock.calls).toEqual([[50, "downloadingUpdate"], [100]]);

  phone.answers["packages.download"] = new Error("no room");
  await expect(updates.downloadAndInstall()).rejects.toThrow("no room");
  expect(progress).toHaveBeenLastCalledWith(100);
});
