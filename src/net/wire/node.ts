/** The node methods that the application calls through a proxy, each with its parameters and answer. */
import type {
  ActivityRecord,
  BoostRecord,
  Relation,
  PostRecord,
  ContentRecord,
  Flags,
  CommentRecord,
  ProfileRecord,
  UserStateRecord,
  CollectionRecord,
  MiniappRecord,
  ScoreRecord,
  JuryRecord,
  TransferRecord,
  UnspentRecord,
  TransactionRecord,
  NodeInfo,
  FeedRecord,
} from "./records";
import type { MissedEvents } from "./socket";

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
  readonly locally?: boolean;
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
  readonly getaccountsetting: Call<readonly [address: string], string | { readonly d: string }>;
  readonly getusersubscribes: Call<readonly [address: string], readonly Relation[]>;
  readonly getusersubscribers: Call<readonly [address: string], readonly string[]>;
  readonly getuserblockings: Call<readonly [address: string], readonly string[]>;
  readonly getrecommendedaccountbyaddress: Call<
    readonly [address: string, "", readonly [], language: string, count: number],
    readonly { readonly address: string }[]
  >;
  readonly getuserstatistic: Call<
    readonly [addresses: readonly string[], height: number, blocks: number, depth?: number],
    readonly Readonly<Record<string, unknown>>[]
  >;
  readonly getaccountearning: Call<
    readonly [address: string, from: number, to: number],
    readonly Readonly<Record<string, number | string>>[]
  >;

  /**
   * What a person has done in blocks below a height, newest first; after the last comes an empty answer. Filters are kinds of
   * activities, none asks for all.
   */
  readonly getactivities: Call<
    readonly [address: string, height: number, unused: null, filters: readonly string[]],
    readonly ActivityRecord[]
  >;
  /** Height 0 is now. Amounts are whole coins with decimals. */
  readonly getboostsbyaddress: Call<
    readonly [address: string, height: number, direction: "both" | "sent" | "received", count: number, offset: number],
    {
      readonly height: number;
      readonly totals: {
        readonly sent?: number;
        readonly received?: number;
        readonly sentAmount?: number;
        readonly receivedAmount?: number;
      };
      readonly boosts: readonly BoostRecord[];
    }
  >;
  /** What others think of all that a person has published of a type. */
  readonly getcontentstatistic: Call<
    readonly [addresses: readonly string[], type: string],
    readonly {
      readonly address: string;
      readonly scoreSum: number | string;
      readonly scoreCnt: number | string;
      readonly countLikers: number | string;
    }[]
  >;

  /** What has happened to a person in blocks above a height; not more than `count` notices. */
  readonly getmissedinfo: Call<readonly [address: string, from: number, count: number], MissedEvents>;

  // The jury
  readonly getalljury: Call<readonly [], readonly JuryRecord[]>;
  /** What a moderator has to judge. */
  readonly getjuryassigned: Call<readonly [address: string], readonly JuryRecord[]>;
  readonly getjurymoderators: Call<readonly [id: string], readonly string[]>;

  // Finding
  readonly search: Call<
    readonly [
      text: string,
      kind: "posts" | "videos" | "all" | "fs",
      /** Without one the newest. */
      height: number | null,
      start: number,
      count: number,
      author?: string,
    ],
    /** Videos stand among the posts. Not every answer tells how many there are in all. */
    Readonly<Record<string, { readonly data: readonly PostRecord[]; readonly count?: number }>>
  >;
  /** Posts that have one of the links. */
  readonly searchlinks: Call<
    readonly [links: readonly string[], types: readonly string[], height: number, count: number],
    readonly PostRecord[]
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
  /** Nodes refuse this spelling. The queue then pays its least fee. */
  readonly estimateSmartFee: Call<readonly [blocks: number], { readonly feerate: number }>;
  /** Both answer the transaction's id. */
  readonly sendrawtransaction: Call<readonly [hex: string], string>;
  readonly sendrawtransactionwithmessage: Call<readonly [hex: string, record: unknown, kind: string], string>;
}
