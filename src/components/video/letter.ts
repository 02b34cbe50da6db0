/** Puts somebody on the makers' mailing list. */
import type { Application } from "../../frame/application";
import { toUrlEncoded } from "../../page/requests";
import { CodedError } from "../../base/coded-error";

/** The letter that the makers' office answers with. */
const TEMPLATE = "4";

/** Fails unless the office has taken it. */
export async function sendLetter(
  { localization, meta }: Pick<Application, "localization" | "meta">,
  { email, name }: { readonly email: string; readonly name: string },
): Promise<void> {
  const letter = {
    Email: email,
    Name: name,
    Lang: localization.key || "en",
    Action: "ADDTOMAILLIST",
    TemplateID: TEMPLATE,
  };
  const headers = { "content-type": "application/x-www-form-urlencoded" };
  const answer = await fetch(`${meta.letters}Shop/AJAXMain.aspx`, {
    method: "POST",
    headers,
    body: toUrlEncoded(letter),
  });
  if (!answer.ok) throw new CodedError(answer.status);
}
