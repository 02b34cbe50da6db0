/** The client's own screens, which apps open by what they are about and never by an address, and what the client says of itself. */
import { CodedError } from "../../base/coded-error";
import { withoutTags } from "../../base/text";
import type { Application } from "../../frame/application";
import { text } from "../../payloads/reading";
import { readRequest } from "../../platform/money/outside-requests";
import { action, type Actions, type Given } from "../action";
import { addressIn, idIn, missing, textIn } from "../given";
import { nameOfApp } from "../records";

/** The version of transactions that the client writes, for apps. */
const TRANSACTIONS = 8;
const LONGEST_ALERT = 300;
const LINKS: readonly string[] = ["http:", "https:", "mailto:"];
/** Marks that turn the direction of words, and with it what stands before them. */
const TURNING = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** Milliseconds until the page is known to be covered by what an app has opened beside it. */
const AWAY = 1000;
let leftAt = -Infinity;

export const actions: Actions = {
  ext: action({
    read: (given) => {
      const code = textIn(given, "ext");
      if (typeOf(code) === "auth") throw new CodedError("application:ext:auth:deprecated");
      return code;
    },
    run: async (code, { app, host }) => {
      const isOpen = await host.inTurn(() => app.sdk.external.open(code).catch(() => false));
      if (!isOpen) throw new CodedError("application:ext:notopened");
      return "application:ext:opened";
    },
  }),

  opensettings: action({
    read: () => {},
    run: async (_, { app, id, host }) => {
      await host.inTurn(() =>
        app.nav.api.load({ id: "applicationmeta", inWnd: true, essenseData: { application: id } }),
      );
      return "application:settings:opened";
    },
  }),

  registration: action({
    read: () => {},
    run: async (_, { app, host }) => {
      if (await app.user.isState()) throw new CodedError("user:authorized");
      const essenseData = { successHref: "_this" };
      await host.inTurn(() => app.nav.api.load({ id: "registration", inWnd: true, essenseData }));
      return "registration:opened";
    },
  }),

  channel: action({
    read: (given) => addressIn(given, "address"),
    run: async (address, { app, host }) => {
      const essenseData = { id: address, openprofilebutton: true };
      await host.inTurn(() => app.nav.api.load({ id: "channel", inWnd: true, history: true, essenseData }));
      return "channel:opened";
    },
  }),

  "open.post": action({
    read: (given) => idIn(given, "txid"),
    run: async (txid, { app, host }) => {
      const post = { id: "post", href: `post?s=${txid}`, essenseData: { share: txid } } as const;
      await host.inTurn(() => app.nav.api.load({ ...post, inWnd: true, history: true }));
      return {};
    },
  }),

  "open.profile": action({
    read: readProfile,
    // Not the name alone as an address: a screen may have the same one
    run: async (nameOrAddress, { app, host }) => {
      const href = `authorn?address=${nameOrAddress}`;
      await host.inTurn(() => app.nav.api.load({ href, history: true }));
      return {};
    },
  }),

  openExternalLink: action({
    needs: ["externallink"],
    read: (given) => {
      const address = textIn(given, "url");
      const url = URL.canParse(address) ? new URL(address) : undefined;
      if (!url || !LINKS.includes(url.protocol)) throw new CodedError("url:notallowed");
      return url.href;
    },
    shown: (words) => ({ words }),
    run: (href, { app }) => {
      // The person may have allowed links for good, but a press opens only one of them
      const isAway = !document.hasFocus() || performance.now() - leftAt < AWAY;
      if (isAway) throw new CodedError("cancel");
      leftAt = performance.now();
      const { browser } = app.shell.plugins;
      if (browser) browser.open(href, "_system");
      else window.open(href, "_blank", "noopener,noreferrer");
    },
  }),

  alert: action({
    needs: ["messaging"],
    read: (given) => {
      const message = withoutTags(textIn(given, "message")).replace(TURNING, "").trim().slice(0, LONGEST_ALERT);
      if (!message) throw new CodedError("message:empty");
      return message;
    },
    run: (value, { app, application, host }) =>
      host.say(app.localization.e("labelled", { label: nameOfApp(application), value })),
  }),

  complain: action({
    account: true,
    read: (given) => ({
      entityLink: text(given["entityLink"]),
      entityTxid: text(given["entityTxid"]),
      entityType: text(given["entityType"]),
    }),
    run: async (obj, { app, host }) => {
      const essenseData = { item: "miniapp_entity", obj } as const;
      await host.inTurn(() => app.nav.api.load({ id: "complain", inWnd: true, essenseData }));
    },
  }),

  appinfo: action({
    read: () => {},
    run: (_, { app, application: { manifest } }) => ({
      zelt: !app.zeltdisable,
      device: deviceOf(app),
      version: app.meta.version,
      production: !app.meta.test,
      locale: app.localization.key,
      theme: app.sdk.theme.all[app.sdk.theme.current],
      margintop: marginOf(app),
      application: manifest && { ...manifest, descriptions: Object.fromEntries(manifest.descriptions) },
      project: projectOf(app),
      transactionsApiVersion: TRANSACTIONS,
      alttransport: app.hasTor,
    }),
  }),
};

function typeOf(code: string): string {
  try {
    return readRequest(code).action;
  } catch (cause) {
    throw new CodedError("application:ext:notopened", { cause });
  }
}

function readProfile(given: Given): string {
  const { data } = given;
  const type = textIn(given, "type");
  if (!data) throw missing("data");
  if (type !== "username" && type !== "address") throw new CodedError("discrepancy:type");
  if (type === "address" && typeof data === "string") return addressIn(given, "data");
  if (typeof data !== "string" || !/^\w{1,100}$/.test(data)) throw new CodedError("discrepancy:data");
  return data;
}

function deviceOf({ shell }: Pick<Application, "shell">): string {
  if (shell.kind === "web") return "browser";
  return `application_${shell.kind === "desktop" ? "desktop" : shell.ios ? "ios" : "android"}`;
}

function marginOf({ sdk }: Pick<Application, "sdk">): string {
  const margins = ["--app-margin-top", "--app-margin-top-default"].map((name) => sdk.theme.getstyle(name).trim());
  return margins.find(Boolean) ?? "0px";
}

/** What the deployment's configuration says of site and network. The rest of it holds credentials. */
function projectOf({ meta }: Pick<Application, "meta">): object {
  const { name, fullname, protocol, url, turl, test, network } = meta;
  const proxy = network.proxy.map(({ host, port, wss }) => ({ host, port, wss }));
  const { matrix, matrixMirrors } = network;
  return {
    name,
    fullname,
    protocol,
    url,
    turl,
    servers: { [test ? "test" : "production"]: { proxy, matrix, matrixMirrors } },
  };
}
