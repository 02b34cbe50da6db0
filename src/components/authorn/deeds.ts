/** What can be done on an author's page beside following: talk to them, send coins, tell others of them, complain. */
import type { Screen } from "../../frame/screen";
import { authorHref, nameOf } from "../../cards/person";
import { siteOf } from "../../frame/links";
import type { LoadRecord } from "../../frame/load-record";
import type { ScreenId } from "../../frame/screen-ids";
import { copycleartext } from "../../page/clipboard";
import type { IconName } from "../../ui/icon-names";
import type { MenuItem } from "../../ui/widgets";
import type { People } from "./frames";
import { listOptions } from "./relations";

export class AuthorDeeds {
  readonly #screen: Screen<"authorn">;
  readonly #author: string;

  constructor(screen: Screen<"authorn">, author: string) {
    this.#screen = screen;
    this.#author = author;
  }

  // ---------- What is offered ----------

  get canChat(): boolean {
    const { platform, app } = this.#screen;
    return platform.matrixchat.startchat !== undefined && !app.television;
  }

  get canSend(): boolean {
    return !this.#screen.app.zeltdisable;
  }

  /** Coins a month for the posts that the author writes for subscribers; 0 where those can't be bought. */
  get price(): number {
    const { app, user, zsdk } = this.#screen;
    const isOffered = !app.zeltdisable && !app.paidsubscriptiondisable;
    return isOffered && user.getstate() === 1 ? (zsdk.accSet.get(this.#author)?.paidsubscription ?? 0) : 0;
  }

  /** Asks whether the person pays the author. The page is drawn again once that is known. */
  askIfPaid(): void {
    const { sdk, user } = this.#screen;
    if (this.price > 0 && !user.isItMe(this.#author))
      void sdk.paidsubscription.checkvisibilityStrong(this.#author).catch(() => {});
  }

  // ---------- For everybody ----------

  copy = async (text: string): Promise<void> => {
    const { widgets, e } = this.#screen;
    if (await copycleartext(text)) widgets.sitemessage(e("successcopied"));
  };

  share = (): void => {
    const { app, e, zsdk } = this.#screen;
    const profile = zsdk.userInfo.get(this.#author);
    const url = `${siteOf(app.options)}/${authorHref(zsdk.userInfo.getShortForm(this.#author))}`;
    this.#open({
      id: "socialshare2",
      history: true,
      essenseData: {
        url,
        caption: e("shareAuthor"),
        embedding: { type: "channel", id: this.#author },
        ...(profile && { sharing: profile.social() }),
      },
    });
  };

  /** Shows everybody of a list in a window. */
  people = async (list: People): Promise<void> => {
    try {
      const essenseData = await listOptions(this.#screen, this.#author, list);
      this.#open({ id: "userslist", history: true, essenseData });
    } catch (error) {
      this.#screen.platform.errorHandler(error);
    }
  };

  collections = (): void =>
    this.#open({ id: "collections", history: true, essenseData: { address: this.#author, count: 100 } });

  // ---------- With the author ----------

  chat = (): void => this.#signedIn(() => this.#screen.platform.matrixchat.startchat?.(this.#author));

  send = (isDonation = false): void =>
    this.#signedIn(() =>
      this.#open({
        id: "donate",
        essenseData: { receiver: this.#author, send: true, value: 1, min: 0.5, donatemode: isDonation },
      }),
    );

  subscribe = (): void =>
    this.#signedIn(() =>
      this.#open({ id: "getpaidsubscription", history: true, essenseData: { address: this.#author } }),
    );

  complain = (): void =>
    this.#signedIn(() => {
      const obj = this.#screen.zsdk.userInfo.get(this.#author);
      if (obj) this.#open({ id: "complain", essenseData: { item: "user", obj } });
    });

  menu = ({ currentTarget }: Event): void => {
    const { e, mobile, platform, widgets, zsdk } = this.#screen;
    const { api } = platform;
    const author = this.#author;
    const { follows, blocked } = api.bond(author);
    const item = (isShown: boolean, text: string, icon: IconName, act: () => unknown, style = ""): MenuItem[] =>
      isShown
        ? [
            {
              text,
              icon,
              ...(style && { class: style }),
              action: (done) => {
                mobile.vibration.small();
                done();
                act();
              },
            },
          ]
        : [];
    widgets.menuDialog({
      header: nameOf(zsdk.userInfo.getShortForm(author)),
      ...(currentTarget instanceof Element && { anchor: currentTarget }),
      items: [
        ...item(follows, e("unfollow"), "user-minus", () => api.unfollow(author)),
        ...item(this.canChat, e("startchat"), "chat-circle", this.chat),
        ...item(this.canSend, e("donate"), "hand-coins", () => this.send(true)),
        ...item(true, e("reportuser"), "flag", this.complain),
        ...item(blocked, e("unblockuser"), "prohibit", () => api.unblock(author)),
        ...item(!blocked, e("blockuser"), "prohibit", () => api.block(author), "menu-danger"),
      ],
    });
  };

  // ---------- With one's own page ----------

  get canManage(): boolean {
    return !this.#screen.app.mobileview;
  }

  /** Whether the person can sell subscriptions: only those of high reputation may. */
  get canSell(): boolean {
    const { app, zsdk } = this.#screen;
    const isOffered = !app.zeltdisable && !app.paidsubscriptiondisable;
    return isOffered && zsdk.userInfo.getShortForm(this.#author).reputation > 100;
  }

  edit = (): void => {
    if (this.canManage) this.#go("userpage?id=test");
    else this.#open({ id: "test", history: true, essenseData: { reloadOnly: true } });
  };

  manage = (): void => this.#go("userpage?id=ustate");

  accounts = (): void => this.#open({ id: "accounts", history: true, essenseData: { toaccpage: true } });

  sell = (): void => this.#open({ id: "managepaidsubscription", history: true, essenseData: {} });

  wallet = (): void => {
    if (this.canManage) this.#go("userpage?id=wallet");
    else this.#open({ id: "wallet", history: true });
  };

  videos = (): void => {
    if (this.canManage) this.#go("userpage?id=videoCabinet");
    else this.#open({ id: "videoCabinet", href: "videoCabinet", history: true });
  };

  #go(href: string): void {
    void this.#screen.nav.api.load({ href, history: true }).catch(() => {});
  }

  #open<Id extends ScreenId>(record: LoadRecord<Id>): void {
    void this.#screen.nav.api.load({ ...record, inWnd: true }).catch(() => {});
  }

  /** Visitors get an account first. */
  #signedIn(act: () => unknown): void {
    const { mobile, platform, sdk } = this.#screen;
    mobile.vibration.small();
    const work = sdk.user.stateAction(() => {
      void Promise.resolve(act()).catch((error: unknown) => platform.errorHandler(error));
    });
    work.catch((error: unknown) => platform.errorHandler(error));
  }
}
