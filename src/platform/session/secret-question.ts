/** Asks first: whoever looks over the person's shoulder must not see their words. */
import type { Application } from "../../frame/application";

export async function showmykey(
  { localization, nav, widgets }: Pick<Application, "localization" | "nav" | "widgets">,
  { showsavelabel }: { readonly showsavelabel: boolean },
): Promise<void> {
  await localization.more("interface").catch(() => {});
  const { e } = localization;
  if (!(await widgets.ask(e("e13188"), { btn1text: e("e13261"), btn2text: e("e13262") }))) return;
  await nav.api.load({ id: "pkview", inWnd: true, history: true, essenseData: { showsavelabel } }).catch(() => {});
}
