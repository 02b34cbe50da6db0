/**
 * The node that belongs to a proxy, for people who keep one: it is installed, updated and switched on here, and its
 * wallet filled and emptied. The proxy does all of it; this screen gives commands and shows what the proxy tells.
 * Everybody else reads what a node is, and where to get one.
 */
import type { Scope } from "../../base/scope";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { Administration, Refused, type ServerReport, type ServerSettings } from "../../net/administration";
import type { Proxy16 } from "../../net/proxy";
import { copycleartext } from "../../page/clipboard";
import { ServerOrders } from "../../platform/settings/server-orders";
import { html } from "../../ui/html";
import { keepFocusIn } from "../../ui/kept-focus";
import type { WindowDescriptor } from "../../ui/widgets";
import { Installation } from "./installation";
import { Pace } from "./pace";
import { index, type Data, type Work } from "./templates";
import { withdraw } from "./withdrawing";
import "../../ui/kit/desk.css";
import "../../ui/kit/figures.css";
import "../../ui/kit/progress.css";
import "../../ui/kit/settings.css";
import "../../ui/kit/systems.css";
import "./index.css";

export default nModule("nodecontrol", { create: (screen) => new NodeControl(screen), index });

/** Milliseconds between two looks while something goes on. Only some proxies tell by themselves. */
const LOOK = 4000;
/** Milliseconds until a server that has begun something says so. */
const BEGUN = 500;

class NodeControl {
  readonly #screen: Screen<"nodecontrol">;
  #scope: Scope | undefined;
  #stands: OpeningOf["stands"] = "page";
  #orders: ServerOrders | undefined;
  #report: ServerReport | undefined;
  #settings: ServerSettings | undefined;
  #isSilent = false;
  #pace = new Pace();
  /** Commands that were begun here and aren't over. */
  #works = new Set<Work>();
  #looks = 0;
  /** The latest look that has its answer. */
  #answered = 0;
  /** Where the list of downloads stands, or will. */
  #downloads: HTMLElement | undefined;
  #stopLooking = () => {};
  #show = () => {};

  constructor(screen: Screen<"nodecontrol">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    return { class: "normalizedmobile", label: this.#screen.e("easyNode_e10000"), noButtons: true };
  }

  async getdata({ essenseData, scope, stands }: OpeningOf<"nodecontrol">): Promise<Data> {
    const { e, widgets } = this.#screen;
    this.#scope = scope;
    this.#stands = stands;
    this.#report = this.#settings = undefined;
    this.#isSilent = false;
    this.#pace = new Pace();
    this.#works = new Set();
    this.#show = () => {};
    const proxy = essenseData.proxy ?? (await this.#findOwn());
    const refresh = () => this.#read();
    this.#orders = proxy && new ServerOrders(new Administration(proxy), { e, widgets, refresh });
    return this.#data;
  }

  init({ draw, el, scope }: Started<"nodecontrol", Data>): void {
    this.#show = () => {
      if (scope.closed) return;
      draw(this.#data);
      void this.#showDownloads(el);
    };
    keepFocusIn(el, scope);
    this.#orders?.server.follow(scope, {
      report: (report) => this.#take(report),
      settings: (settings) => {
        this.#settings = settings;
        this.#show();
      },
      moved: this.#look,
    });
    scope.hear(this.#screen.iclbks, this.#look);
    this.#look();
    this.#show();
  }

  /** Finds the proxy on the same computer, which people with the desktop's application may have. */
  async #findOwn(): Promise<Proxy16 | undefined> {
    const { api, app } = this.#screen;
    if (app.shell.kind !== "desktop") return undefined;
    await api.initIf();
    const own = api.get.direct();
    return own?.localnodes ? undefined : own;
  }

  get #isManager(): boolean {
    const { user } = this.#screen;
    return this.#orders?.server.isAdministrator(user.address.value, this.#report) ?? false;
  }

  // What the proxy tells

  readonly #look = (): void => void this.#read().catch(() => {});

  async #read(): Promise<void> {
    const [scope, server] = [this.#scope, this.#orders?.server];
    if (!server || !scope) return;
    const look = ++this.#looks;
    // An answer counts also if another look has begun meanwhile: somebody may be waiting for it to move coins. Only one
    // that is older than the last answer doesn't
    const isLate = () => scope.closed || look < this.#answered;
    try {
      const report = await server.report();
      if (isLate()) return;
      this.#answered = look;
      this.#take(report);
      // If the settings can't be read now, the last ones stay
      const settings = this.#isManager ? await server.settings().catch(() => this.#settings) : undefined;
      if (isLate()) return;
      this.#settings = settings;
    } catch (error) {
      if (!isLate()) {
        this.#isSilent = true;
        this.#lookAgain();
      }
      throw error;
    } finally {
      this.#show();
    }
  }

  #take(report: ServerReport): void {
    this.#report = report;
    this.#isSilent = false;
    if (report.ownNode) this.#pace.see(report.ownNode.state, Date.now());
    this.#endInstallation();
    this.#lookAgain();
    this.#show();
  }

  /** Looks again after a while, if something goes on whose end people want to see, or the proxy is silent. */
  #lookAgain(): void {
    this.#stopLooking();
    const { doing = "", state } = this.#report?.ownNode ?? {};
    const isLearning = state !== undefined && state.height > 0 && state.height < state.goal;
    if (this.#works.size === 0 && doing === "" && !isLearning && !this.#isSilent) return;
    const scope = this.#scope;
    this.#stopLooking = scope?.timeout(() => (document.hidden ? this.#lookAgain() : this.#look()), LOOK) ?? (() => {});
  }

  /** Fills the place that tells people without a node where to get one. */
  async #showDownloads(el: HTMLElement): Promise<void> {
    await new Promise((drawn) => requestAnimationFrame(drawn));
    const place = el.querySelector<HTMLElement>(".node-downloads");
    if (!place || place === this.#downloads || this.#scope?.closed) return;
    this.#downloads = place;
    await this.#screen.embed("applications", place, { key: "node" }).catch(() => (this.#downloads = undefined));
  }

  // What people do

  /** Gives a command. The section that it belongs to is locked until it is over, whatever comes of it. */
  async #work<Answer>(
    work: Work,
    command: (server: Administration) => Promise<Answer>,
    telling?: Parameters<ServerOrders["run"]>[1],
  ): Promise<Answer | undefined> {
    const orders = this.#orders;
    const works = this.#works;
    if (!orders || works.has(work)) return undefined;
    works.add(work);
    this.#lookAgain();
    this.#scope?.timeout(() => works.has(work) && this.#look(), BEGUN);
    this.#show();
    const done = await orders.run(() => command(orders.server), telling);
    works.delete(work);
    this.#show();
    return done?.answer;
  }

  get #installation(): Installation {
    const { host = "", direct = false } = this.#orders?.server.proxy ?? {};
    return new Installation(this.#screen.user.address.value, direct ? "" : host);
  }

  async #install(): Promise<void> {
    if (!(await this.#orders?.ask(this.#screen.e("easyNode_e10054")))) return;
    const installation = this.#installation;
    installation.begin();
    await this.#work("install", async (server) => {
      try {
        await server.command("node.install", {});
      } catch (error) {
        // The person has broken the installation off, and needn't be told
        if (!installation.end()) return;
        // Without an answer the installation may still go on
        if (!(error instanceof Refused)) installation.begin();
        throw error;
      }
      if (installation.end()) await server.command("set.node.enabled", { enabled: true });
    });
  }

  /** Switches the node on after an installation whose end this page hasn't seen. */
  #endInstallation(): void {
    const { doing = "", isInstalled = false } = this.#report?.ownNode ?? {};
    if (!isInstalled || doing || !this.#isManager || this.#works.has("install") || !this.#installation.end()) return;
    void this.#work("switch", (server) => server.command("set.node.enabled", { enabled: true }));
  }

  async #breakOff(): Promise<void> {
    const installation = this.#installation;
    const isOwed = installation.end();
    await this.#work("break", async (server) => {
      try {
        await server.command("node.breakInstall", {});
      } catch (error) {
        if (isOwed) installation.begin();
        throw error;
      }
    });
  }

  async #update(): Promise<void> {
    if (await this.#orders?.ask(this.#screen.e("easyNode_e10051")))
      await this.#work("update", (server) => server.command("node.update", { all: "all" }));
  }

  async #remove(withData: boolean): Promise<void> {
    const question = this.#screen.e(withData ? "easyNode_e10052" : "easyNode_e10053");
    if (await this.#orders?.ask(question, "danger"))
      await this.#work("remove", (server) => server.command("node.delete", withData ? { all: true } : {}));
  }

  /** Switches the node on or off. The menu stays open until that is done. */
  #switch(anchor: HTMLElement): void {
    const { e, widgets } = this.#screen;
    const enabled = this.#settings?.node.isOn !== true;
    const action = async (done: () => void) => {
      const answer = await this.#work("switch", async (server) => {
        await server.command("set.node.enabled", { enabled });
        return true;
      });
      if (answer) done();
    };
    const text = e(enabled ? "easyNode_e10040" : "easyNode_e10039");
    widgets.menuDialog({ header: this.#orders?.title ?? "", anchor, items: [{ text, action }] });
  }

  async #setUsualPaths(): Promise<void> {
    if (await this.#orders?.ask(this.#screen.e("easyNode_e10055")))
      await this.#work("paths", (server) => server.command("set.node.defaultPaths", {}), { isLong: true });
  }

  async #export(): Promise<void> {
    const { e, widgets } = this.#screen;
    const file = await this.#work("export", (server) => server.saveWallet(), { inItsWords: true });
    if (file) widgets.sitemessage(`${e("easyNode_e10041")} ${file}`);
  }

  async #import(): Promise<void> {
    const { e, widgets } = this.#screen;
    const command = async (server: Administration) => {
      await server.command("set.node.importWallet", {});
      return true;
    };
    if (await this.#work("import", command, { inItsWords: true })) widgets.sitemessage(e("easyNode_e10042"));
  }

  async #deposit(): Promise<void> {
    const address = await this.#work("deposit", (server) => server.depositAddress(), { inItsWords: true });
    if (address) this.#offer("easyNode_e10043", address);
  }

  async #withdraw(): Promise<void> {
    const orders = this.#orders;
    const works = this.#works;
    if (!orders || works.has("withdraw")) return;
    // Locked from the first press on: the form may have to wait for the server
    works.add("withdraw");
    this.#show();
    try {
      const balanceNow = () => {
        const wallet = this.#isSilent ? undefined : this.#report?.ownNode?.wallet;
        // What comes back from a payment is on its way for a while
        return wallet && wallet.balance + wallet.staked + wallet.unconfirmed;
      };
      await withdraw(this.#screen, orders, balanceNow, (txid) => this.#offer("easyNode_e10050", txid));
    } finally {
      works.delete("withdraw");
      this.#show();
    }
  }

  /** Shows an address or a transaction's id, for people to copy. */
  #offer(label: "easyNode_e10043" | "easyNode_e10050", text: string): void {
    const { e, widgets } = this.#screen;
    widgets.dialog({
      header: this.#orders?.title ?? "",
      html: html`<p>
        ${e(label)} <strong class="node-copied"><bdi>${text}</bdi></strong>
      </p>`,
      btn1text: e("dcopyToClipboard"),
      btn2text: e("dcancel"),
      success: () => void copycleartext(text).then((isCopied) => isCopied && widgets.sitemessage(e("successcopied"))),
    });
  }

  get #data(): Data {
    const { nav } = this.#screen;
    const server = this.#orders?.server;
    return {
      stands: this.#stands,
      server: server?.name,
      isSilent: this.#isSilent,
      report: this.#report,
      settings: this.#settings,
      isManager: this.#isManager,
      hoursLeft: this.#pace.hoursLeft,
      works: this.#works,
      on: {
        learn: () =>
          void nav.api.load({ id: "easynode", href: "easynode", inWnd: true, history: true }).catch(() => {}),
        // The desktop's own proxy is only looked for when the page begins
        look: server ? this.#look : () => location.reload(),
        install: () => void this.#install(),
        breakOff: () => void this.#breakOff(),
        update: () => void this.#update(),
        remove: (withData) => void this.#remove(withData),
        switch: ({ currentTarget }) => this.#switch(currentTarget as HTMLElement),
        choosePath: (path) => void this.#work(path, (proxy) => proxy.command(`set.node.${path}`, {})),
        setUsualPaths: () => void this.#setUsualPaths(),
        check: () => void this.#work("check", (proxy) => proxy.command("set.node.check", {}), { isLong: true }),
        export: () => void this.#export(),
        import: () => void this.#import(),
        deposit: () => void this.#deposit(),
        withdraw: () => void this.#withdraw(),
      },
    };
  }
}
