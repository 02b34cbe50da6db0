import { afterEach, expect, test, vi } from "vitest";
import { openDeviceStorage } from "../../page/device-storage";
import CommentBanners from "./commentbanner.service";

const DAY = 86_400_000;
const memory = new Map<string, string>();
const place = {
  getItem: (key: string) => memory.get(key) ?? null,
  setItem: (key: string, value: string) => void memory.set(key, value),
  removeItem: (key: string) => void memory.delete(key),
} as Storage;

/** Answers what is shown: an invitation, an offer to follow or to block, or nothing. */
function bannersOf(regdate: Date | undefined, follows = false) {
  const shown: { address?: string; block?: boolean; dontShowAgain?: () => void }[] = [];
  const app = {
    Logger: { info: () => {} },
    deviceStorage: openDeviceStorage(() => place),
    platform: { api: { bond: () => ({ follows }) } },
    zsdk: { userInfo: { getmy: () => regdate && { regdate } } },
    nav: { api: { load: async ({ essenseData }: { essenseData: object }) => void shown.push(essenseData) } },
  };
  const banners = new CommentBanners(app as unknown as ConstructorParameters<typeof CommentBanners>[0]);
  const offer = async (address = "author", isBlock = false) => {
    await banners.offer({} as HTMLElement, address, isBlock);
    const last = shown.pop();
    return last && (last.block ? "block" : last.address ? "follow" : "invite");
  };
  const refuse = async (address = "author", isBlock = false) => {
    await banners.offer({} as HTMLElement, address, isBlock);
    shown.pop()?.dontShowAgain?.();
  };
  return { offer, refuse };
}

afterEach(() => {
  memory.clear();
  vi.useRealTimers();
});

test("two invitations and two offers to follow in a day, then none until the next", async () => {
  vi.useFakeTimers({ now: 100 * DAY });
  const { offer } = bannersOf(new Date(0));
  const day = [];
  for (let time = 0; time < 6; time += 1) day.push(await offer());
  expect(day).toEqual(["invite", "invite", "follow", "follow", undefined, undefined]);
  vi.setSystemTime(101 * DAY + 1000);
  expect(await offer()).toBe("invite");
});

test("newcomers are always invited, and who isn't registered or follows already never", async () => {
  const hourAgo = new Date(Date.now() - DAY / 24);
  for (let time = 0; time < 5; time += 1) expect(await bannersOf(hourAgo).offer()).toBe("invite");
  expect(memory.size).toBe(0);
  expect(await bannersOf(undefined).offer()).toBe(undefined);
  expect(await bannersOf(new Date(0), true).offer()).toBe(undefined);
});

test("who wants no offers gets none, but is still asked about other pests", async () => {
  memory.set("commentBanner", "{broken");
  const { offer, refuse } = bannersOf(new Date(0));
  for (let time = 0; time < 3; time += 1) await refuse();
  expect(JSON.parse(memory.get("commentBanner") ?? "")).toMatchObject({ count: -1 });
  expect(await offer()).toBe(undefined);
  await refuse("pest", true);
  expect([await offer("pest", true), await offer("other", true)]).toEqual([undefined, "block"]);
});
