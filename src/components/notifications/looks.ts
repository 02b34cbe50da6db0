import type { Page } from "playwright-core";
import type { Looks } from "../../frame/looks";

/** Notices as they come over the socket, from people and about posts that are there. */
async function hear(page: Page): Promise<void> {
  await page.evaluate(async () => {
    const { app } = window;
    const me = app.user.address.value;
    const from = (name: string) => app.sdk.users.addressByName(name);
    const time = Math.floor(Date.now() / 1000);
    const people = ["marta lindqvist", "samuel okoro", "priya raman"];
    const [marta, samuel, priya] = await Promise.all(people.map(from));
    const feed = await app.api.rpc("getprofilefeed", [0, "", 3, "", [], [], [], [], [], "", me, "", "", ""]);
    const { contents } = feed as { readonly contents: readonly { readonly txid: string }[] };
    const posttxid = contents[0]?.txid ?? "";
    const common = { addr: me, msg: "event" } as const;
    const notices = [
      { ...common, mesType: "subscribe", addrFrom: marta, txid: "1".repeat(64), time: time - 200_000 },
      { ...common, mesType: "upvoteShare", addrFrom: samuel, txid: "2".repeat(64), posttxid, upvoteVal: 5, time },
      { ...common, mesType: "subscribe", addrFrom: priya, txid: "3".repeat(64), time: time - 7200 },
      { msg: "comment", reason: "system", addr: me, txid: "4".repeat(64), text: "<b>Words</b> stay words.", time },
    ];
    await Promise.all(notices.map(async (notice) => app.notifications?.messageHandler(notice as never)));
  });
}

const heard = async (page: Page) => {
  await page.waitForFunction(() => window.app.notifications !== undefined);
  await hear(page);
};

export default {
  "from the bell": {
    on: "wide",
    as: "Nora Vance",
    async steps(page) {
      await heard(page);
      await page.getByRole("button", { name: "Notifications" }).click();
    },
    shows: "System notification",
  },
  "in a window": {
    on: "touch",
    as: "Nora Vance",
    open: { id: "notifications", inWnd: true, history: true },
    steps: heard,
    shows: "System notification",
  },
  "among one's own pages, empty": {
    on: "wide",
    as: "Edda Holm",
    open: { href: "userpage?id=notifications", history: true },
    shows: "You have no notifications",
  },
} satisfies Looks<"notifications">;
