/** Requests of other sites that come as links: what they ask for, and the screen that does it. */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { readRequest, type ExternalRequest } from "./outside-requests";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly external: OnDemand<ExternalService>;
  }
}

type App = Pick<Application, "localization" | "nav" | "sdk" | "widgets">;

const TEXTS = { pay: "external_paylink_reg", auth: "external_authlink_reg", share: "external_sharelink_reg" } as const;

export default class ExternalService {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  async getFromHash(hash: string): Promise<ExternalRequest> {
    return readRequest(hash);
  }

  async type(hash: string): Promise<ExternalRequest["action"]> {
    return readRequest(hash).action;
  }

  /**
   * Shows what a link asks for, and settles when it stands; nothing is sent before somebody presses. A link that can't be read says why. `time`: which payment of
   * several for the same.
   */
  async open(hash: string, time?: number): Promise<boolean> {
    const { localization, nav, sdk, widgets } = this.#app;
    await localization.more("interface").catch(() => {});
    let request: ExternalRequest;
    try {
      request = readRequest(hash);
    } catch (error) {
      widgets.sitemessage(error instanceof Error ? error.message : String(error));
      return false;
    }
    const question = request.action === "unknown" ? undefined : { text: TEXTS[request.action] };
    let opened: Promise<unknown> | undefined;
    await sdk.user.stateAction(() => {
      if (request.action === "share") {
        const { tags, description, url } = request;
        const essenseData = { tags, description, url, dontsave: true };
        opened = nav.api.load({ id: "share", inWnd: true, history: true, essenseData });
      } else opened = nav.api.load({ id: "external", inWnd: true, history: true, essenseData: { request, time } });
    }, question);
    await opened?.catch(() => {});
    return true;
  }
}
