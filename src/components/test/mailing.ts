/** Tells the makers who wants their news by email, and who has brought that person here. */
import { markup } from "../../base/safe-html";
import type { Application } from "../../frame/application";
import { siteOf } from "../../frame/links";
import { toUrlEncoded } from "../../page/requests";

/** The letter that the makers' office answers such an address with. */
const TEMPLATE = "1005";

/** Nobody waits for it, and no answer is read. */
export async function saveEmail(
  { localization, meta, options, ref, sdk, zsdk }: Application,
  email: string,
): Promise<void> {
  if (!meta.letters) return;
  if (ref) await sdk.users.get([ref], true).catch(() => undefined);
  const { name = "" } = (ref && zsdk.userInfo.get(ref)) || {};
  const from = document.referrer;
  const author = `${siteOf(options)}/authorn?address=${encodeURIComponent(ref ?? "")}`;
  const lines = [...(name ? [[author, `Referrer: ${name}`]] : []), ...(from ? [[from, `From: ${from}`]] : [])];
  const body = lines
    .map(([href = "", words = ""]) => markup`<p><a elementsid="${href}" href="${href}">${words}</a></p>`.toString())
    .join("");
  const letter = {
    Email: email.trim(),
    Lang: localization.key,
    Action: "ADDTOMAILLIST",
    TemplateID: TEMPLATE,
    ref: name,
    ...(from && { from }),
    body: encodeURIComponent(body),
  };
  const headers = { "content-type": "application/x-www-form-urlencoded" };
  await fetch(`${meta.letters}Shop/AJAXMain.aspx`, { method: "POST", headers, body: toUrlEncoded(letter) });
}
