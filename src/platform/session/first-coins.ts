/** What the queue asks people when a newcomer has no coins, or a name is taken. */
import { CodedError } from "../../base/coded-error";
import { waitPromise } from "../../base/wait";
import type { Application } from "../../frame/application";
import { isUnanswered } from "../../net/failures";
import type { QueuePrompts, Reason } from "../../queue/host";
import { html, nothing } from "../../ui/html";
import { placed } from "../../ui/placed";
import { quietMoment } from "./quiet-moment";

/** Milliseconds until a question is asked again whose page has gone. */
const AGAIN = 1000;

/** Answers the solved captcha's id. Fails with why there is none. */
export async function askCaptcha({ api, nav, sdk, user }: Application, reason: Reason, proxy: string): Promise<string> {
  const server = api.get.byid(proxy);
  if (!server) throw new CodedError("noproxy");
  const me = user.address.value;
  const fetchOne = async (refresh: boolean) => {
    try {
      return await (server.hasHexCaptcha()
        ? sdk.captcha.getHex({ refresh, proxy })
        : sdk.captcha.get({ refresh, proxy }));
    } catch (error) {
      throw isUnanswered(error) ? error : new CodedError("network", { cause: error });
    }
  };
  while (user.isItMe(me)) {
    const captcha = await fetchOne(false);
    if (captcha.done) return captcha.id;
    await quietMoment();
    const question = { captcha, proxyOptions: { proxy }, reason, getcapcha: () => fetchOne(true) };
    const solved = user.isItMe(me) && (await nav.api.ask("captcha", question));
    if (solved === "declined") throw new CodedError("close");
    if (solved) return solved.id;
    // The page has changed under it, and nobody has said no
    await waitPromise(AGAIN);
  }
  throw new CodedError("state");
}

/** No proxy gives coins to this device; people can still write to the makers. */
export const offerSupport =
  (app: Application): QueuePrompts["support"] =>
  (reason, error, proxy) => {
    if (!app.meta.letters) return showAddress(app);
    // Its code may not come
    void openLetter(app, { reason, error, proxy }).catch(() => showAddress(app));
  };

async function openLetter(
  { nav, user }: Application,
  parameters: { readonly reason: Reason; readonly error: unknown; readonly proxy: unknown },
): Promise<void> {
  const me = user.address.value;
  await quietMoment();
  if (!user.isItMe(me)) return;
  const essenseData = { template: parameters.reason, parameters };
  await nav.api.load({ id: "support", inWnd: true, essenseData });
}

function showAddress({ localization, meta, widgets }: Application): void {
  const { e } = localization;
  const { support = "" } = meta;
  const letter = support
    ? html`<p>
        ${placed((words) => e("writeForCoins", words), support, html`<a href="mailto:${support}">${support}</a>`)}
      </p>`
    : nothing;
  widgets.dialog({
    class: "one",
    btn1text: e("ok"),
    html: html`<p>${e("e13114")}</p>
      ${letter}`,
  });
}

/** Somebody else was faster with the name. Settles once another one is queued. */
export async function askForName({ nav }: Application): Promise<void> {
  await quietMoment();
  if (!(await nav.api.ask("test", { reason: "changeUserName" }))) throw new CodedError("close");
}
