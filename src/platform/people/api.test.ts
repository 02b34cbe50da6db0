import { beforeEach, expect, test, vi } from "vitest";
import { CodedError } from "../../base/coded-error";
import type { Relation } from "../../payloads/shown-profile";
import { PeopleApi } from "./api";

type App = ConstructorParameters<typeof PeopleApi>[0];

let follows: Record<string, Relation>;
const send = vi.fn();
const successCheck = vi.fn();
const getOwn = vi.fn();
const channel = vi.fn();

const app = {
  Actions: { on: () => {}, getCurrentAccount: () => undefined, addActionAndSendIfCan: send },
  meta: { explorer: "https://blocks.example/" },
  sdk: { user: { get: getOwn, maskNotAllowedName: (name: string) => `${name}!` } },
  shell: { channels: { send: channel } },
  user: { address: { value: "PMe" } },
  widgets: { successCheck },
  zsdk: {
    userInfo: {
      getmy: () => ({
        relation: (address: string, key = "subscribes") => (key === "blocking" ? undefined : follows[address]),
      }),
      getShortForm: (address: string) => ({ address, clname: address === "PNora" ? "Nora_V" : "" }),
    },
  },
} as unknown as App;

let api: PeopleApi;

beforeEach(() => {
  follows = {};
  vi.clearAllMocks();
  send.mockReset();
  api = new PeopleApi(app, new Map());
});

test("names, links and the sum of what is unread", () => {
  expect([api.clearname("Ann-Marie Сова_1*."), api.clearname(undefined), api.clearname("ann", true)]).toEqual([
    "AnnMarie _1*.",
    "",
    "ann!",
  ]);
  expect([api.authorlink("PNora"), api.authorlink("PX"), api.authororexplorerlink("PX")]).toEqual([
    "nora_v",
    "authorn?address=PX",
    "https://blocks.example/address/PX",
  ]);
  api.desktopbadge.notifications(3, "notifications");
  api.desktopbadge.notifications(2, "chat");
  expect(channel).toHaveBeenLastCalledWith("update-badge-tray", 5);
  for (const marker of ["notifications", "chat"]) api.desktopbadge.notifications(0, marker);
  expect(channel).toHaveBeenLastCalledWith("update-badge-tray", null);
});

test.each([
  ["1", true],
  ["true", true],
  [true, true],
  ["0", false],
  [undefined, false],
])("the mark %o means notices: %o", (mark, notices) => {
  follows = { P: { adddress: "P", ...(mark !== undefined && { private: mark }) } };
  expect(api.bond("P")).toEqual({ follows: true, notices, blocked: false });
});

test("a refusal that nobody waits for any more is silent, and the last wish is sent all the same", async () => {
  const answers: { resolve: (action: unknown) => void; reject: (error: unknown) => void }[] = [];
  send.mockImplementation(() => new Promise((resolve, reject) => answers.push({ resolve, reject })));
  const first = api.actions.subscribe("P");
  await expect.poll(() => answers).toHaveLength(1);
  const second = api.actions.unsubscribe("P");
  await expect.poll(() => api.bond("P").follows).toBe(false);
  answers[0]?.reject(new CodedError(8));
  await expect.poll(() => answers).toHaveLength(2);
  answers[1]?.resolve({ status: "sent" });
  await Promise.all([first, second]);
  expect(send.mock.calls.map(([{ type }]) => type as string)).toEqual(["subscribe", "unsubscribe"]);
  expect([successCheck.mock.calls.length, getOwn.mock.calls.length]).toEqual([1, 0]);
});

test("while it is sent it shows; refused because it is so already, it is taken back and the own lists come anew", async () => {
  send.mockImplementation(async () => {
    expect(api.bond("P").follows).toBe(true);
    throw new CodedError(8);
  });
  getOwn.mockResolvedValue(undefined);
  await expect(api.actions.subscribe("P")).rejects.toMatchObject({ code: 8 });
  expect([api.bond("P").follows, getOwn.mock.calls]).toEqual([false, [[true]]]);
});

test("a limit is told in words about people, not in those about posts", async () => {
  send.mockRejectedValue(new CodedError(2));
  await expect(api.actions.blocking("P")).rejects.toMatchObject({ code: "relationlimit" });
  expect(api.bond("P").blocked).toBe(false);
});

test("notices that nobody could ask for are shown as they were", async () => {
  const stateAction = vi.fn(async () => {});
  const visitor = { ...app, mobile: { vibration: { small: () => {} } }, sdk: { ...app.sdk, user: { stateAction } } };
  const own = new PeopleApi(visitor as unknown as App, new Map());
  own.setNotices("P", true);
  expect(own.bond("P").notices).toBe(true);
  await expect.poll(() => own.bond("P").notices).toBe(false);
});

test("visitors who turn out to follow somebody already, or to be them, aren't asked how to follow", async () => {
  const menuDialog = vi.fn();
  const stateAction = async (act: () => void) => {
    follows = { PNora: "PNora" };
    act();
  };
  const visitor = {
    ...app,
    localization: { more: async () => {}, e: (key: string) => key },
    mobile: { vibration: { small: () => {} } },
    platform: { api: { bond: (address: string) => own.bond(address) } },
    sdk: { ...app.sdk, user: { stateAction } },
    user: { address: { value: "PMe" }, isItMe: (address: string) => address === "PMe" },
    widgets: { menuDialog },
  };
  const own: PeopleApi = new PeopleApi(visitor as unknown as App, new Map());
  const buttonOf = (address: string) => ({ isConnected: true, address }) as unknown as Element;
  for (const address of ["PNora", "PMe", "PStranger"]) own.follow(address, buttonOf(address));
  await expect.poll(() => menuDialog.mock.calls).toMatchObject([[{ anchor: buttonOf("PStranger") }]]);
});
