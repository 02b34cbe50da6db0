/** Measures the two long lists of somebody whom much has happened to: notices, and what they have done themselves. */
import { openAnew, openAs } from "./bench-member.mjs";
import { measureScrolling } from "./bench-scrolling.mjs";

const ACTS = 10_000;
const NOTICES = 3000;
const SCROLLED = 1000;

/** Rows for the benchmark's table. `network` serves the application with sample screens. */
export async function measureLogs(browser, network) {
  const { people, records, chain, clock } = network.world;
  const [person, other] = ["Marta Lindqvist", "Priya Raman"].map((name) => people.find((one) => one.name === name));
  const { contents } = records.answer("gethistoricalstrip", [0, "", 200, "en", [], [], [], [], [], ""]).data;
  for (let act = 0; act < ACTS; act++) {
    const record = { share: contents[act % contents.length].txid, value: "5" };
    const made = { txid: act.toString(16).padStart(64, "0"), tag: "upvoteShare", author: person.address };
    const age = Math.floor(act / 10);
    const time = clock() - age * 60;
    records.file({ ...made, record, time, burnt: 0, payments: new Map() }, chain.height - 1 - age);
  }
  const page = await openAs(person, browser, network, "activities");
  const openActs = async () => {
    await openAnew(page);
    await page.locator(ROW).first().waitFor();
    await page.waitForTimeout(2500);
    return page;
  };
  const acts = await measureScrolling(`the newest of ${ACTS} acts`, openActs, { selector: ROW, count: SCROLLED });

  const notice = { msg: "event", mesType: "subscribe", addr: person.address, addrFrom: other.address };
  await page.evaluate(remember, { notice, count: NOTICES, time: clock() });
  const openNotices = async () => {
    await openAnew(page);
    await page.waitForFunction(() => window.app?.platform.notices.list);
    await page.evaluate(() => window.app.nav.api.load({ href: "notifications", history: true }));
    await page.locator(NOTICE).first().waitFor();
    await page.waitForTimeout(2500);
    return page;
  };
  const notices = await measureScrolling(`the newest of ${NOTICES} notices`, openNotices, {
    selector: NOTICE,
    step: 20,
  });
  await page.close();
  return [...acts, ...notices];
}

const ROW = ".activity-list .list-row";
const NOTICE = "main [role=listitem]";

/** Runs in the page: they lie on the device, as those of many visits do. */
function remember({ notice, count, time }) {
  const notifications = Array.from({ length: count }, (_, place) => ({
    ...notice,
    txid: place.toString(16).padStart(64, "0"),
    time: time - place * 60,
  }));
  localStorage.setItem(`${notice.addr}notificationsv15`, JSON.stringify({ block: 1, notifications }));
}
