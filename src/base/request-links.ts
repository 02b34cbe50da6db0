/**
 * Writes links with which other sites ask people for a payment, a sign-in or a share. Shops load it as a script of its own
 * (`src/outside/index.ts`), the application uses it for links of its own. What is written here is fixed: QR codes are printed.
 */
import { checksum } from "./checksum";
import { hexEncodeJson } from "./whole-hex-text";

export interface LibraryConfig {
  /** The application's host and folder, with a scheme only where that isn't https. */
  readonly url?: string;
  readonly name?: string;
}

export interface PaymentItem {
  readonly image?: string;
  readonly name?: string;
  readonly value?: number;
  readonly count?: number;
}

/** Amounts are coins. */
export interface PaymentFields {
  address?: string;
  value?: number;
  description?: string;
  items?: readonly (PaymentItem | undefined)[];
  store?: { readonly name?: string; readonly site?: string };
  s_url?: string | undefined;
  shipmentValue?: number;
  c_url?: string;
  c_url_type?: string;
  email?: boolean | undefined;
  phone?: boolean | undefined;
  anonimus?: boolean;
  payload?: unknown;
  date?: number;
  expired?: number | undefined;
  saltValue?: number;
  discount?: number;
  tax?: number;
}

type Style = "black" | "white";
type Short = Readonly<Record<string, unknown>>;

interface Parameters {
  readonly style?: string;
}

abstract class RequestLink {
  readonly style: Style;
  readonly config: LibraryConfig;

  constructor(config: LibraryConfig, { style }: Parameters) {
    this.config = config;
    this.style = style === "white" ? "white" : "black";
  }

  abstract makeURLParameters(): Short;
  abstract makeDummyButton(): HTMLButtonElement;
  protected readonly target: string = "_blank";

  get #site(): string {
    const { url = "" } = this.config;
    return /^https?:/.test(url) ? url : `https://${url}`;
  }

  /** The request as links and buttons carry it. */
  makeURLHash(): string {
    return hexForm(this.makeURLParameters());
  }

  /** The request as QR codes carry it. */
  makeURLQHash(): string {
    return codeForm(this.makeURLParameters());
  }

  makeURL(qr = false): string {
    return `${this.#site}/index?ext=${qr ? this.makeURLQHash() : this.makeURLHash()}`;
  }

  /** A press opens the link as it is now, whatever becomes of the request later. */
  liveButton(button: HTMLButtonElement): HTMLButtonElement {
    const url = this.makeURL();
    button.addEventListener("click", () => window.open(url, this.target)?.focus());
    return button;
  }

  makeButton(): HTMLButtonElement {
    return this.liveButton(this.makeDummyButton());
  }

  /** A picture as a data URL. */
  async makeQR(): Promise<string> {
    const { default: encode } = await import("qr");
    const svg = encode(this.makeURL(true), "svg", { border: 4 });
    // On a dark page cameras wouldn't find it without a ground of its own. The picture's edge cuts that off
    const drawing = svg.replace(">", '><path fill="#fff" d="M0 0h999v999H0z"/>');
    return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(drawing)}`;
  }

  protected button(
    kind: string,
    content: readonly (string | { readonly src: string })[],
    title = "",
  ): HTMLButtonElement {
    const button = document.createElement("button");
    button.type = "button";
    button.className = `corvella_${kind}_button ${this.style}`;
    if (title) button.title = title;
    for (const part of content) {
      if (typeof part === "string") button.append(part);
      else {
        const picture = document.createElement("img");
        picture.src = `${this.#site}/img/${part.src}`;
        picture.alt = title || (this.config.name ?? "");
        button.append(picture);
      }
    }
    return button;
  }
}

export class PaymentLink extends RequestLink {
  readonly payment: PaymentFields;
  protected override readonly target: string;

  constructor(
    config: LibraryConfig,
    { payment = {}, target = "_blank", ...rest }: Parameters & { payment?: PaymentFields; target?: string } = {},
  ) {
    super(config, rest);
    this.payment = payment;
    this.target = target;
    if (payment.s_url) payment.email = payment.phone = true;
    if (payment.anonimus) {
      delete payment.s_url;
      delete payment.email;
      delete payment.phone;
    }
    if ((payment.expired ?? 0) < 0) delete payment.expired;
    if (!payment.date && (!payment.payload || payment.expired)) payment.date = Date.now();
  }

  getHash(): string {
    const {
      address = "",
      items,
      value = 0,
      description,
      saltValue,
      discount,
      tax,
      s_url,
      shipmentValue,
    } = this.payment;
    const { store, payload, date } = this.payment;
    const texts = [
      address,
      items ? JSON.stringify(items) : String(value),
      ...[description, saltValue, discount, tax, s_url, shipmentValue].filter(Boolean).map(String),
      ...(store ? [JSON.stringify(store)] : []),
      JSON.stringify(payload || date) ?? "",
    ];
    return checksum(texts.join("_"));
  }

  makeURLParameters(): Short {
    const { payment } = this;
    const { store, items = [] } = payment;
    return {
      a: "p",
      ...set("s", payment.s_url),
      ...set("sv", payment.shipmentValue),
      ...set("c", payment.c_url),
      ...set("ct", payment.c_url_type === "fetch" ? undefined : payment.c_url_type),
      ...set("ad", payment.address),
      ...set("e", payment.email && 1),
      ...set("p", payment.phone && 1),
      ...set("an", payment.anonimus && 1),
      ...set("pl", payment.payload),
      ...set("d", payment.date),
      ...set("ex", payment.expired),
      ...set("v", payment.value),
      ...set("de", payment.description),
      ...set("sav", payment.saltValue),
      ...set("di", payment.discount),
      ...set("ta", payment.tax),
      h: this.getHash(),
      ...(store && { st: { ...set("n", store.name), ...set("s", store.site) } }),
      ...(items.length > 0 && {
        i: items
          .filter((item) => item !== undefined && item !== null)
          .map(({ image, name, value, count }) => ({
            ...set("i", image),
            ...set("n", name),
            ...set("v", value),
            ...set("c", count),
          })),
      }),
    };
  }

  makeDummyButton(): HTMLButtonElement {
    return this.button("payment", [{ src: `logotypes/payment_logo_${this.style}.svg` }]);
  }
}

export class AuthLink extends RequestLink {
  readonly auth: { readonly c_url?: string; readonly c_url_type?: string };

  constructor(config: LibraryConfig, { auth = {}, ...rest }: Parameters & { auth?: AuthLink["auth"] } = {}) {
    super(config, rest);
    this.auth = auth;
  }

  makeURLParameters(): Short {
    return { a: "a", ...set("c", this.auth.c_url), ...set("ct", this.auth.c_url_type) };
  }

  makeDummyButton(): HTMLButtonElement {
    return this.button("auth", ["Sign in via ", { src: `logotypes/platform_logo_${this.style}.svg` }]);
  }
}

export class ShareLink extends RequestLink {
  readonly share: { readonly tags?: readonly string[]; readonly url?: string; readonly description?: string };

  constructor(config: LibraryConfig, { share = {}, ...rest }: Parameters & { share?: ShareLink["share"] } = {}) {
    super(config, rest);
    this.share = share;
  }

  makeURLParameters(): Short {
    const { tags, url, description } = this.share;
    return { a: "share", ...set("tg", tags), ...set("u", url), ...set("de", description) };
  }

  makeDummyButton(): HTMLButtonElement {
    return this.button("share", [{ src: "logo.svg" }], `Share via ${this.config.name ?? ""}`);
  }
}

/** A request as links carry it. */
export function hexForm(request: Short): string {
  return `_${hexEncodeJson(request)}`;
}

/**
 * A request as QR codes carry it. What would end the address early, or can't be read back, becomes an escape of the
 * JSON; "!!" would be read as "&".
 */
export function codeForm(request: Short): string {
  const escape = (sign: string) => `\\u00${sign.charCodeAt(0).toString(16)}`;
  const escaped = JSON.stringify(request).replace(/[#%&+]/g, escape);
  return encodeURI(escaped.replace(/!!+/g, ([first = "", ...others]) => first + others.map(escape).join("")));
}

/** One field of a request; none for an empty value. */
function set(key: string, value: unknown): Short {
  return value ? { [key]: value } : {};
}
