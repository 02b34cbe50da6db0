/**
 * The console of proxies, for the people who keep the network alive. It watches one server: that of the application,
 * until they want to see another one. `watching.ts` and the panels have what it shows and changes there. Each command
 * belongs to the server for which it was begun.
 */
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { Proxy16 } from "../../net/proxy";
import { keepFocusIn } from "../../ui/kept-focus";
import type { WindowDescriptor } from "../../ui/widgets";
import { isWorking, working } from "../../ui/working";
import { firstChoices } from "./charts";
import { forkPanel } from "./panels/fork";
import { botsPanel, transactionsPanel } from "./panels/listed";
import { nodesPanel, ownNodePanel } from "./panels/nodes";
import { pushPanel } from "./panels/push";
import { serverPanel } from "./panels/server";
import { translationPanel } from "./panels/translation";
import { videoServersPanel } from "./panels/video-servers";
import { walletsPanel } from "./panels/wallets";
import { ProxyChoice } from "./proxies";
import { index, type Data } from "./templates";
import { Watching, type WatchingHost } from "./watching";
import "../../ui/kit/desk.css";
import "../../ui/kit/feedback.css";
import "../../ui/kit/figures.css";
import "../../ui/kit/money.css";
import "./index.css";

const PANELS = [
  nodesPanel,
  videoServersPanel,
  serverPanel,
  walletsPanel,
  pushPanel,
  forkPanel,
  translationPanel,
  ownNodePanel,
  botsPanel,
  transactionsPanel,
];

export default nModule("system16", { create: (screen) => new ProxyConsole(screen), index });

class ProxyConsole {
  readonly #screen: Screen<"system16">;
  readonly #proxies: ProxyChoice;
  #started: Started<"system16", Data> | undefined;
  #stands: OpeningOf["stands"] = "part";
  #host = this.#makeHost();
  #watching: Watching | undefined;
  /** Something has changed while nobody could see the console: it still has to be drawn. */
  #isDue = false;

  constructor(screen: Screen<"system16">) {
    this.#screen = screen;
    this.#proxies = new ProxyChoice(screen, {
      scope: () => this.#started?.scope,
      watched: () => this.#watching?.proxy,
      watch: (proxy) => {
        if (proxy && proxy === this.#watching?.proxy) void this.#watching.reload();
        else this.#watch(proxy);
      },
      changed: (edited) => this.#lookAround(edited),
    });
  }

  get wnd(): WindowDescriptor {
    return { header: this.#screen.e("rsystem"), class: "normalizedmobile", noButtons: true };
  }

  getdata({ stands }: OpeningOf<"system16">): Data {
    this.#stands = stands;
    this.#started = undefined;
    this.#watching = undefined;
    this.#host = this.#makeHost();
    return this.#data;
  }

  async init(started: Started<"system16", Data>): Promise<void> {
    this.#started = started;
    const { el, scope } = started;
    const { api, errors } = this.#screen;
    keepFocusIn(el, scope);
    scope.listen(document, "visibilitychange", () => this.#isDue && this.#draw());
    scope.hear(errors.clbks, ({ proxy }) => {
      if (!proxy && this.#watching?.isSilent) void this.#watching.reload();
    });
    await api.initIf();
    if (!scope.closed) this.#watch(api.get.current());
  }

  #watch(proxy: Proxy16 | undefined): void {
    const { scope } = this.#started ?? {};
    if (!scope || scope.closed) return;
    this.#watching?.scope.close();
    this.#watching = proxy && new Watching(proxy, scope, this.#host);
    this.#draw();
    void this.#watching?.reload();
  }

  /**
   * The list of proxies has changed, or the application uses another one. The console goes on with the server that it
   * watches, unless that was removed or changed.
   */
  #lookAround(edited?: Proxy16): void {
    const { api } = this.#screen;
    const watched = this.#watching?.proxy;
    if (!watched || !api.get.proxies().includes(watched)) this.#watch(api.get.current());
    else if (watched === edited) this.#watch(watched);
    else this.#draw();
  }

  #makeHost(): WatchingHost {
    return {
      screen: this.#screen,
      panels: PANELS,
      charts: firstChoices(),
      folded: new Map(),
      draw: () => this.#draw(),
      watchAnew: (proxy) => this.#watch(proxy),
      reload: async (proxy) => {
        if (this.#watching?.proxy === proxy) await this.#watching.reload();
      },
    };
  }

  #draw(): void {
    this.#isDue = document.hidden;
    if (!this.#isDue) this.#started?.draw(this.#data);
  }

  get #data(): Data {
    return {
      stands: this.#stands,
      isReady: this.#started !== undefined,
      watching: this.#watching,
      used: this.#screen.api.get.current(),
      on: {
        watch: () => void this.#proxies.chooseWatched().catch(() => {}),
        use: () => void this.#proxies.chooseUsed().catch(() => {}),
        again: ({ currentTarget }) => {
          const button = currentTarget as HTMLElement;
          if (this.#watching && !isWorking(button)) void working(button, this.#watching.reload());
        },
      },
    };
  }
}
