/**
 * The wallet's windows as the chat opens them: what is paid from a room is posted there. The room stays here, and the windows never hear of
 * it: so no address, link or mini-app can name one.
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

/** Each answers nothing when its window was closed. */
export class RoomWallet {
  readonly #chat: Host;

  constructor(chat: Host) {
    this.#chat = chat;
  }

  /** Fails with "donateself". */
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
      // Whoever has signed in since has rooms of their own
      if (!roomid || share === false || !user.isItMe(payer)) return;
      const link = `${meta.protocol}://i?stx=${name(txid)}`;
      if (isOpen) await this.#chat.shareInChat(roomid, link);
      // Whoever has closed the window may be writing elsewhere by now: the chat doesn't come over that, nor takes the focus
      else await this.#chat.core?.mtrx?.shareInChat(roomid, { urls: [link] });
    };
    return {
      // The coins have gone all the same: word of a failure would make people pay again
      sendclbk: ({ txid }: { readonly txid: string }) => void post(txid).catch(() => {}),
      closed: () => void (isOpen = false),
    };
  }
}

/** The node that has taken a transaction knows it before all others. Its name is the proxy's word. */
function withNode(txid: string): string {
  const node = txidnodestorage.get(txid);
  return node ? `${txid}&node=${encodeURIComponent(node).replaceAll("%3A", ":")}` : txid;
}
