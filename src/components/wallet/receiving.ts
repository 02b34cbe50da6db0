/** Getting coins: an address to hand on, as words and as a QR code, or a link that asks for an amount. */
import { coinsOf } from "../../base/amounts";
import type { Scope } from "../../base/scope";
import type { Screen } from "../../frame/screen";
import { choice } from "../../ui/forms/choice-fields";
import { Form } from "../../ui/forms/form";
import { amount } from "../../ui/forms/number-fields";
import { line } from "../../ui/forms/text-fields";

type Target = "wallet" | "tsrnwallet";

const SETTINGS = { screen: "wallet", item: "deposit" };
const DECIMALS = 6;
/** Letters of a message. A QR code has no room for many more. */
const LONGEST = 200;

export class Receiving {
  readonly #screen: Screen<"wallet">;
  readonly #scope: Scope;
  readonly #draw: () => void;
  address = "";
  /** What the code holds: the address, or the whole request. */
  code = "";
  /** What `code` is made of. */
  #wish = "";
  readonly form: ReturnType<Receiving["fields"]>;

  constructor(screen: Screen<"wallet">, scope: Scope, draw: () => void) {
    this.#screen = screen;
    this.#scope = scope;
    this.#draw = draw;
    this.form = this.fields();
  }

  private fields() {
    const { e, settings } = this.#screen;
    const target = settings.get(SETTINGS.screen, SETTINGS.item) === "tsrnwallet" ? "tsrnwallet" : "wallet";
    return new Form(
      e,
      () => ({
        deposit: choice({
          label: e("wrecieveon"),
          value: target,
          look: "segments",
          choices: { wallet: e("twallet"), tsrnwallet: e("tacaddress") },
        }),
        amount: amount({ label: e("wdamount"), decimals: DECIMALS }),
        message: line({ label: e("wdmessage"), placeholder: e("wdmessageplaceholder"), most: LONGEST }),
      }),
      {
        draw: () => {
          this.#draw();
          // People show the code while they are still at a field
          void this.#makeCode();
        },
        changed: (key) => key === "deposit" && void this.start(),
      },
    );
  }

  /** Chooses the address. */
  async start(): Promise<void> {
    const { Actions, settings, sdk, user } = this.#screen;
    const target = this.form.values.deposit as Target;
    settings.set(SETTINGS.screen, SETTINGS.item, target);
    const address = target === "wallet" ? await sdk.addresses.random() : user.address.value;
    if (this.#scope.closed || target !== this.form.values.deposit) return;
    if (target === "wallet") Actions.getCurrentAccount()?.expectCoins();
    this.address = address;
    await this.#makeCode();
  }

  async #request() {
    const { amount: sum, message } = this.form.values;
    if (sum <= 0 || message.length > LONGEST) return undefined;
    const payment = { address: this.address, value: coinsOf(sum), description: message.trim() };
    return this.#screen.sdk.payments.make({ payment });
  }

  /** Each new code asks for another payment, so it stays as long as it means the same. */
  async #makeCode(): Promise<void> {
    const { amount: sum, message } = this.form.values;
    const wish = JSON.stringify([this.address, sum, message]);
    if (wish === this.#wish) return;
    this.#wish = wish;
    const request = await this.#request().catch(() => undefined);
    if (wish !== this.#wish) return;
    this.code = request?.makeURL(true) ?? this.address;
    this.#draw();
  }

  get canLink(): boolean {
    const { amount: sum, message } = this.form.values;
    return sum > 0 && message.trim() !== "" && message.length <= LONGEST;
  }

  readonly share = async (): Promise<void> => {
    if (!this.canLink) return;
    const request = await this.#request().catch(() => undefined);
    if (!request) return;
    const essenseData = { url: request.makeURL(), notincludedRef: true };
    await this.#screen.nav.api.load({ id: "socialshare2", inWnd: true, history: true, essenseData }).catch(() => {});
  };
}
