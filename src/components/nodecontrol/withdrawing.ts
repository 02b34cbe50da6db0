/**
 * Taking coins out of a node's wallet. While nobody knows what became of an earlier withdrawal it begins with that one,
 * and another one is a choice of its own: see `node-withdrawals.ts`.
 */
import { coinsOf } from "../../base/amounts";
import { waitPromise } from "../../base/wait";
import type { Screen } from "../../frame/screen";
import { exactCoins } from "../../platform/money/exact-coins";
import {
  isNodesRefusal,
  isUnderWay,
  NodeWithdrawals,
  type Doubtful,
  type Withdrawal,
} from "../../platform/money/node-withdrawals";
import { isAddress } from "../../platform/money/receivers";
import type { ServerOrders } from "../../platform/settings/server-orders";
import { amount } from "../../ui/forms/number-fields";
import { line } from "../../ui/forms/text-fields";
import { html, nothing, type Template } from "../../ui/html";

/** Milliseconds for a proxy to look at its node. */
const LOOK = 10_000;

/**
 * `balanceNow`: all coins of the wallet, as the server has just said; nothing when nobody can tell. `told` shows the
 * transaction's id.
 */
export async function withdraw(
  screen: Screen<"nodecontrol">,
  orders: ServerOrders,
  balanceNow: () => number | undefined,
  told: (txid: string) => void,
): Promise<void> {
  const { app, e, user, widgets } = screen;
  const { proxy } = orders.server;
  const person = user.address.value;
  const withdrawals = new NodeWithdrawals(app.deviceStorage, person, proxy.direct ? "" : proxy.host);
  const { doubtful } = withdrawals;
  // Proxies look at their nodes only now and then, and another tab may have paid since: whoever compares old balances
  // pays twice
  const count = async () => {
    await Promise.race([orders.server.command("set.node.check", {}), waitPromise(LOOK)]).catch(() => {});
    await orders.refresh();
    return balanceNow();
  };
  if (doubtful.length > 0) {
    const balance = await count();
    if (balance === undefined) return void widgets.sitemessage(e("e13052"));
    if (!(await askAgain(screen, orders, doubtful, balance))) return;
  }
  /** Answers whether nothing was sent, so that the person may go on with what they have written. */
  const send = async (wanted: Wanted): Promise<boolean> => {
    let isRefused = false;
    // The person hears of the payment at once, and doesn't wait for the server's state
    const pay = async () => {
      try {
        const txid = await orders.server.withdraw(wanted.address, coinsOf(wanted.amount));
        told(txid);
        return txid;
      } catch (error) {
        isRefused = isNodesRefusal(error);
        throw error;
      }
    };
    const note = async () => {
      const before = await count();
      if (before === undefined) return undefined;
      return withdrawals.send({ ...wanted, before }, doubtful, pay);
    };
    const done = await orders.run(note, { isLong: true, inItsWords: true });
    if (!done) return isRefused;
    const { status } = done.answer ?? {};
    if (!status) widgets.sitemessage(e("e13052"));
    if (status === "unnoted") widgets.sitemessage(e("actions_notsaved"));
    // Somebody was quicker in another tab: the person hears of that payment first
    if (status === "overtaken") await withdraw(screen, orders, balanceNow, told);
    return !status || status === "unnoted";
  };
  let wanted = await askWhereTo(screen, orders);
  // Another account may have signed in meanwhile: it has written nothing, and isn't asked
  while (wanted && (await send(wanted)) && user.isItMe(person)) wanted = await askWhereTo(screen, orders, wanted);
}

type Wanted = Pick<Withdrawal, "address" | "amount">;

function askWhereTo(
  { e }: Screen<"nodecontrol">,
  orders: ServerOrders,
  typed: Partial<Wanted> = {},
): Promise<Wanted | undefined> {
  return orders.fill({
    header: e("easyNode_e10044"),
    accept: e("easyNode_e10028"),
    kind: "accent",
    fields: () => ({
      address: line({
        label: e("easyNode_e10045"),
        placeholder: e("address"),
        value: typed.address,
        required: true,
        check: (address) => (isAddress(address) ? undefined : e("easyNode_e10048")),
      }),
      amount: {
        ...amount({ label: `${e("easyNode_e10046")} (ZELT)`, value: typed.amount, required: true }),
        missing: e("easyNode_e10049"),
      },
    }),
  });
}

async function askAgain(
  { e, platform, widgets }: Screen<"nodecontrol">,
  { server, title }: ServerOrders,
  doubtful: readonly Doubtful[],
  balance: number,
): Promise<boolean> {
  const coins = (value: number) => html`<span class="amount">${platform.mp.coin(value)} ZELT</span>`;
  const facts = (one: Doubtful, place: number): Template => html`
    <dl class="facts">
      <dt>${e("easyNode_e10046")}</dt>
      <dd><span class="amount">${exactCoins(one.amount)} ZELT</span></dd>
      <dt>${e("easyNode_e10045")}</dt>
      <dd><bdi>${one.address}</bdi></dd>
      <dt>${e("nodeBalanceBefore")}</dt>
      <dd>${coins(one.before)}</dd>
      ${
        place === doubtful.length - 1
          ? html`<dt>${e("nodeBalanceNow")}</dt>
              <dd>${coins(balance)}</dd>`
          : nothing
      }
    </dl>
  `;
  const isWaiting = doubtful.some(isUnderWay);
  const words = html`
    <div class="stack">
      <p>${isWaiting ? e("nodeUnderWay") : e("nodeDoubtful", server.name)}</p>
      ${doubtful.map(facts)}
    </div>
  `;
  if (!isWaiting)
    return widgets.ask(words, {
      header: title,
      btn1text: e("nodeWithdrawAgain"),
      btn2text: e("dcancel"),
      btn1kind: "",
    });
  widgets.dialog({ header: title, html: words, class: "one", btn1text: e("ok") });
  return false;
}
