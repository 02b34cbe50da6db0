/** Letters to the makers. Each is a form for their mail server, which makes an email of it by a template that lies there. */
import { CodedError } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import { markup, type SafeHtml } from "../../base/safe-html";
import { safeUrl } from "../../base/safe-url";
import type { Application } from "../../frame/application";
import { siteOf } from "../../frame/links";
import { toUrlEncoded } from "../../page/requests";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly letters: OnDemand<Letters>;
  }
}

type App = Pick<Application, "localization" | "meta" | "options">;
type Texts<Names extends string> = Readonly<Record<Names, string>>;

/** What goes into each kind. */
export interface LetterValues {
  /** `about` says what its writer was doing. */
  readonly common: Texts<"info" | "email" | "address"> & { readonly about: Readonly<Record<string, unknown>> };
  readonly videoblogger: Texts<"link1" | "link2" | "link3" | "info" | "email" | "address">;
  /** Complaints: about a post (`s2`) of an author (`s3`), a person, a room of the chat, or anything. */
  readonly aboutPost: Texts<"s3" | "i1" | "s2">;
  readonly aboutPerson: Texts<"address1" | "address2" | "reason"> & { readonly email?: string };
  readonly aboutRoom: Texts<"address1" | "roomid" | "reason">;
  readonly complaint: Texts<"address1" | "reason"> & { readonly email?: string };
  /** Somebody wants the makers' news, and whoever has brought them here. */
  readonly news: Texts<"email" | "from"> & { readonly referrer: Texts<"name" | "address"> };
  readonly donation: Texts<"address" | "name">;
  /** Whoever has seen the film about the network joins the mailing list. */
  readonly viewer: Texts<"email" | "name">;
}

interface Sheet {
  /** In the order in which the server has always got them. */
  readonly fields: Readonly<Record<string, string>>;
  readonly body?: readonly SafeHtml[];
  /** Nobody can do anything with a letter that lacks one of these. */
  readonly needs?: readonly string[];
}

interface Places {
  readonly language: string;
  author(address: string): string;
  post(id: string): string;
}

const ACTION = "ADDTOMAILLIST";
const PATIENCE = 30_000;

/** Most letters name their template last. */
const filed = (template: string, fields: Sheet["fields"]): Sheet["fields"] => ({
  ...fields,
  Action: ACTION,
  TemplateID: template,
});

const KINDS: { readonly [Kind in keyof LetterValues]: (values: LetterValues[Kind], places: Places) => Sheet } = {
  common({ about, address, email, info }, { author, language }) {
    const template = typeof about["template"] === "string" && about["template"] ? about["template"] : "general";
    const json = plainJson(about);
    return {
      fields: filed("2002", { info, email, address, json, template, lang: language }),
      body: [
        markup`${link(author(address), `User (${address})`)} contact support (${template})`,
        ...(address ? [markup`Address: ${address}`] : []),
        ...(info ? [markup`Info: ${info}`] : []),
        markup`JSON: ${json}`,
        markup`Email: ${email}`,
      ],
    };
  },

  videoblogger({ address, email, info, link1, link2, link3 }, { author }) {
    const links = [link1, link2, link3].filter(Boolean);
    return {
      fields: filed("2001", { link1, link2, link3, info, address, email }),
      body: [
        link(author(address), `User (${address}) require ZELT`),
        ...links.map((channel) => markup`Link: ${link(safeUrl(channel), channel)}`),
        markup`Info: ${info}`,
        markup`Email: ${email}`,
      ],
    };
  },

  aboutPost: ({ i1, s2, s3 }, { author, post }) => ({
    fields: filed("2002", { s3, i1, s2 }),
    needs: [s3, i1, s2],
    body: [
      markup`${marked(author(s3), `User(${s3})`)} complaint post ${marked(post(s2), `Post (${s2})`)}`,
      markup`Reason: ${i1}`,
    ],
  }),

  aboutPerson: ({ address1, address2, email = "", reason }, { author }) => ({
    fields: filed("2000", { address1, address2, email }),
    needs: [address1, address2, reason],
    body: [
      markup`${link(author(address1), `User(${address1})`)} complaint another ${link(author(address2), `user(${address2})`)}`,
      markup`Reason: ${reason}`,
    ],
  }),

  aboutRoom: ({ address1, reason, roomid }, { author }) => ({
    fields: filed("2000", { address1, roomid }),
    needs: [address1, roomid, reason],
    body: [
      markup`${marked(author(address1), `User(${address1})`)} complaint room (${roomid})`,
      markup`Reason: ${reason}`,
    ],
  }),

  complaint: ({ address1, email = "", reason }) => ({
    fields: filed("2000", { address1, email }),
    needs: [address1, reason],
    body: [markup`Common complaint`, markup`Reason: ${reason}`],
  }),

  news: ({ email, from, referrer: { address, name } }, { author, language }) => ({
    fields: {
      Email: email.trim(),
      Lang: language,
      Action: ACTION,
      TemplateID: "1005",
      ref: name,
      ...(from && { from }),
    },
    body: [
      ...(name ? [marked(author(address), `Referrer: ${name}`)] : []),
      ...(from ? [marked(from, `From: ${from}`)] : []),
    ],
  }),

  donation: ({ address, name }, { language }) => ({
    fields: { Action: ACTION, Lang: language, TemplateID: "100", Email: address, Name: name },
  }),

  viewer: ({ email, name }, { language }) => ({
    fields: { Email: email, Name: name, Lang: language, Action: ACTION, TemplateID: "4" },
  }),
};

export default class Letters {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Settles when the server has taken it. Fails with "refused", or with "unclear" when nobody knows whether it has arrived. */
  async send<Kind extends keyof LetterValues>(kind: Kind, values: LetterValues[Kind]): Promise<void> {
    const { localization, meta, options } = this.#app;
    const site = siteOf(options);
    const {
      body,
      fields,
      needs = [],
    } = KINDS[kind](values, {
      language: localization.key || "en",
      author: (address) => `${site}/authorn?address=${encodeURIComponent(address)}`,
      post: (id) => `${site}/post?s=${encodeURIComponent(id)}`,
    });
    if (!meta.letters || needs.some((value) => !value)) throw new CodedError("refused");
    const paragraphs = body?.map((words) => markup`<p>${words}</p>`.toString()).join("");
    const letter = {
      ...fields,
      // The server decodes it once more than the others
      ...(paragraphs !== undefined && { body: encodeURIComponent(paragraphs) }),
    };
    const answer = await fetch(`${meta.letters}Shop/AJAXMain.aspx`, {
      method: "POST",
      headers: { "content-type": "application/x-www-form-urlencoded" },
      body: toUrlEncoded(letter),
      signal: AbortSignal.timeout(PATIENCE),
    }).catch((cause: unknown) => {
      throw new CodedError("unclear", { cause });
    });
    if (!answer.ok) throw new CodedError("refused");
    // A hotel's page for signing in also says that all is well, in the place of whatever was asked
    await answer.json().catch((cause: unknown) => {
      throw new CodedError("unclear", { cause });
    });
  }
}

const link = (href: string, words: string): SafeHtml => markup`<a href="${href}">${words}</a>`;
const marked = (href: string, words: string): SafeHtml => markup`<a elementsid="${href}" href="${href}">${words}</a>`;

/** Only data: what belongs to a program, such as a key with its methods, never travels. */
function plainJson(about: unknown): string {
  const isPlain = (value: unknown) =>
    typeof value !== "object" ||
    value === null ||
    Array.isArray(value) ||
    [Object.prototype, null].includes(Object.getPrototypeOf(value) as object | null);
  try {
    return JSON.stringify(about, (_, value: unknown) => (isPlain(value) ? value : undefined)) ?? "{}";
  } catch {
    return "{}";
  }
}
