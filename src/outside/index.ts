/**
 * The script that shops and other sites load into their own pages, as `js/lib/external/index.js` of the application's site:
 *
 *     const corvella = new __CorvellaLib({ url: "corvella.example/tessarine", name: "Corvella" });
 *     document.body.append(corvella.payments({ payment: { address, value: 5, description: "Bread" } }).makeButton());
 */
import { AuthLink, PaymentLink, ShareLink, type LibraryConfig } from "../base/request-links";

class CorvellaLib {
  readonly #config: LibraryConfig;

  constructor(config: LibraryConfig = {}) {
    this.#config = config;
  }

  payments = (parameters?: ConstructorParameters<typeof PaymentLink>[1]) => new PaymentLink(this.#config, parameters);
  auth = (parameters?: ConstructorParameters<typeof AuthLink>[1]) => new AuthLink(this.#config, parameters);
  share = (parameters?: ConstructorParameters<typeof ShareLink>[1]) => new ShareLink(this.#config, parameters);
}

Object.assign(globalThis, { __CorvellaLib: CorvellaLib });
