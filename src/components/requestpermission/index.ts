/** The request window: what a mini-app wants to do. It says everything, and just that is done with the answer. */
import { isOnItsWay } from "../../apps/acts";
import type { PermissionQuestion } from "../../apps/questions";
import { nameOfApp } from "../../apps/records";
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen } from "../../frame/screen";
import type { WindowDescriptor } from "../../ui/widgets";
import { index, type Data } from "./templates";
import "../../ui/kit/insets.css";
import "../../ui/kit/money.css";
import "./index.css";

export default nModule("requestpermission", { create: (screen) => new RequestWindow(screen), index });

class RequestWindow {
  readonly #screen: Screen<"requestpermission">;
  #asker = "";

  constructor(screen: Screen<"requestpermission">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return {
      label: `${this.#asker} ${this.#screen.e("permissions_ask")}`,
      class: "requestpermissionWindow normalizedmobile maxheight withoutButtons",
      // A press beside the window was meant for the app, and refuses nothing
      noCloseBack: true,
    };
  }

  async getdata({ essenseData, stands }: OpeningOf<"requestpermission">): Promise<Data> {
    const { answer, app, redirect, sdk, zsdk } = this.#screen;
    if (!essenseData.application) {
      // Opened by its address alone, the screen has nothing to ask
      if (stands === "page") await redirect("index");
      throw notShown();
    }
    const question = essenseData as PermissionQuestion;
    this.#asker = nameOfApp(question.application);
    const { payment } = question.data ?? {};
    const { receivers = [] } = payment ?? {};
    // If nobody can tell the receivers' names, their addresses say enough
    if (receivers.length > 0)
      await sdk.users
        .get(
          receivers.map(({ address }) => address),
          true,
        )
        .catch(() => {});
    return {
      question,
      receivers: receivers.map(({ address, amount }) => ({ profile: zsdk.userInfo.getShortForm(address), amount })),
      isRepeated: payment !== undefined && (await isOnItsWay(app, question.application.id, payment)),
      answer: (word) => () => answer(word),
    };
  }
}
