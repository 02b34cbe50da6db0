/** Coins leave by these two ways alone, and each time the person has read where to and how many. */
import { ALL_COINS, units, unitsOf, type Units } from "../../base/amounts";
import { CodedError } from "../../base/coded-error";
import { record, text } from "../../payloads/reading";
import { action, type Actions, type Given } from "../action";
import { payFor } from "../acts";
import { addressIn, atMost, listIn, missing } from "../given";
import type { Shown } from "../host-contract";
import { RECEIVERS } from "../questions";

export const actions: Actions = {
  payment: action({
    needs: ["account", "payment"],
    account: true,
    read: readPayment,
    shown: (payment) => ({ payment }),
    run: (payment, from) => payFor(from, payment),
  }),

  "open.donation": action({
    read: (given) => addressIn(given, "receiver"),
    run: (receiver, { app, host }) => {
      if (app.user.isItMe(receiver)) throw new CodedError("donateself");
      return host.inTurn(async () => {
        const gift = await app.nav.api.ask("donate", { receiver, send: true });
        if (!gift) throw new CodedError("cancel");
        return { value: gift.value, txid: gift.txid };
      });
    },
  }),
};

function readPayment(given: Given): NonNullable<Shown["payment"]> {
  const receivers = atMost(RECEIVERS, listIn(given, "recievers"), "recievers").map((receiver) => {
    const { address, amount } = record(receiver);
    return { address: addressIn({ recievers: address }, "recievers"), amount: amountIn(amount) };
  });
  const sum = receivers.reduce((all, { amount }) => all + amount, 0);
  if (receivers.length === 0 || sum > ALL_COINS) throw missing("recievers");
  const { feemode, message } = given;
  if (feemode !== "exclude" && feemode !== "include") throw missing("feemode");
  return { receivers, feemode, message: text(message) };
}

/** Reads an amount that is given in coins. */
function amountIn(given: unknown): Units {
  const isNumber = typeof given === "number" || (typeof given === "string" && /^\d{0,20}\.?\d{1,20}$/.test(given));
  const amount = isNumber ? unitsOf(given) : 0;
  if (!(amount > 0 && amount <= ALL_COINS)) throw missing("recievers");
  return units(amount);
}
