/*
 * Loads the English text families, fills them with a made-up product name, merges them into one
 * table and checks that table. Functions among the texts are called once with a sample value, so
 * their results can be checked like ordinary strings. The merged table serves the tests on doubled
 * keys, empty texts, tags, the product's name and keys put together at run time. One test stands
 * apart and calls a single family directly, to see how a person's name is put into markup.
 */
import { expect, test } from "vitest";
import { markup, SafeHtml } from "../base/safe-html";
import english from "./en";
import interfaceTexts from "./en/interface";
import { texts as subscriptions } from "./en/interface/subscriptions";
import pages from "./en/pages";

/**
 * Calls each family with "Zephyr", a name that is easy to find again in the results. Families
 * without a parameter ignore it. The parts stay separate here because merging them would hide a
 * key that stands in two of them.
 */
const parts = [english.start, interfaceTexts, pages].flatMap((families) =>
  Object.values(families).map((family) => family("Zephyr")),
);
/**
 * On a doubled key the later part wins without an error, so this table alone can't show doubles;
 * the first test compares it with the parts.
 */
const texts: Readonly<Record<string, unknown>> = Object.assign({}, ...parts);
/** Enough for every text that takes a value: fields of records read as nothing, all else as itself. */
const read = (entry: unknown): unknown =>
  typeof entry === "function" ? (entry as (value: unknown) => unknown)("<7>") : entry;
/**
 * Each entry becomes its key, its text and whether it is markup. The third value has to be taken
 * before the text is judged, because String turns markup and plain words alike into a string and
 * the difference would be lost.
 */
const words = Object.entries(texts).map(
  ([key, entry]) => [key, String(read(entry)), read(entry) instanceof SafeHtml] as const,
);

// Failing keys are collected into lists and compared with an empty list, so a failure shows all
// the keys concerned at once and not just the first.
test("every key has one place and a text; markup is simple, balanced and ours", () => {
  // Adds up the keys of the separate parts and compares the sum with the merged table. If two
  // families of 10 keys share one, the sum is 20 but the table holds 19, and the test fails.
  expect(parts.reduce((sum, part) => sum + Object.keys(part).length, 0)).toBe(words.length);
  // Texts of spaces alone count as empty too, because they are trimmed first.
  const empty = words.filter(([, text]) => text.trim() === "").map(([key]) => key);
  // Only keys that match this pattern may be empty. For the buying page these are numbers 12 to
  // 20, so howtobuy_c11 and howtobuy_c21 both need words.
  expect(
    empty.filter((key) => !/^(howtobuy_c(1[2-9]|20)|about(YoutubeThird|TitterMain|HowItWImg)\w+)$/.test(key)),
  ).toEqual([]);
  // Plain strings and markup follow opposite rules: the first may hold no tags at all, the second
  // must hold at least one.
  const wrong = words.filter(([, text, isMarkup]) => {
    // Looks for a letter after the opening sign, so the sample value "<7>" doesn't count as a tag,
    // while "<b>" does. Entities such as "&amp;" are refused as well, since plain text would show
    // them letter by letter.
    if (!isMarkup) return /<\/?[a-z]|&[a-z#]+;/i.test(text);
    // Only these five tags are counted as opened. An entry whose only tag is another one, such as
    // <i>, gets 0 and fails on the next line.
    const opened = text.match(/<(?:b|a|span|br|div)\b/g)?.length ?? 0;
    // Each "<" in the text must belong to a listed opening or closing tag. "<b>earn</b>" has two,
    // and 1 opened plus 1 closed makes 2. A sample value "<7>" put in unescaped would add one that
    // fits neither count. No closing form of br is counted, as that tag has none.
    return opened === 0 || text.match(/</g)?.length !== opened + (text.match(/<\/(?:b|a|span|div)>/g)?.length ?? 0);
  });
  // A failure prints the whole entry, with its text and the markup flag, which shows which of the
  // two rules it broke.
  expect(wrong).toEqual([]);
});

// A name can be anything a person typed, so the sample here looks like a tag.
test("strangers' names stay words", () => {
  // The expected side inserts the same name as a value of the markup template. The text has to do
  // likewise: if it joined the name into the template's own words, the two results would differ.
  expect(subscriptions().getpaidsubscription_acceptQuestion_subscribe({ name: "<img>" })).toEqual(
    markup`Subscribe to <b>${"<img>"}</b>`,
  );
});

// Texts that should follow the product's name take it as a parameter. A name typed out by hand
// would stay the same wherever the program is called something else.
test("texts name the product as it is called here, save those that speak of the network's own site", () => {
  // The families were filled with "Zephyr", so a "Corvella" found here was written into the text
  // itself and didn't come from the parameter.
  const fixed = words.filter(([, text]) => text.includes("Corvella")).map(([key]) => key);
  // The entries with an underscore allow whole groups of keys by their beginning; those that end
  // in a dollar sign allow exactly one key each. A new fixed mention has to fit one of these or
  // use the parameter.
  expect(fixed.filter((key) => !/^(monet_|miniApp_|boostlabel$|shareOnCorvella$|sysmodcrv$)/.test(key))).toEqual([]);
  // Guards the other direction: the test above would also pass if texts had dropped the name
  // altogether. More than 150 must still contain it.
  expect(words.filter(([, text]) => text.includes("Zephyr")).length).toBeGreaterThan(150);
});

// Each row gives the beginning of a key and the endings that may follow it, and becomes a test of
// its own with the beginning in its title. Searching the code for such a whole key may find
// nothing, so a text can look unused when it isn't. The permissions rows are made from one list,
// because every permission needs both a name and a description: "account" asks for
// permissions_name_account and permissions_descriptions_account. A new ending used by the program
// has to be added here as well.
test.each([
  ["coinbaseSuccess", ["", "post", "comment", "postref", "commentref"]],
  ["acc", ["failedkeypair", "hasinthispack", "hasinanotherpack"]],
  ["removeAccount_", "prepare removePeertube removeMatrix removeBB notprepared balance undefinedError".split(" ")],
  ["deletedAccount_", ["temp", "deleted", "true"]],
  ["groupBy_", ["shares", "months"]],
  ["boosts_", ["sent_badge", "received_badge"]],
  ["actions_reason_", ["registration", "balance"]],
  ["reason_", ["changeUserName"]],
  ["lowstar_reason_", ["1", "2", "3", "4", "5", "6"]],
  [
    "registration_",
    "not_in_progress not_in_progress_no_processing undefined_status in_progress_transaction in_progress_hasUnspents in_progress_wait_unspents blocked e13114".split(
      " ",
    ),
  ],
  [
    "object_",
    "comment userInfo upvoteShare cScore subscribePrivate subscribe unsubscribe blocking unblocking complainShare modFlag modVote contentBoost contentDelete share collection miniapp accDel accSet transaction".split(
      " ",
    ),
  ],
  [
    "pterror_",
    "meta host link removeerror updateempty uploaderror failedStreamGeneration dailyquotalimit videoQuotaUsedDaily usersMe oauthClientsLocal tessarineAuth getToken videonotselected".split(
      " ",
    ),
  ],
  ["pinlock_", "current new repeat done mismatch wrong attemptsleft blocked error enabled changed disabled".split(" ")],
  [
    "updateNotifier_",
    "topHeading1 topHeading2 mainHeading mainText button1 button2 stateStart stateDownload stateError".split(" "),
  ],
  ...["name_", "descriptions_"].map((kind): [string, string[]] => [
    `permissions_${kind}`,
    "account sign payment messaging mobilecamera zaddress notifications chat geolocation externallink".split(" "),
  ]),
])("keys that begin with “%s” and are put together at run time", (family, members) => {
  // Keeps the endings whose joined key is missing, so a failure names them: "acc" and
  // "failedkeypair" look for accfailedkeypair. Object.hasOwn leaves out what objects inherit, so
  // an ending that happened to form a built-in property's name wouldn't pass.
  expect(members.filter((member) => !Object.hasOwn(texts, family + member))).toEqual([]);
});
