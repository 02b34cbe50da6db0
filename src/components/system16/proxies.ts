/**
 * Which proxy the console watches and which one the application uses, chosen from one list; and the person's own
 * proxies in it.
 */
import type { Scope } from "../../base/scope";
import { isHost } from "../../base/hosts";
import type { Screen } from "../../frame/screen";
import { proxyId, type Proxy16 } from "../../net/proxy";
import { words } from "../../net/server-report";
import { isBlockedByTor, useProxy } from "../../platform/settings/proxy-choice";
import { focused, offerFocus, takeFocus } from "../../ui/focus";
import { Form } from "../../ui/forms/form";
import { line } from "../../ui/forms/text-fields";
import { html, icon, nothing, type Template } from "../../ui/html";
import { draw } from "../../ui/insert";
import type { WindowButton, Wnd } from "../../ui/widgets";
import { isWorking, working } from "../../ui/working";
import { CONSOLE } from "./captions";
import { serverMark } from "./templates";

export interface ProxyChoiceHost {
  /** Ends with the console. */
  scope(): Scope | undefined;
  watched(): Proxy16 | undefined;
  watch(proxy: Proxy16 | undefined): void;
  /**
   * Called when something about the proxies has changed. `edited`: this one has other places now, where another server
   * may answer.
   */
  changed(edited?: Proxy16): void;
}

interface List {
  readonly header: string;
  marked(): Proxy16 | undefined;
  /** Answers false if the list has to stay open. */
  choose(proxy: Proxy16): boolean | Promise<boolean>;
}

const PORTS = { https: "8899", wss: "8099" };

export class ProxyChoice {
  readonly #screen: Screen<"system16">;
  readonly #host: ProxyChoiceHost;
  #isComing = false;

  constructor(screen: Screen<"system16">, host: ProxyChoiceHost) {
    this.#screen = screen;
    this.#host = host;
  }

  async chooseWatched(): Promise<void> {
    await this.#open({
      header: CONSOLE.watch,
      marked: () => this.#host.watched(),
      choose: (proxy) => {
        this.#host.watch(proxy);
        return true;
      },
    });
  }

  async chooseUsed(): Promise<void> {
    const { api, app, e, widgets } = this.#screen;
    await this.#open({
      header: CONSOLE.use,
      marked: () => api.get.current(),
      choose: async (proxy) => {
        const isUsed = await useProxy(app, proxy);
        if (isUsed) this.#host.watch(api.get.current());
        else {
          const isBlocked = !proxy.direct && (await isBlockedByTor(app));
          widgets.sitemessage(isBlocked ? e("torusing_blocked", e("torusing_neveruse")) : CONSOLE.notReached);
        }
        return isUsed;
      },
    });
  }

  async #open(list: List): Promise<void> {
    const { api, e } = this.#screen;
    const show = () => {
      const [area] = wnd?.find(".wndcontent") ?? [];
      if (!area) return;
      draw(area, this.#rows(list, { show, look, close: () => wnd?.close?.() }));
      // The focus may have been on the row of a proxy that is gone
      if (!focused()) takeFocus(area);
    };
    /** Asks all proxies whether they answer. Nodes are asked only by people who want to use them. */
    const look = (added?: string) => {
      show();
      const row = api.get.proxies().findIndex(({ id }) => id === added);
      // The focus goes to the new row: on the button that has opened the form, a second Enter would open an empty one
      wnd?.find(".proxy-row")[row]?.focus();
      for (const proxy of api.get.proxies()) if (!proxy.direct) proxy.api.ping().then(show, show);
    };
    const wnd = await this.#window({
      header: list.header,
      content: this.#rows(list, { show, look, close: () => wnd?.close?.() }),
      buttons: {
        close: { html: e("close"), action: "close" },
        add: { html: e("e13054"), fn: () => void this.#write(undefined, look) },
      },
    });
    if (wnd) look();
  }

  async #window(
    descriptor: Parameters<Screen["widgets"]["wnd"]>[0] & { readonly buttons: Readonly<Record<string, WindowButton>> },
  ): Promise<Wnd | undefined> {
    const { widgets } = this.#screen;
    // The code for windows may still be loading, and each window comes with the next frame. A second press before that
    // opens no second window
    if (this.#isComing) return undefined;
    this.#isComing = true;
    await widgets.prepare().finally(() => requestAnimationFrame(() => (this.#isComing = false)));
    const scope = this.#host.scope();
    if (!scope || scope.closed) return undefined;
    const leave = scope.own(() => wnd.close?.());
    const wnd = widgets.wnd({ class: "normalizedmobile", ...descriptor, onclose: () => leave() });
    return wnd;
  }

  #rows(list: List, on: Readonly<Record<"show" | "look" | "close", () => void>>): Template {
    const { api, e } = this.#screen;
    const proxies = api.get.proxies();
    if (proxies.length === 0) return html`<p class="empty">${e("e13050")}</p>`;
    const [marked, used] = [list.marked(), api.get.current()];
    const choose = async (proxy: Proxy16, { currentTarget }: Event) => {
      const row = currentTarget as HTMLElement;
      const others = row.closest("ul")?.querySelectorAll("button") ?? [];
      if (proxy === list.marked() || [...others].some(isWorking)) return;
      if (api.get.byid(proxy.id) !== proxy) return void this.#screen.widgets.sitemessage(CONSOLE.gone);
      if (await working(row, Promise.resolve(list.choose(proxy)))) on.close();
      // The proxy didn't answer, and its row says so now
      else on.show();
    };
    const row = (proxy: Proxy16) => {
      const name = words(proxy.get.name());
      const state = proxy.pingerror ? CONSOLE.noAnswer : proxy.successping ? CONSOLE.answers : "";
      return html`
        <li class="proxy-row" tabindex="-1">
          <button
            class="list-row"
            aria-current=${proxy === marked ? "true" : nothing}
            @click=${(event: Event) => void choose(proxy, event).catch(reportError)}
          >
            ${serverMark(proxy.pingerror, proxy.successping)}
            <span class="person-text">
              <strong class="proxy-name"><bdi>${name}</bdi></strong>
              <span class="person-note">${[state, proxy === used && CONSOLE.used].filter(Boolean).join(" · ")}</span>
            </span>
            ${proxy === marked ? icon("check") : nothing}
          </button>
          ${
            proxy.user
              ? html`<button
                    class="icon-button"
                    aria-label=${CONSOLE.edit(name)}
                    @click=${() => void this.#write(proxy, on.look)}
                  >
                    ${icon("pencil-simple")}</button
                  ><button
                    class="icon-button"
                    aria-label=${CONSOLE.remove(name)}
                    @click=${() => void this.#remove(proxy).then(on.show)}
                  >
                    ${icon("trash")}
                  </button>`
              : nothing
          }
        </li>
      `;
    };
    return html`
      <ul class="list proxy-list">
        ${proxies.map(row)}
      </ul>
    `;
  }

  /** Removes a proxy from the list. Answers whether it is gone. */
  async #remove(proxy: Proxy16): Promise<boolean> {
    const { api, e, widgets } = this.#screen;
    const header = html`<bdi>${words(proxy.get.name())}</bdi>`;
    const answers = { btn1text: e("dyes"), btn2text: e("dno"), btn1kind: "danger" } as const;
    if (!(await widgets.ask(e("e13059"), { header, ...answers }))) return false;
    // The proxy may have moved while the question stood
    if (api.get.byid(proxy.id) === proxy) api.removeproxy(proxy.id);
    this.#host.changed();
    return true;
  }

  /** The form for a new proxy, or for other places of one that is there. */
  async #write(edited: Proxy16 | undefined, done: (added?: string) => void): Promise<void> {
    const { e } = this.#screen;
    const digits = { mask: (typed: string) => typed.replaceAll(/\D/g, "") };
    const form = new Form(
      e,
      () => ({
        host: line({ label: e("e13056"), placeholder: "0.0.0.0", value: edited?.host ?? "" }),
        port: line(
          { label: CONSOLE.rpcPort, placeholder: PORTS.https, value: String(edited?.port ?? PORTS.https) },
          digits,
        ),
        wss: line({ label: CONSOLE.wsPort, placeholder: PORTS.wss, value: String(edited?.wss ?? PORTS.wss) }, digits),
      }),
      { draw: () => show() },
    );
    const submit = (event: Event) => {
      event.preventDefault();
      wnd?.find('[bi="save"]')[0]?.click();
    };
    const content = () => html`
      <form class="stack" @submit=${submit}>
        ${form.draw()}
        <button type="submit" hidden></button>
      </form>
    `;
    const show = () => {
      const [area] = wnd?.find(".wndcontent") ?? [];
      if (area) draw(area, content());
    };
    const end = (opened: Wnd, added?: string) => {
      opened.close?.();
      this.#host.changed(edited);
      done(added);
    };
    const wnd = await this.#window({
      header: e(edited ? "e13055" : "e13054"),
      content: content(),
      buttons: {
        close: { html: e("close"), action: "close" },
        ...(edited && {
          delete: {
            html: e("delete"),
            kind: "danger",
            fn: async (_, opened) => {
              if (await this.#remove(edited)) end(opened);
            },
          },
        }),
        save: {
          html: e(edited ? "save" : "add"),
          kind: "strong",
          fn: async (_, opened) => {
            const saved = await this.#save(form.values, edited, opened);
            if (saved) end(opened, saved.id);
          },
        },
      },
      clbk: () => offerFocus(form.control("host")),
    });
  }

  /** Answers nothing if the proxy couldn't be saved; the person has been told why. */
  async #save(
    { host: typed, port, wss }: { readonly host: string; readonly port: string; readonly wss: string },
    edited: Proxy16 | undefined,
    wnd: Wnd,
  ): Promise<Proxy16 | undefined> {
    const { api, e, widgets } = this.#screen;
    const refuse = (why: string) => void widgets.sitemessage(why);
    if (!typed || !port || !wss) return refuse(e("e13057"));
    if (!isHost(typed)) return refuse(CONSOLE.host);
    const record = { host: typed.toLowerCase(), port, wss, user: true };
    if (api.get.byid(proxyId(record))) return refuse(e("e13058"));
    try {
      await api.unlisted(record).api.ping();
    } catch {
      return refuse(CONSOLE.notReached);
    }
    // Somebody who has closed the window meanwhile doesn't want the proxy any more
    if (!wnd.close) return undefined;
    return (edited ? api.editproxy(edited.id, record) : api.addproxy(record)) ?? refuse(CONSOLE.notAdded);
  }
}
