/**
 * What travels between the application and the network's servers: every proxy path and node method with its parameters and
 * answer, and the messages of the socket. The local network shares these types and nothing else with the application.
 */
import type {
  CollectionRecord,
  CommentRecord,
  ContentRecord,
  FeedRecord,
  Flags,
  JuryRecord,
  MiniappRecord,
  NodeInfo,
  PostRecord,
  ProfileRecord,
  ScoreRecord,
  TransactionRecord,
  TransferRecord,
  UnspentRecord,
  UserStateRecord,
  VideoRecord,
} from "./wire-records";

export type * from "./wire-records";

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

type Nothing = Readonly<Record<string, never>>;
interface Path<Data, Answer> {
  readonly data: Data;
  readonly answer: Answer;
}

export interface ProxyPaths {
  readonly ping: Path<Nothing, { readonly session: string; readonly height: number; readonly node: string }>;
  /** Signed. */
  readonly info: Path<Nothing, { readonly info: ProxyInfoRecord }>;
  /** Signed. */
  readonly stats: Path<Nothing, { readonly stats: readonly { readonly time: string; readonly info: unknown }[] }>;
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
  readonly "exchanges/history": Path<Nothing, { readonly prices: Readonly<Record<string, unknown>> }>;
  readonly urlPreview: Path<{ readonly url: string }, PagePreview>;
  readonly bitchute: Path<{ readonly url: string }, PagePreview>;
  readonly urlPreviewFormatted: Path<
    { readonly url: string },
    {
      readonly success: boolean;
      readonly meta: {
        readonly title?: string;
        readonly description?: string;
        readonly image?: { readonly url: string };
      };
    }
  >;
  readonly "peertube/videos": Path<
    { readonly urls: readonly string[]; readonly fast?: boolean; readonly update?: boolean },
    Readonly<Record<string, VideoRecord>>
  >;
  /** Signed; also answered by a separate translation proxy. */
  readonly "translate/share": Path<{ readonly txid: string; readonly dl: string }, PostRecord>;
  readonly "translate/comment": Path<{ readonly id: string; readonly dl: string }, CommentRecord>;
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
  readonly tor?: { readonly enabled3: string; readonly state: { readonly status: string; readonly info?: string } };
}

/** What a linked page says of itself. */
export interface PagePreview {
  readonly og?: { readonly title?: string; readonly description?: string; readonly image?: string };
  readonly video?: object;
}

/** Body of `POST /rpc/<method>`, or `/rpc-ex/<method>` for feeds with their authors and videos. */
export interface NodeCall<Method extends keyof NodeMethods = keyof NodeMethods> {
  readonly parameters: NodeMethods[Method]["parameters"];
  readonly method: Method;
  /** MD5 of the parameters' JSON text, each character as its low byte. */
  readonly cachehash?: string;
  readonly options?: NodeOptions;
  readonly state?: 1;
}

export interface NodeOptions {
  /** The node that the proxy should ask. */
  node?: string;
  /** A node forced by the caller. */
  readonly fnode?: string;
  readonly ex?: boolean;
  readonly cache?: boolean;
  readonly fastvideo?: boolean;
  readonly updateRPCCache?: boolean;
}

/**
 * Which posts: height (0 is newest), the post after which the page begins or "", how many, language or "", tags (any of
 * them), types, two lists that nobody uses, excluded tags. Tags are in lower case and percent-encoded.
 */
export type FeedParameters = readonly [
  height: number,
  after: string,
  count: number,
  language: string,
  tags: readonly string[],
  types: readonly string[],
  unused1: readonly [],
  unused2: readonly [],
  excludedTags: readonly string[],
];

type Call<Parameters extends readonly unknown[], Answer> = { readonly parameters: Parameters; readonly answer: Answer };

export interface NodeMethods {
  readonly getnodeinfo: Call<readonly [], NodeInfo>;
  readonly getpeerinfo: Call<readonly [], readonly { readonly addr: string }[]>;

  // Feeds
  readonly gethierarchicalstrip: Call<FeedParameters, FeedRecord>;
  readonly gethistoricalstrip: Call<FeedParameters, FeedRecord>;
  readonly getprofilefeed: Call<
    readonly [...FeedParameters, "", author: string, keyword: string, order: string, direction: string],
    FeedRecord
  >;
  readonly getsubscribesfeed: Call<readonly [...FeedParameters, "", address: string | null], FeedRecord>;
  readonly gettopfeed: Call<readonly [...FeedParameters, "", depth: number], FeedRecord>;
  readonly getmostcommentedfeed: Call<readonly [...FeedParameters, "", period: number], FeedRecord>;
  readonly gethotposts: Call<
    readonly [count: string, period: string | number, offset: string | number, language: string, type?: string],
    FeedRecord
  >;
  readonly getrecommendedcontentbyaddress: Call<
    readonly [author: string, "", types: readonly string[], language: string, count: number],
    FeedRecord
  >;
  /** Its third parameter is a depth. */
  readonly getboostfeed: Call<
    FeedParameters,
    {
      readonly height: number;
      readonly boosts: readonly { readonly txid: string; readonly boost: number; readonly flags?: Flags }[];
    }
  >;

  // Posts, comments, scores
  readonly getrawtransactionwithmessagebyid: Call<
    readonly [txids: readonly string[], address?: string],
    readonly (PostRecord | CollectionRecord)[]
  >;
  readonly getcontents: Call<readonly [address: string], readonly ContentRecord[]>;
  readonly getcomments: Call<
    readonly [postid: string, parentid: string, address: string, ids?: readonly string[]],
    readonly CommentRecord[]
  >;
  readonly getlastcomments: Call<readonly [count: string, "", language: string], readonly CommentRecord[]>;
  /** The asking person's own scores of these posts and comments. */
  readonly getpagescores: Call<readonly [txids: readonly string[], address: string], readonly ScoreRecord[]>;
  readonly getpostscores: Call<readonly [txid: string], readonly ScoreRecord[]>;
  readonly getprofilecollections: Call<
    readonly [...FeedParameters, "", address: string],
    { readonly height: number; readonly contents: readonly CollectionRecord[] }
  >;

  // People
  readonly getuserprofile: Call<readonly [addresses: readonly string[], light?: "0" | "1"], readonly ProfileRecord[]>;
  readonly getuserstate: Call<readonly [addresses: readonly string[]], readonly UserStateRecord[]>;
  readonly getuseraddress: Call<
    readonly [name: string],
    readonly { readonly name: string; readonly address: string }[]
  >;
  readonly getaddressregistration: Call<
    readonly [addresses: readonly string[]],
    readonly { readonly address: string; readonly date: number }[]
  >;
  readonly getaccountsetting: Call<readonly [address: string], string>;
  readonly getusersubscribes: Call<readonly [address: string], readonly string[]>;
  readonly getusersubscribers: Call<readonly [address: string], readonly string[]>;
  readonly getuserblockings: Call<readonly [address: string], readonly string[]>;
  readonly getrecommendedaccountbyaddress: Call<
    readonly [address: string, "", readonly [], language: string, count: number],
    readonly { readonly address: string }[]
  >;
  readonly getuserstatistic: Call<
    readonly [addresses: readonly string[], from: number, blocks: number],
    readonly Readonly<Record<string, unknown>>[]
  >;
  readonly getaccountearning: Call<
    readonly [address: string, from: number, to: number],
    readonly Readonly<Record<string, number | string>>[]
  >;

  // The jury
  readonly getalljury: Call<readonly [], readonly JuryRecord[]>;
  /** What a moderator has to judge. */
  readonly getjuryassigned: Call<readonly [address: string], readonly JuryRecord[]>;
  readonly getjurymoderators: Call<readonly [id: string], readonly string[]>;

  // Finding
  readonly search: Call<
    readonly [text: string, kind: "posts" | "videos", height: number, start: number, count: number, author?: string],
    Readonly<Record<string, { readonly data: readonly PostRecord[]; readonly count: number }>>
  >;
  readonly searchusers: Call<
    readonly [text: string, "users", height: number, start: number, count: number],
    readonly ProfileRecord[]
  >;
  readonly gettags: Call<
    readonly [address: string, count: string, height: string, language: string],
    readonly { readonly tag: string; readonly count: number }[]
  >;
  readonly getapps: Call<
    readonly [
      {
        readonly id?: string;
        readonly tags?: readonly string[];
        readonly search?: string;
        readonly topHeight?: number;
        readonly pageStart?: number;
        readonly pageSize?: number;
        readonly orderBy?: string;
        readonly orderDesc?: boolean;
      },
    ],
    readonly MiniappRecord[]
  >;

  // Coins and transactions
  readonly txunspent: Call<
    readonly [addresses: readonly string[], least: number, most: number],
    readonly UnspentRecord[]
  >;
  /** Fails with -5 for an unknown id and -8 for one that is none. With 0 in place of 1 the bytes come, in hex. */
  readonly getrawtransaction: Call<readonly [txid: string, form: 0 | 1], TransactionRecord>;
  /** Transactions that touch any of the addresses, newest first, up to a height; pages count from 0. */
  readonly getaddresstransactions: Call<
    readonly [addresses: readonly string[], height: number, page: number, count: number],
    readonly TransactionRecord[]
  >;
  /** Payments from one address to another since a height, those with certain messages if any are named. */
  readonly getfromtotransactions: Call<
    readonly [from: string, to: string, since: number, messages?: readonly string[]],
    readonly TransferRecord[]
  >;
  readonly estimateSmartFee: Call<readonly [blocks: number], { readonly feerate: number }>;
  /** Both answer the transaction's id. */
  readonly sendrawtransaction: Call<readonly [hex: string], string>;
  readonly sendrawtransactionwithmessage: Call<readonly [hex: string, record: unknown, kind: string], string>;
}

/** What a client sends over the notification socket. */
export type SocketRequest =
  | {
      readonly signature: AddressSignature;
      readonly address: string;
      readonly device: string;
      readonly block: number;
      readonly node: string | null;
    }
  | { readonly msg: "unsubscribe"; readonly addr: string }
  | {
      readonly signature: AddressSignature;
      readonly address: string;
      readonly action: "subscribe.logs" | "unsubscribe.logs";
    };

/** What a proxy sends over it. Unknown kinds are ignored. */
export type SocketMessage =
  | { readonly msg: "registered"; readonly addr: string }
  | { readonly msg: "connectionfailed" }
  | { readonly type: "proxy-message-tick"; readonly data: { readonly settings: unknown; readonly state: unknown } }
  | { readonly type: "proxy-settings-changed"; readonly data: ProxySettings }
  | { readonly type: "changenode" }
  | ({ readonly msg: "new block"; readonly height: number } & BlockNews)
  /** What was missed, in one. */
  | ({ readonly msg: "newblocks"; readonly block?: number; readonly height?: number } & BlockNews)
  | {
      readonly msg: "transaction";
      readonly addr: string;
      readonly txid: string;
      /** A number as text, like the amount in base units. */
      readonly nout: string;
      readonly time: number;
      readonly amount: string;
      /** Only once it is in a block. */
      readonly height?: number;
      readonly donation?: boolean;
    }
  | {
      readonly msg: "comment";
      readonly mesType: "post" | "answer";
      readonly addr: string;
      readonly addrFrom: string;
      readonly txid: string;
      readonly posttxid: string;
      readonly parentid: string;
      readonly answerid: string;
      readonly commentid?: string;
      readonly reason?: "post" | "answer";
      readonly donation?: boolean;
      /** The donation in base units. */
      readonly amount?: string;
      readonly time: number;
      readonly nblock?: number;
    }
  | {
      readonly msg: "event";
      readonly mesType: "upvoteShare" | "cScore" | "subscribe" | "subscribePrivate" | "unsubscribe" | "userInfo";
      readonly addr: string;
      readonly addrFrom: string;
      readonly txid: string;
      readonly posttxid?: string;
      readonly commentid?: string;
      readonly upvoteVal?: number;
      readonly time: number;
      readonly nblock?: number;
    };

interface BlockNews {
  readonly time?: number;
  readonly sharesLang?: Readonly<Record<string, number>>;
  readonly sharesSubscr?: number;
  readonly contentsLang?: Readonly<Record<string, Readonly<Record<string, number>>>>;
  /** How many cases wait for the person's verdict. */
  readonly jury?: number;
}

export interface ProxySettings {
  readonly host?: string;
  readonly ports?: { readonly https?: number; readonly wss?: number };
  readonly enabled?: boolean;
  readonly ssl?: unknown;
}
