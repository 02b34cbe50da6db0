/** The other services to which people send things, and the page of each that takes them. */
import { shortened } from "../../base/text";
import type { Translate } from "../../localization/texts";
import type { SharingOptions } from "./options";

export interface Sent {
  readonly title: string;
  readonly text: string;
  readonly image: string;
  readonly link: string;
}

export type Group = "email" | "messenger" | "social" | "blog";
export type PhoneApp = "sms" | "instagram" | "whatsapp";

export interface Service {
  readonly key: string;
  readonly name: string;
  readonly group: Group;
  /** The address to open. Without one only a phone's own app can take it. */
  readonly page?: (sent: Sent) => string;
  /** The phone may hand it to the app at once. */
  readonly app?: PhoneApp;
  /** Offered only if the phone has an app for it; with "web" also outside the phone's shell. */
  readonly needs?: "app" | "web";
}

const at = (page: string, parameters: Readonly<Record<string, string>>): string => {
  const pairs = Object.entries(parameters).filter(([, value]) => value);
  return `${page}?${pairs.map(([name, value]) => `${name}=${encodeURIComponent(value.replace(/\p{Surrogate}/gu, "\uFFFD"))}`).join("&")}`;
};
const both = ({ text, link }: Sent) => [text, link].filter(Boolean).join(" ");

/** In the order in which they are offered. */
export const SERVICES: readonly Service[] = [
  {
    key: "email",
    name: "Email",
    group: "email",
    page: ({ title, text }) => at("mailto:", { subject: title, body: text }),
  },
  {
    key: "telegram",
    name: "Telegram",
    group: "messenger",
    page: ({ link, text }) => at("https://t.me/share/url", { url: link, text }),
  },
  { key: "viber", name: "Viber", group: "messenger", page: (sent) => at("viber://forward", { text: both(sent) }) },
  { key: "sms", name: "SMS", group: "messenger", app: "sms", needs: "app" },
  {
    key: "parler",
    name: "Parler",
    group: "social",
    page: ({ link, text }) => at("https://parler.com/new-post", { message: text, url: link }),
  },
  {
    key: "facebook",
    name: "Facebook",
    group: "social",
    needs: "web",
    page: ({ link }) => at("https://www.facebook.com/sharer/sharer.php", { u: link }),
  },
  { key: "instagram", name: "Instagram", group: "social", app: "instagram", needs: "app" },
  {
    key: "twitter",
    name: "Twitter",
    group: "social",
    needs: "web",
    page: ({ link, text }) => at("https://twitter.com/intent/tweet", { text, url: link }),
  },
  {
    key: "reddit",
    name: "Reddit",
    group: "social",
    page: ({ link, title }) => at("https://www.reddit.com/submit", { url: link, title }),
  },
  {
    key: "gmail",
    name: "Gmail",
    group: "email",
    page: ({ title, text }) => at("https://mail.google.com/mail/", { view: "cm", fs: "1", su: title, body: text }),
  },
  {
    key: "whatsapp",
    name: "Whatsapp",
    group: "messenger",
    app: "whatsapp",
    needs: "web",
    page: (sent) => at("https://api.whatsapp.com/send", { text: both(sent) }),
  },
  {
    key: "vk",
    name: "VK",
    group: "social",
    page: ({ link, title, text, image }) => at("https://vk.com/share.php", { url: link, title, comment: text, image }),
  },
  {
    key: "tumblr",
    name: "Tumblr",
    group: "blog",
    page: ({ link, title, text }) =>
      at("https://www.tumblr.com/widgets/share/tool", { canonicalUrl: link, title, caption: text }),
  },
  {
    key: "blogger",
    name: "Blogger",
    group: "blog",
    page: ({ link, title, text }) => at("https://www.blogger.com/blog-this.g", { u: link, n: title, t: text }),
  },
];

export interface Sender {
  readonly e: Translate;
  /** The signed-in person's name, if they have one. */
  readonly name: string;
}

const LINE = "\r\n";
const GAP = LINE + LINE;
const QUOTED = 500;

/** What goes along with the link. Letters invite and greet; all others say in a line what it is. */
export function wordsFor(key: string, sharing: SharingOptions["sharing"], link: string, sender: Sender): string {
  const { e, name } = sender;
  const { title = "", text } = sharing ?? {};
  if (key !== "email" && key !== "gmail")
    return title || text ? `${e("labelled", { label: title, value: text?.preview ?? "" })}${GAP}${e("goOn")}` : "";
  const body = text?.body ?? "";
  const quoted = key === "email" ? shortened(body, QUOTED).replace(/ ?&hellip;/g, "...") : body;
  const greeting = name && `${GAP}${e("bestwishes")}${LINE}${name}`;
  return `${e("e13172")}${LINE}${GAP}${quoted}${GAP}${e("goOnAt")}${LINE}${link}${greeting}`;
}
