// @vitest-environment happy-dom
/** What notices say of posts, also of those that not everybody may see. */
import { expect, test } from "vitest";
import { testApplication } from "../app/testing";
import { pShare } from "../payloads/shown-post";
import { element, html } from "../ui/html";
import { noticeRow } from "./notice-row";
import { viewOf } from "./notice-view";

test("a notice has no word of a post for payers, also where nobody can become one", async () => {
  const { app, person } = await testApplication({ as: "Nora Vance" });
  await app.localization.more("interface");
  const { address } = person("Marta Lindqvist");
  const share = pShare.from({
    txid: "1",
    address,
    m: "The tide is out",
    i: ["https://a.example/1.png"],
    s: { f: "3" },
  });
  for (const isOff of [false, true]) {
    const shell = { zeltdisable: { value: isOff }, paidsubscriptiondisable: { value: isOff } };
    const host = Object.create(app, shell) as typeof app;
    const view = viewOf({ mesType: "postfromprivate", msg: "event", addrFrom: address, share }, host);
    expect(view).toMatchObject({
      quote: "Publication for privileged subscribers",
      given: true,
      holds: "",
      pictures: [],
    });
  }
});

const pictures = (count: number) => Array.from({ length: count }, (_, n) => `http://localhost/${n}.png`);
const NEW = "postfromprivate";

test.each([
  [NEW, { m: "Only words" }, undefined, 0],
  [NEW, { m: "See https://a.example/b", i: pictures(3), t: ["sea", "ice"] }, "+ Images (3), Links (1), Tags (2)", 3],
  [NEW, { u: "peertube://localhost/1", i: pictures(3), t: ["sea"] }, "+ Video", 3],
  [NEW, { i: pictures(500) }, "+ Images (500)", 10],
  ["upvoteShare", { i: pictures(3) }, "+ Images (3)", 1],
])("a notice (%s) says what its post holds, and shows its pictures: %#", async (mesType, post, line, count) => {
  const { app } = await testApplication();
  await app.localization.more("interface");
  const notice = { mesType, msg: "event", share: pShare.from({ txid: "1", ...post }) };
  const row = element(html`<div>${noticeRow(notice, viewOf(notice, app)!, app)}</div>`);
  expect(/\+.*/.exec(row.textContent)?.[0].replace(/\s/g, " ").trim()).toBe(line);
  expect(row.querySelectorAll(".notice-picture")).toHaveLength(count);
});
