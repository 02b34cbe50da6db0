/** What the network has refused or lost, and nobody was waiting for. Who has gone on as another account hears of it when they come back. */
import { coinsOf, units, type Units } from "../../base/amounts";
import { Scope } from "../../base/scope";
import { nameOf } from "../../cards/person";
import type { Application } from "../../frame/application";
import { exclusively } from "../../page/taking-turns";
import { isFirstToTell } from "./late-refusals";

export type LateApp = Pick<
  Application,
  "deviceStorage" | "localization" | "nav" | "platform" | "sdk" | "settings" | "user" | "widgets" | "zsdk"
>;

export type GivenBack =
  | "articleGivenBack"
  | "changeGivenBack"
  | "collectionGivenBack"
  | "commentGivenBack"
  | "postGivenBack";

export interface LateNews {
  /** The act's id. */
  readonly id: string;
  readonly author: string;
  /** Words are a draft again, or coins that had been sent have arrived nowhere. */
  readonly text: GivenBack | "actions_lost";
  /** Of lost coins. */
  readonly cost?: Units;
  readonly receivers?: readonly string[];
}

const MOST_NAMES = 3;
/** Where they wait, by author: the settings forget an account that leaves the device. */
const PLACE = "latenews";

/** It waits until it has been told: the page may close before anybody looks at it. */
export async function bringNews(app: LateApp, news: LateNews): Promise<void> {
  const { id, author } = news;
  await change(app, author, (waiting) => (waiting.some((other) => other.id === id) ? waiting : [...waiting, news]));
  if (app.user.isItMe(author)) await bringMissedNews(app);
}

/** For whoever has just come back. What they haven't been told waits on. */
export async function bringMissedNews(app: LateApp): Promise<void> {
  const author = app.user.address.value;
  for (const news of read(app, author)) {
    await tell(app, news);
    if (!app.user.isItMe(author)) return;
    await change(app, author, (waiting) => waiting.filter(({ id }) => id !== news.id));
  }
}

type Waiting = readonly LateNews[];

function read({ settings }: LateApp, author: string): Waiting {
  return (settings.get(PLACE, author) ?? []) as Waiting;
}

/** One tab at a time, as all of them hear of the same news. */
function change(app: LateApp, author: string, update: (waiting: Waiting) => Waiting): Promise<void> {
  return exclusively(PLACE, () => {
    const waiting = update(read(app, author));
    if (waiting.length === 0) app.settings.delete(PLACE, author);
    else app.settings.set(PLACE, author, waiting);
  });
}

async function tell(app: LateApp, { id, author, text, cost = units(0), receivers = [] }: LateNews): Promise<void> {
  const { localization, nav, platform, sdk, user, widgets, zsdk } = app;
  await Promise.all([localization.more("interface"), receivers.length > 0 && sdk.users.get(receivers, true)]).catch(
    () => {},
  );
  // Only now: while texts and names were loaded another account may have signed in
  if (!(await isFirstToTell(app, id, author))) return;
  const { e } = localization;
  if (text !== "actions_lost") return void widgets.sitemessage(e(text));
  const names = receivers.slice(0, MOST_NAMES).map((address) => nameOf(zsdk.userInfo.getShortForm(address)));
  const more = receivers.length > MOST_NAMES ? ["…"] : [];
  const label = [`${platform.mp.coin(coinsOf(cost))} ZELT`, ...names, ...more].join(", ");
  // It stays until it is read, but not for whoever comes next: every change of account opens a page
  const life = new Scope();
  const note = widgets.sitemessage(e("labelled", { label, value: e(text) }), {
    delay: "inf",
    action: { text: e("ok") },
    func: () => life.close(),
  });
  life.hear(nav.clbks.history, () => {
    if (!user.isItMe(author)) note();
  });
}
