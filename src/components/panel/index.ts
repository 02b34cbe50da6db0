/**
 * The home screen's right side: what goes on elsewhere, as far as the person wants to see it. Each part comes by
 * itself, or not at all.
 */
import { onceEach } from "../../base/wishes";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { html } from "../../ui/html";
import { near } from "../../ui/near";
import type { PanelOptions } from "./options";
import "./index.css";

export default nModule("panel", {
  create: (screen) => new Panel(screen),
  index: () => html`
    <div class="side-panel">
      <div data-part="lastcomments"></div>
      <div data-part="staking"></div>
    </div>
  `,
});

class Panel {
  readonly #screen: Screen<"panel">;
  #options: PanelOptions = {};

  constructor(screen: Screen<"panel">) {
    this.#screen = screen;
  }

  getdata({ essenseData }: OpeningOf<"panel">): object {
    this.#options = essenseData;
    return {};
  }

  /** Settles at once. What somebody changes in the settings counts from the next opening on. */
  init({ el, scope }: Started<"panel">): void {
    const { app, iclbks, sdk } = this.#screen;
    const { vidgetlastcomments, vidgetstaking } = sdk.usersettings.meta;
    const place = (name: string) => el.querySelector<HTMLElement>(`[data-part="${name}"]`);
    const [comments, staking] = [place("lastcomments"), place("staking")];
    const { renderclbk } = this.#options;
    const [hasComments, hasStaking] = [vidgetlastcomments.value, vidgetstaking.value];
    const once = onceEach();
    let above: Promise<unknown> | undefined;
    const fill = () => {
      if (comments && hasComments)
        once(
          "comments",
          () => (above = this.#screen.embed("lastcomments", comments, renderclbk ? { renderclbk } : {})),
        );
      if (staking && hasStaking && !app.zeltdisable)
        once("staking", async () => {
          // Waits for the comments above, which would move it. It is loaded only when it comes near, since few scroll
          // down to it
          await above?.catch(() => {});
          await near(staking, scope);
          await this.#screen.embed("staking", staking, {});
        });
    };
    fill();
    scope.hear(iclbks, fill);
  }
}
