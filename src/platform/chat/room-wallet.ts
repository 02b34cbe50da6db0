/**
 * Payments and gifts from a room of the chat: what is paid is posted in that room. The wallet's windows don't learn
 * which room it is, so that no address, link or mini-app can name one to them.
 */
import { CodedError } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import type { EssenseData, ScreenAnswers } from "../../frame/load-record";
import { txidnodestorage } from "../../net/proxy-request";
import type { ChatCore } from "./core";

interface InRoom {
  readonly roomid?: string;
  /** With `false` nothing is posted. */
  readonly share?: boolean;
}
type GiftWish = InRoom & Pick<EssenseData<"donate">, "donatemode" | "receiver" | "send">;
type PaymentWish = InRoom & Pick<EssenseData<"wallet">, "address" | "amount" | "message">;

interface Host {
  readonly app: Pick<Application, "localization" | "meta" | "nav" | "user" | "widgets">;
  readonly core: ChatCore | undefined;
  shareInChat(room: string, url: string): Promise<void>;
}

/** Each method opens a window, and answers nothing when that was closed without paying. */
export class RoomWallet {
  readonly #chat: Host;

  constructor(chat: Host) {
    this.#chat = chat;
  }

  /** Fails with "donateself" when the receiver is the person. */
  async donate(wish: GiftWish): Promise<(Omit<GiftWish, "send"> & ScreenAnswers["donate"]) | undefined> {
    const { localization, nav, user, widgets } = this.#chat.app;
    const { send = true, ...rest } = wish;
    const { receiver, donatemode = false } = rest;
    if (user.isItMe(receiver)) {
      await localization.more("interface").catch(() => {});
      widgets.sitemessage(localization.e("donateself"));
      throw new CodedError("donateself");
    }
    const { sendclbk, closed } = this.#posting(wish, withNode);
    const gift = await nav.api
      .ask("donate", { receiver, send, donatemode, value: 1, min: 0.5, sendclbk })
      .finally(closed);
    return gift && { ...rest, ...gift };
  }

  send(wish: PaymentWish = {}): Promise<ScreenAnswers["wallet"] | undefined> {
    const { address = "", amount = 0, message = "" } = wish;
    const { sendclbk, closed } = this.#posting(wish);
    return this.#chat.app.nav.api
      .ask("wallet", { api: true, action: "send", address, amount, message, sendclbk })
      .finally(closed);
  }

  /** Coins are bought elsewhere: this window pays nothing that a room could hear of. */
  buy(): Promise<ScreenAnswers["wallet"] | undefined> {
    return this.#chat.app.nav.api.ask("wallet", { api: true, action: "buy" });
  }

  #posting({ roomid, share }: InRoom, name = (txid: string) => txid) {
    const { meta, user } = this.#chat.app;
    const payer = user.address.value;
    let isOpen = true;
    const post = async (txid: string) => {
      // If another account has signed in since, it may not be in that room
      if (!roomid || share === false || !user.isItMe(payer)) return;
      const link = `${meta.protocol}://i?stx=${name(txid)}`;
      if (isOpen) await this.#chat.shareInChat(roomid, link);
      // The window is closed, and the person may be typing elsewhere: this posts the link without showing the chat
      else await this.#chat.core?.mtrx?.shareInChat(roomid, { urls: [link] });
    };
    return {
      // If posting fails nobody is told: the coins have gone, and people would pay again
      sendclbk: ({ txid }: { readonly txid: string }) => void post(txid).catch(() => {}),
      closed: () => void (isOpen = false),
    };
  }
}

/**
 * Adds to a transaction's id the node that has taken it, since that one knows it before all others. Its name comes from
 * a proxy, so it is encoded.
 */
function withNode(txid: string): string {
  const node = txidnodestorage.get(txid);
  return node ? `${txid}&node=${encodeURIComponent(node).replaceAll("%3A", ":")}` : txid;
}
