/** What travels between the application and a proxy: its paths with their data and answers, and the proof of who asks. */
import type { CommentRecord, KnownVideos, PostRecord } from "./records";

/** A proxy's answer. An empty one reaches the caller as `{}`. Errors come with another status than 2xx; status 261 alone means code 261. */
export type ProxyAnswer<Data> =
  | {
      readonly data: Data;
      /** Key of the node that took a transaction. */
      readonly node?: string;
    }
  | { readonly error: string | NodeError };

export interface NodeError {
  readonly code: number;
  readonly message?: string;
}

/** Proves that the person behind an address asks. */
export interface AddressSignature {
  /** `date=<ISO time>,exp=<seconds>,s=<hex of the context>`; the context is the proxy's `session`. */
  readonly nonce: string;
  /** r and s as 64 bytes in hex, low s, over the SHA-256 of `nonce`. */
  readonly signature: string;
  readonly pubkey: string;
  readonly address: string;
  readonly v: 1;
}

/** Body of `POST /<path>`: the path's data with one of these. */
export interface Signed {
  readonly signature?: AddressSignature;
  /** Somebody is signed in, but this path needs no proof. */
  readonly state?: 1;
}

export type Nothing = Readonly<Record<string, never>>;
export interface Path<Data, Answer> {
  readonly data: Data;
  readonly answer: Answer;
}

export interface ProxyPaths {
  readonly ping: Path<Nothing, { readonly session: string; readonly height: number; readonly node: string }>;
  /** Signed. */
  readonly info: Path<Nothing, { readonly info: ProxyInfoRecord }>;
  /** Signed. */
  readonly stats: Path<Nothing, { readonly stats: readonly { readonly time: string; readonly info: unknown }[] }>;
  /** Signed. A command of `Administration`. */
  readonly manage: Path<{ readonly action: string; readonly data: object }, object>;
  /** For administrators, like the seven below it. */
  readonly closeallwss: Path<Commanded, object>;
  readonly heapdump: Path<Commanded, object>;
  readonly clearrmt: Path<Commanded, object>;
  readonly clearcache: Path<Commanded, object>;
  readonly clearlogs: Path<Commanded, object>;
  /** Starts the video servers' part of the proxy again. */
  readonly "peertube/restart": Path<Commanded, object>;
  /** Forgets which first coins are being paid. Whoever was paid already isn't paid again. */
  readonly "wallet/clearexecuting": Path<Nothing, object>;
  readonly "nodes/clearnodesstats": Path<Nothing, object>;
  /** Makes a candidate one of the nodes that the proxy asks. */
  readonly "nodes/addfromtemp": Path<{ readonly keynode: string }, object>;
  /** Signed; for administrators. Figures as the proxy keeps them. */
  readonly "notifications/stats": Path<Nothing, object>;
  /** Which blocks its nodes hold. */
  readonly "nodes/chain": Path<Nothing, { readonly chain?: ForkRecord }>;
  readonly "nodes/select": Path<{ readonly fixed: string }, { readonly node?: NodeKey }>;
  readonly "nodes/canchange": Path<{ readonly node: string }, { readonly node?: NodeKey }>;
  readonly "nodes/get": Path<Nothing, { readonly nodes: readonly NodeAddress[] }>;
  readonly peertubeserversList: Path<Nothing, { readonly archivedPeertubeServers: readonly string[] }>;
  /** Signed. A solved captcha is named again; otherwise the present one or null. */
  readonly captcha: Path<{ readonly captcha: string | null }, CaptchaRecord & { readonly img: string }>;
  readonly captchaHex: Path<
    { readonly captcha: string | null; readonly language: string },
    CaptchaRecord & {
      readonly hex: boolean;
      readonly frames: readonly (readonly string[])[];
      /** Over each frame. */
      readonly overlay: readonly string[];
      readonly angles?: readonly number[];
    }
  >;
  /** Signed. Fails with "captchanotequal_angles" or, after too many tries, "captchashots". */
  readonly makecaptcha: Path<
    { readonly captcha: string | null; readonly text: string; readonly angles: readonly number[] | null },
    { readonly id: string; readonly done: boolean }
  >;
  /** Signed. The answer is the request's id; fails with "captcha", "error", "iplimit" or "uniq". */
  readonly "free/balance": Path<
    { readonly address: string; readonly captcha: string; readonly key: "registration" | "balance" },
    string
  >;
  readonly "free/registration": Path<{ readonly address: string; readonly captcha: string }, { readonly id: string }>;
  /** By exchange, oldest first. The price in a currency stands in `last`, of some exchanges in `last_price`. */
  readonly "exchanges/history": Path<
    Nothing,
    {
      readonly prices: Readonly<
        Record<
          string,
          readonly {
            readonly date: string;
            readonly prices: Readonly<Record<string, { readonly data: Readonly<Record<string, number | string>> }>>;
          }[]
        >
      >;
    }
  >;
  readonly urlPreview: Path<{ readonly url: string }, PagePreview>;
  readonly bitchute: Path<{ readonly url: string }, PagePreview>;
  readonly urlPreviewFormatted: Path<
    { readonly url: string },
    {
      readonly success: 0 | 1;
      readonly meta: {
        readonly title?: string;
        readonly description?: string;
        readonly image?: { readonly url: string };
      };
    }
  >;
  readonly "peertube/videos": Path<
    { readonly urls: readonly string[]; readonly fast?: boolean; readonly update?: boolean },
    KnownVideos
  >;
  /** One video server of each group that suits the work: "upload", "uploadVideo", "importVideo" or "liveStream". */
  readonly "peertube/roys": Path<
    { readonly type?: string; readonly special?: boolean },
    Readonly<Record<string, string>>
  >;
  /** The best server of the group that `roy` stands for; fails with "roy" or "best". */
  readonly "peertube/best": Path<
    { readonly roy?: string; readonly type?: string; readonly special?: boolean },
    { readonly host: string }
  >;
  /** All servers by the number of their group. */
  readonly "peertube/allservers": Path<Nothing, Readonly<Record<string, readonly string[]>>>;
  readonly "peertube/getHosts": Path<
    Nothing,
    readonly Readonly<Record<string, { readonly host: string; readonly ip?: string }>>[]
  >;
  /** Asked with `?host=` in the path; fails with "Host not found". */
  readonly "peertube/getHostIp": Path<{ readonly host: string }, string>;
  /** Posts for a wall of slides; unsorted, some of them several times. */
  readonly "slidemodule/get": Path<{ readonly tag: string }, readonly { readonly txid: string; readonly dt: string }[]>;
  /** Signed, like all about push messages. The applications that this proxy sends some to, joined by commas. */
  readonly "firebase/info": Path<Nothing, { readonly id: string }>;
  readonly "firebase/mytokens": Path<
    { readonly device: string },
    { readonly tokens: readonly (Pick<PushRegistration, "token" | "id"> & { readonly address?: string })[] }
  >;
  readonly "firebase/set": Path<PushRegistration, Nothing>;
  readonly "firebase/settings": Path<Pick<PushRegistration, "device" | "settings">, Nothing>;
  readonly "firebase/revokedevice": Path<{ readonly device: string }, Nothing>;
  readonly "firebase/revoke": Path<{ readonly token: string }, Nothing>;
  /** Push messages of mini-apps. */
  readonly "miniapp/addToken": Path<
    { readonly appId: string; readonly address: string },
    { readonly token: string; readonly address: string }
  >;
  readonly "miniapp/checkToken": Path<
    { readonly appId: string; readonly address: string },
    { readonly exists: boolean }
  >;
  /** Signed; also answered by a separate translation proxy. */
  readonly "translate/share": Path<{ readonly txid: string; readonly dl: string }, PostRecord>;
  readonly "translate/comment": Path<{ readonly id: string; readonly dl: string }, CommentRecord>;
}

interface Commanded {
  readonly data: Nothing;
}
export interface BlockLink {
  readonly height: number | string;
  readonly blockhash: string;
}
/** The last blocks of each node, and those on which they agree. */
export interface ForkRecord {
  readonly chains?: Readonly<Record<string, readonly BlockLink[]>> | readonly (readonly BlockLink[])[];
  readonly commonHeight?: number | string;
  readonly commonchain?: readonly BlockLink[];
}

export interface PushRegistration {
  readonly device: string;
  readonly token: string;
  /** Of the application. */
  readonly id: string;
  /**
   * Which kinds are wanted: coins, likes, dislikes, comments, answers, followers, thumbs on comments, wins; `web` for other devices
   * than phones.
   */
  readonly settings: Readonly<Partial<Record<"t" | "u" | "d" | "c" | "a" | "f" | "cs" | "w" | "web", boolean>>>;
}
export interface NodeKey {
  readonly key: string;
  readonly host?: string;
}
export interface NodeAddress {
  readonly host: string;
  readonly port: number;
  readonly wss: number;
}
export interface CaptchaRecord {
  readonly id: string;
  readonly done: boolean;
  /** Test networks tell the answer. */
  readonly result?: string;
}
export interface ProxyInfoRecord {
  readonly captcha: { readonly hexCaptcha: boolean };
  readonly wallet: {
    readonly addresses: { readonly registration: { readonly ready: boolean; readonly unspents: number } };
  };
  readonly firebase?: { readonly useNotifications: boolean; readonly inited: boolean };
  readonly tor?: {
    /** The desktop's own proxy may say here, too, that all goes through Tor. */
    readonly enabled?: string;
    readonly enabled3: string;
    readonly state: { readonly status: string; readonly info?: string };
  };
}

/** What a linked page says of itself. */
export interface PagePreview {
  readonly og?: { readonly title?: string; readonly description?: string; readonly image?: string };
  /** Of a site of videos. */
  readonly video?: { readonly as: string; readonly preview: string };
}
