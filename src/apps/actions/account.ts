/** About the account that an app works for, and what it proves with its key. */
import { CodedError } from "../../base/coded-error";
import { hexDecode, hexEncode } from "../../base/hex-text";
import { strToNumHash } from "../../base/letters";
import { text } from "../../payloads/reading";
import { action, type Actions, type Caller } from "../action";
import { textIn } from "../given";
import { LONGEST } from "../questions";

/** Seconds for which the signature is valid: an app signs people in with it. */
const LONG = 1280;
/** Only the first ones count: if their number grew on, an app would get another address than before. */
const ADDRESSES = 10;

/** The id at the end ties every signature to the app that wanted it. */
const signed = (words: string, id: string) => (words ? `${words}/${id}` : id);

export const actions: Actions = {
  userstate: action({
    read: () => {},
    run: (_, { app }) => app.user.isState(),
  }),

  account: action({
    needs: ["account"],
    account: true,
    read: () => {},
    run: async (_, { app, id, address }) => ({
      address,
      signature: await app.user.signature(id, LONG),
      status: app.Actions.getCurrentAccount()?.getStatus(),
    }),
  }),

  balance: action({
    needs: ["account"],
    account: true,
    read: () => {},
    run: (_, { app, address }) => app.Actions.getCurrentAccount()?.actualBalance([address]) ?? {},
  }),

  zaddress: action({
    needs: ["zaddress"],
    account: true,
    read: () => {},
    run: async (_, { app, id }) => {
      // The addresses are worked out again first, as somebody may pay there
      await app.sdk.addresses.prove();
      const addresses = app.user.wallet.slice(0, ADDRESSES);
      const chosen = addresses[strToNumHash(id, addresses.length - 1)];
      if (!chosen || !app.Actions.getCurrentAccount()) throw new CodedError("broken:zaddresses");
      return chosen.address;
    },
  }),

  sign: action({
    needs: ["sign"],
    account: true,
    read: (given) => {
      const words = text(given["string"]);
      if (words.length > LONGEST) throw new CodedError("permission:request:error:sign");
      return words;
    },
    // Some letters become others in a signature: people read what it says
    shown: (words, id) => ({ words: hexDecode(hexEncode(signed(words, id))) }),
    run: (words, { app, id }) => app.user.signature(signed(words, id)),
  }),

  getaction: action({
    account: true,
    read: (given) => textIn(given, "id"),
    run: (wanted, from) =>
      actsOf(from)
        .find(({ id }) => id === wanted)
        ?.export() ?? null,
  }),

  getactions: action({
    account: true,
    read: () => {},
    run: (_, from) => actsOf(from).map((act) => act.export()),
  }),
};

function actsOf({ app, id }: Caller) {
  return app.Actions.getActionsByApp(id);
}
