/**
 * The local network: everything that the application talks to, in one process and without any outside server. `npm start` runs
 * it for people, tests run their own.
 */
import { randomInt } from "node:crypto";
import { join } from "node:path";
import type { FeedRecord } from "../src/net/wire/records";
import type { ProjectConfig } from "../src/page/configuration";
import type { Clock, World } from "./contract";
import { filmPage } from "./film-page";
import { allOf, joined, openHosts, type Hosts } from "./hosts";
import { Journal } from "./journal";
import type { CaptchaKind } from "./proxy/captchas";
import { CAST, SEEDS, type Character } from "./nodes/cast";
import { BLOCKS, NetworkNode } from "./proxy/node";
import { Nodes } from "./proxy/nodes";
import { OwnLine } from "./proxy/own-line";
import { ProxyServer, type ProxyOptions } from "./proxy/server";
import { Site } from "../desktop/site";
import { LiveChannel } from "./video/live-channel";
import { startWorld } from "./world";

/** They may administer the proxies at first. */
export const ADMINISTRATORS = ["Nora Vance", "Wren Okafor"];

export { FIRST_WALLET } from "./chain/wallets";

export interface NetworkOptions {
  /** The built application. Without it only the servers behind it run. */
  readonly folder?: string;
  /** Port of the application; the other servers take the nine that follow. By default all take free ones. */
  readonly port?: number;
  readonly proxies?: number;
  /** One more that the application doesn't know until somebody adds it. */
  readonly unlisted?: boolean;
  /** One that plays the proxy on the computer of whoever has the desktop application. */
  readonly ownProxy?: boolean;
  /** How many, or what each is like. All of them stand behind every proxy. */
  readonly nodes?: number | readonly Character[];
  /**
   * Nodes also answer by themselves, each at an address of its own; without a number they are the whole cast. Systems
   * that lack such addresses fail here, or with "where possible" go on without.
   */
  readonly openNodes?: boolean | "where possible";
  /** The time of chain and records. Proxies go by this computer's: to try a wrong clock, turn the page's. */
  readonly clock?: Clock;
  readonly captchas?: CaptchaKind;
  /** As `HistoryOptions` says. */
  readonly isOnShow?: boolean;
  /** Invites people to the applications. */
  readonly invites?: boolean;
  /** Seconds from block to block. By default a block comes only with `world.chain.mine()`. */
  readonly blockEvery?: number;
  /** Folder that keeps over restarts what people did. */
  readonly memory?: string;
  /** A network whose world and hosts this one shares, since making a world costs a second. It has to outlive this one. */
  readonly beside?: Pick<Network, "world" | "hosts"> | undefined;
}

export interface Network {
  /** Where a person opens the application. */
  readonly address: string;
  /** The first of `proxies`. */
  readonly proxy: ProxyServer;
  readonly proxies: readonly ProxyServer[];
  readonly unlisted: ProxyServer | undefined;
  readonly ownProxy: ProxyServer | undefined;
  readonly nodes: readonly NetworkNode[];
  readonly hosts: Hosts;
  readonly world: World;
  /** How many payments each address has received. */
  readonly payments: ReadonlyMap<string, number>;
  /** Serves the application. `layOver` brings a newer release to those who use it. */
  readonly site: Pick<Site, "layOver" | "requests">;
  close(): Promise<void>;
}

export async function startNetwork(options: NetworkOptions = {}): Promise<Network> {
  const { folder, port = 0, clock, memory, isOnShow = false, blockEvery, beside } = options;
  const portAt = (place: number) => (port === 0 ? 0 : port + place);

  const hosts: Hosts =
    beside?.hosts ??
    (await openHosts({
      port: portAt,
      memory: (name) => memory && join(memory, name),
      world: () => world,
    }));
  const pictures = hosts.pictures.address;
  if (isOnShow) for (const { films } of [hosts.pictures, hosts.video, hosts.attic]) films.areOnShow = true;
  const world: World = beside?.world ?? makeWorld({ clock, memory, isOnShow, pictures, apps: hosts.apps.port });
  if (!beside) for (const { studio } of [hosts.video, hosts.attic]) studio.resume();
  hosts.video.studio.seeded = new URL(pictures).host;
  // Whoever opens the application reads posts at once
  if (folder !== undefined) world.records.recall();
  const payments = countPayments(world);
  // Clients remember the addresses of nodes. So a network at a fixed port always has the same ones, and no two networks
  // share them
  const block = port === 0 ? randomInt(1, BLOCKS) : port % BLOCKS;
  const { nodes: wanted = options.openNodes ? CAST : 1 } = options;
  const cast = typeof wanted === "number" ? Array.from({ length: wanted }, () => undefined) : wanted;
  const nodes = cast.map((character, place) => new NetworkNode(place, block, character));
  const areOpen = await openAll(nodes, world, options.openNodes);
  const shared = {
    world,
    nodes,
    pictures,
    captchas: options.captchas,
    videoHosts: [hosts.video.host],
    olderVideoHosts: () => (hosts.attic.hasLeft ? [] : [hosts.attic.host]),
    admins: addressesOf(world, ...ADMINISTRATORS),
    closedHosts: Object.keys(hosts.pictures.configuration.movedPictureHosts ?? {}),
  };
  const makeProxy = (name: string, more: Partial<ProxyOptions> = {}) =>
    new ProxyServer({ ...shared, ...more, memory: memory && join(memory, "proxies", `${name}.json`) });
  const first = makeProxy("1");
  const proxies = [
    first,
    ...Array.from({ length: (options.proxies ?? 1) - 1 }, (_, place) => makeProxy(String(place + 2))),
  ];
  for (const proxy of proxies) await proxy.listen(proxy === first ? portAt(2) : 0);
  const unlisted = options.unlisted ? makeProxy("unlisted") : undefined;
  await unlisted?.listenAsBefore();
  const ownProxy = options.ownProxy ? makeProxy("own", { admins: "everybody" }) : undefined;

  const english = world.people.filter(({ language }) => language === "en");
  const configuration = (proxy = proxies.map((one) => one.record())): ProjectConfig => ({
    fullname: "Corvella",
    protocol: "corvella",
    support: "support@corvella.example",
    storedPhraseKey: "quietharborlamp",
    pictureDomains: ["localhost"],
    liveVideos: true,
    invitesToApps: options.invites ?? false,
    adminTools: true,
    apiproxy: first.record(),
    accounts: {
      ...(world.official && { official: world.official }),
      verified: addressesOf(world, "Nora Vance", "Дмитрий Солнцев"),
      exchangers: addressesOf(world, "Theo Baxter", "Edda Holm"),
    },
    boosting: { films: { ...filmIn("en", world), ...filmIn("ru", world) } },
    help: helpIn(world),
    landingVideos: newestPosts("video", 3, "en", world).map(({ u }) => decodeURIComponent(u)),
    nodePost: newest("video", 1, "en", world)[0] ?? "",
    suggestedAccounts: {
      en: [...english.filter(({ phrase }) => phrase), ...english.slice(0, 8)].map(({ address }) => address),
    },
    servers: {
      production: {
        proxy,
        translateProxy: proxy[0],
        ...(areOpen && { nodes: nodes.slice(0, SEEDS.length).map(({ host }) => ({ host })) }),
      },
    },
  });
  const servers = allOf(hosts);
  // Put together for each request: administrators may have moved a proxy since the last one
  const site = await Site.read(folder, () => ({
    project_config: joined([configuration(), ...servers.map((server) => server.configuration)]),
    ...(areOpen ? { localNodeCorsRelay: hosts.relay.address } : { localNodeProxy: false }),
  }));
  site.pages.set("embedVideo.php", filmPage);
  const liveVideos = new LiveChannel(hosts.video.studio);
  site.sockets("/live-videos", (...asked) => liveVideos.accept(...asked));
  const ownLine = ownProxy && new OwnLine(ownProxy);
  if (ownLine) site.sockets("/own-proxy", (...asked) => ownLine.accept(...asked));
  const address = `http://localhost:${await site.listen(portAt(0))}/tessarine/`;
  const mining = blockEvery === undefined ? undefined : setInterval(() => world.chain.mine(), blockEvery * 1000);
  return {
    address,
    proxy: first,
    proxies,
    unlisted,
    ownProxy,
    nodes,
    hosts,
    world,
    payments,
    site,
    close: async () => {
      clearInterval(mining);
      liveVideos.close();
      ownLine?.close();
      const own = [unlisted, ownProxy].flatMap((one) => one ?? []);
      const all = [site, ...proxies, ...own, ...nodes, ...(beside ? [] : servers)];
      await Promise.all(all.map((server) => server.close()));
    },
  };
}

/** Opens each node at an address of its own. Answers whether they can be asked there. */
async function openAll(
  nodes: readonly NetworkNode[],
  world: World,
  wanted: NetworkOptions["openNodes"] = false,
): Promise<boolean> {
  if (!wanted) return false;
  const all = new Nodes(nodes);
  const opened = await Promise.allSettled(nodes.map((node) => node.open(world, all)));
  const failed = opened.find((one) => one.status === "rejected");
  if (!failed) return true;
  await Promise.allSettled(nodes.map((node) => node.close()));
  if (wanted === true) throw failed.reason;
  return false;
}

interface WorldOptions {
  readonly clock: Clock | undefined;
  readonly pictures: string;
  readonly apps: number;
  readonly isOnShow: boolean;
  readonly memory: string | undefined;
}

function makeWorld({ memory, clock = seconds, ...options }: WorldOptions): World {
  if (memory === undefined) return startWorld({ ...options, clock });
  const journal = new Journal(join(memory, "world.jsonl"), clock);
  const hasPayments = options.isOnShow && journal.hasPayments;
  const world = startWorld({ ...options, hasPayments, clock: journal.clock });
  return { ...world, chain: journal.resume(world.chain), clock };
}

function countPayments({ chain }: World): ReadonlyMap<string, number> {
  const counts = new Map<string, number>();
  chain.listeners.act.add((act, height) => {
    if (height !== undefined) return;
    for (const receiver of act.payments.keys()) counts.set(receiver, (counts.get(receiver) ?? 0) + 1);
  });
  return counts;
}

function seconds(): number {
  return Math.floor(Date.now() / 1000);
}

function addressesOf({ people }: World, ...names: readonly string[]): readonly string[] {
  return people.flatMap(({ address, name }) => (names.includes(name) ? address : []));
}

/** The newest post with a film in a language, by that language. */
function filmIn(language: string, world: World): Readonly<Record<string, string>> {
  const [post] = newest("video", 1, language, world);
  return post === undefined ? {} : { [language]: post };
}

/** Long articles are the guides here. */
function helpIn(world: World): ProjectConfig["help"] {
  return { guides: newest("article", 3, "en", world), videos: newest("video", 3, "en", world) };
}

/** Ids of posts of a type. */
const newest = (...asked: Parameters<typeof newestPosts>): readonly string[] =>
  newestPosts(...asked).map(({ txid }) => txid);

function newestPosts(type: string, count: number, language: string, { records }: World): FeedRecord["contents"] {
  const asked = [0, "", count, language, [], [type], [], [], [], ""];
  const { contents = [] } = (records.answer("gethistoricalstrip", asked)?.data ?? {}) as Partial<FeedRecord>;
  return contents;
}
