/** The screens that the table names and nobody has built. The always-present ones among them leave their places empty. */
import { nModule, type ScreenModule } from "../../frame/module";
import type { ScreenId } from "../../frame/screen-ids";
import { html } from "../../ui/html";

export async function notBuilt(id: ScreenId, isAlwaysPresent = false): Promise<{ default: ScreenModule }> {
  const index = isAlwaysPresent ? () => html`` : (await import("./not-built")).notBuiltPage;
  return {
    default: nModule(id, {
      create: () => ({ getdata: () => ({}), wnd: { class: "normalizedmobile", label: id } }),
      index,
    }),
  };
}
