/**
 * The deployment's configuration: the file `config.js` beside the page sets `project_config` and a few flags before the
 * application starts. All of it may be missing; everything has a default.
 */

export interface ProxyAddress {
  readonly host: string;
  readonly port: number;
  readonly wss: number;
  /** Only for servers on this computer: `false` talks without a certificate. */
  readonly ssl?: boolean;
}

/**
 * A node of the chain with which a page begins that goes on without proxies. Its ports are the network's usual ones
 * unless it names others.
 */
export interface SeedNode {
  readonly host: string;
  readonly name?: string;
  readonly port?: number;
  readonly ws?: number;
  readonly sport?: number;
  readonly sws?: number;
}

export interface Servers {
  readonly proxy: readonly ProxyAddress[];
  /** Without any the page never talks to nodes directly. */
  readonly nodes?: readonly SeedNode[];
  readonly matrix: string;
  readonly matrixMirrors: readonly string[];
  readonly translateProxy?: ProxyAddress;
  readonly monetization?: { readonly url: string; readonly auth: string };
}

export interface Presentation {
  /** The film's id on the site that has it. */
  readonly id: string;
  readonly source?: "youtube" | "vimeo" | "bitchute" | "peertube" | "brighteon" | "stream.brighteon";
  /** For "peertube": the server's host. */
  readonly server?: string;
}

/** `project_config` as the deployment writes it. */
export interface ProjectConfig {
  readonly servers?: { readonly production?: Partial<Servers>; readonly test?: Partial<Servers> };
  readonly developapps?: readonly unknown[];
  /**
   * A host of this computer with its port, such as "localhost:8089": mini-apps at `<name>.localhost:8089` go without a certificate. Only the
   * local network has one.
   */
  readonly localApps?: string;
  /** Nodes, each as host and port, that give out the reviews of mini-apps; without any the proxy chooses one. */
  readonly reviewNodes?: readonly string[];
  /** Word of the link scheme and prefix of stored records. */
  readonly protocol?: string;
  /** The chat's package lies beside the application. */
  readonly chat?: boolean;
  /** The package for calls lies beside the chat's. */
  readonly calls?: boolean;
  /** Host of the web site, and that of the test network. */
  readonly url?: string;
  readonly turl?: string;
  readonly name?: string;
  readonly fullname?: string;
  /** Address for people's questions. */
  readonly support?: string;
  /** Ids of built-in topics with which people begin who have never chosen any. */
  readonly preferredtags?: readonly string[];
  /** Address of the makers' source code. */
  readonly sourceCode?: string;
  /** Where the application and the node can be had, by platform. */
  readonly applications?: Readonly<Partial<Record<"ui" | "node", Readonly<Record<string, ApplicationDownload>>>>>;
  /** People who read in a browser hear now and then that there are applications. */
  readonly invitesToApps?: boolean;
  readonly electron?: { readonly protocol?: string };
  /** The network's own domains; pictures from them may be shown anywhere. */
  readonly pictureDomains?: readonly string[];
  /**
   * Accounts that newcomers may want to follow, by the language of their interface, and "test" for the test network.
   */
  readonly suggestedAccounts?: Readonly<Record<string, readonly SuggestedAccount[]>>;
  /** Accounts that newcomers follow unless they decide against it. */
  readonly regAccounts?: readonly string[];
  /** Id of the mini-app in which people buy and sell. */
  readonly marketplace?: string;
  /** Posts that no feed shows. */
  readonly hiddenPosts?: readonly string[];
  /** Hosts of pictures that have moved, old to new. */
  readonly movedPictureHosts?: Readonly<Record<string, string>>;
  /** Keeps the pictures of the video servers that proxies name as archived; with its port, if it has one. */
  readonly archiveHost?: string;
  /** Accounts that differ from others, by address. */
  readonly accounts?: {
    /** Whose owners are known to be who they say they are. */
    readonly verified?: readonly string[];
    /** The network's own account, whose posts everybody hears of. */
    readonly official?: string;
    /** May carry the network's or the brand's name in theirs. */
    readonly named?: readonly string[];
    /** Shown nowhere, or not on the web site. */
    readonly hidden?: readonly string[];
    readonly hiddenOnSite?: readonly string[];
    /**
     * Exchange coins for money. The page for authors shows the cards of all, the one for advertisers only those of the
     * first two.
     */
    readonly exchangers?: readonly string[];
    /** The makers' own, for trying things out. */
    readonly tests?: readonly string[];
  };
  /** Base address of the host that takes people's letters to the makers, with a slash at its end. */
  readonly letters?: string;
  /** The makers' exchange desk, for other coins. */
  readonly exchange?: {
    /** Base address of its requests, without a slash at its end. */
    readonly api: string;
    /** Takes forms about deals. */
    readonly deals: string;
    /** The account that sells: no deal is larger than a third of what it has. */
    readonly seller?: string;
  };
  /** For people who want to give the makers something. A way without an address isn't offered. */
  readonly makers?: {
    readonly zelt?: string;
    readonly monero?: string;
    /** Addresses of accounts that have given something. */
    readonly supporters?: readonly string[];
  };
  /** What the page about boosts shows beside its words. */
  readonly boosting?: BoostingPage;
  /** The film that presents the network, on the page `video`. Without one there is no such page. */
  readonly presentation?: Presentation;
  /** Base address of the block explorer, with a slash at its end. */
  readonly explorer?: string;
  /** Base address at which the block explorer answers questions about the coin, with a slash at its end. */
  readonly explorerRest?: string;
  /** Posts that the help centre shows. */
  readonly help?: { readonly guides?: readonly string[]; readonly videos?: readonly string[] };
  /** Site of the chat application. */
  readonly chatSite?: string;
  /** Where the chat application's latest release lists its files. */
  readonly chatRelease?: { readonly url: string; readonly page?: string };
  /** Films on the page for visitors, by the links that posts name them with (`peertube://<host>/<id>`). */
  readonly landingVideos?: readonly string[];
  /** Id of the post that the page about nodes shows. */
  readonly nodePost?: string;
  /** An account whose comments, and the answers to them, the list of the latest comments leaves out. */
  readonly unlistedCommentator?: string;
  /** The site has a socket at `/live-videos` that tells when live streams begin and end; else their servers are asked now and then. */
  readonly liveVideos?: boolean;
  /** Address of the public list of video servers, for whoever goes on without proxies. */
  readonly videoServers?: string;
  /** Hosts that are reached directly, with all below them, whatever people have set for Tor. */
  readonly whitelistHosts?: readonly string[];
  /**
   * The server with the list of nodes that people run for everybody. Only servers on this computer go without a
   * certificate.
   */
  readonly apiproxy?: { readonly host: string; readonly port: number; readonly ssl?: boolean };
  /** Administrators of proxies look after its bots and the posts that its feeds use, too. */
  readonly adminTools?: boolean;
  /** Host of the proxy that knows the posts of slideshows; without it the current one is asked. */
  readonly slidesHost?: string;
  /** Servers that help the viewers of a film to connect to each other through routers and firewalls. */
  readonly relays?: readonly RTCIceServer[];
  /**
   * Base address of a gateway to the distributed file network, with a slash at its end. Without it films there are
   * shown as links only.
   */
  readonly fileGateway?: string;
  /** Base address of the endpoint for usage and error rows; without it nothing is sent. */
  readonly metrics?: string;
  /** What the web's client for push messages has to know of its service: JSON, written in hex. */
  readonly firebaseweb?: string;
  /** Key under which older versions kept the secret phrase; only used to read it. */
  readonly storedPhraseKey?: string;
  /** Where people's pictures go when no video server takes them. */
  readonly pictureHosts?: {
    /** The network's own: takes pictures with its key at one address and shows them in a folder at another. */
    readonly own?: { readonly upload: string; readonly pictures: string; readonly key: string };
    /** Asked last. `api` ends with a slash. */
    readonly other?: { readonly api: string; readonly clientId: string };
  };
  /** The shared account with which the video servers take pictures. */
  readonly peertubeCreds?: { readonly username: string; readonly password: string };
  /** A page served from this host talks to a proxy on the same host. */
  readonly prereleaseHost?: string;
}

/** Addresses of pages and pictures. What is missing isn't shown. */
export interface BoostingPage {
  /** Ids of posts with a film that explains boosts, by the language of the interface. */
  readonly films?: Readonly<Record<string, string>>;
  /** Where coins can be bought, and the coin's own site. */
  readonly exchange?: string;
  readonly coinSite?: string;
  /** Public source of the application, which says how views are counted. */
  readonly source?: string;
  /** Pictures of the site's statistics, and of who reads. */
  readonly statistics?: readonly string[];
  readonly audience?: readonly string[];
  /** By language: first the picture of the market, then one for each step of advertising. */
  readonly steps?: Readonly<Record<string, readonly string[]>>;
}

/** An address; with `s` newcomers follow it unless they don't want to. */
export type SuggestedAccount = string | { readonly a: string; readonly s?: boolean };

export interface ApplicationDownload {
  /** A plain link, such as that of a store. */
  readonly href?: string;
  /** A file of the latest release: `url` lists what belongs to that, `page` shows people all releases. */
  readonly github?: { readonly url: string; readonly name: string; readonly gfname?: string; readonly page?: string };
  /** A second one, for older systems. `label` is a key of the catalogue. */
  readonly githubalt?: { readonly url: string; readonly name: string; readonly label?: string; readonly page?: string };
}

/** Flags and values that the entry page sets beside `project_config`. */
export interface PageFlags {
  readonly project_config?: ProjectConfig;
  /** Runs the application on the test network. */
  readonly vuvuzivorarav?: boolean;
  /** Whether nodes are talked to directly when no proxy answers; by default in the phone's shell, on the test network and on this computer. */
  readonly localNodeProxy?: boolean;
  /** Base address of the relay through which a page reaches nodes. */
  readonly localNodeCorsRelay?: string;
  /** The page that other sites show in a frame. */
  readonly _OpenApi?: boolean;
  readonly tessarinepublicpath?: string;
  readonly tessarinedomain?: string;
  /** The phone's build from a store; it never offers updates of its own. */
  readonly tessarinestore?: boolean;
  /** The phone's build without the services of Google. */
  readonly tessarinegfree?: boolean;
}

export interface Configuration extends ProjectConfig {
  readonly test: boolean;
  readonly embedded: boolean;
  readonly fromStore: boolean;
  readonly withoutGoogle: boolean;
  readonly network: Servers;
  readonly protocol: string;
  readonly displayName: string;
  /** Path under which the site serves the application, with both slashes. */
  readonly publicPath: string;
  readonly domain: string;
  /** Release in the form major.minor.patch, and the commit that it was built from. */
  readonly version: string;
  readonly build: string;
  readonly localNodeProxy: PageFlags["localNodeProxy"] | undefined;
}

export function readConfiguration(page: PageFlags, { hostname }: Pick<Location, "hostname">): Configuration {
  const config = page.project_config ?? {};
  // Pages may also write 1. To take that for the main network would cost people real coins
  const test = Boolean(page.vuvuzivorarav);
  const { monetization, ...servers } = (test ? config.servers?.test : config.servers?.production) ?? {};
  const prerelease = hostname !== "" && hostname === config.prereleaseHost;
  const proxy = prerelease ? [{ host: hostname, port: 8899, wss: 8099 }] : (servers.proxy ?? []);
  return {
    ...config,
    test,
    embedded: page._OpenApi === true,
    fromStore: page.tessarinestore === true,
    withoutGoogle: page.tessarinegfree === true,
    network: {
      ...servers,
      // The address is of no use without the key, nor the key without the address
      ...(monetization?.url && monetization.auth && { monetization }),
      proxy,
      matrix: servers.matrix ?? "",
      matrixMirrors: servers.matrixMirrors ?? [],
    },
    protocol: config.protocol || "corvella",
    displayName: config.fullname || config.name || "Corvella",
    publicPath: page.tessarinepublicpath ?? "/tessarine/",
    domain: page.tessarinedomain ?? config.url ?? "",
    version: __VERSION__,
    build: __BUILD__,
    localNodeProxy: page.localNodeProxy,
  };
}
