/** Records of the chain as nodes give them: counts and sums as numbers or as texts. Their texts come from strangers. Times are seconds since 1970, UTC. */

export interface PostSettings {
  /** Who may read it: "0" everybody, "1" followers, "2" signed-in people, "3" paying followers. */
  readonly f?: string | number;
  /** When a scheduled post appears. */
  readonly t?: string | number;
  /** Room of a live stream's chat. */
  readonly c?: string;
  /** Order of the post's parts. */
  readonly a?: readonly string[] | string;
  /** "a" article, "p" post. */
  readonly v?: string;
  readonly version?: number;
  readonly image?: string;
  readonly videos?: readonly string[];
}

export type PostType = "share" | "video" | "audio" | "article" | "stream";

export interface PostRecord {
  readonly txid: string;
  /** Grows with every record of the chain. */
  readonly id: number;
  readonly address: string;
  readonly time: number;
  readonly type: PostType;
  /** Caption, message (an article's is a JSON text), link, tags, pictures, language. Texts are percent-encoded. */
  readonly c: string;
  readonly m: string;
  readonly u: string;
  /** A single one may stand without its list. */
  readonly t: readonly string[] | string;
  readonly i: readonly string[] | string;
  readonly l: string;
  readonly s: PostSettings;
  readonly p?: Readonly<Record<string, unknown>>;
  /** Reposted post. */
  readonly r?: string;
  readonly scoreSum: number | string;
  readonly scoreCnt: number | string;
  /** The asking person's own score; "0" is none. */
  readonly myVal?: number | string;
  readonly comments: number;
  readonly reposted: number;
  /** Or its id alone. */
  readonly lastComment?: CommentRecord | string;
  readonly deleted?: boolean;
  readonly edit?: boolean;
  readonly txidEdit?: string;
}

/** A person's own post in short. */
export interface ContentRecord {
  readonly txid: string;
  readonly time: number;
  readonly content: string;
  /** JSON text of `PostSettings`. */
  readonly settings: string;
  readonly scoreSum: number | string;
  readonly scoreCnt: number | string;
}

/** Complaints by their reason's number. */
export type Flags = Readonly<Record<string, number>>;
/** Chain heights by the ban. */
export type Bans = Readonly<Record<string, number>>;

export interface CommentRecord {
  readonly id: string;
  readonly postid: string;
  readonly parentid: string;
  readonly answerid: string;
  readonly address: string;
  /** JSON text of `message`, `url`, `images` and `info`. */
  readonly msg: string;
  readonly time: number;
  readonly timeUpd: number;
  readonly scoreUp: number | string;
  readonly scoreDown: number | string;
  readonly myScore?: number | string;
  readonly children: number | string;
  /** Donation in base units. */
  readonly amount?: number | string;
  readonly reputation: number;
  readonly deleted?: boolean;
  readonly blck_cnt_cmt?: 0 | 1 | "0" | "1";
  readonly addressContent?: string;
  readonly addressCommentParent?: string;
  readonly addressCommentAnswer?: string;
}

export interface ProfileRecord {
  readonly address: string;
  /** The same address once more; older readers ask for it. */
  readonly adr: string;
  /** Name, picture, about, language, site, referrer, keys, other addresses (JSON text). Texts are percent-encoded. */
  readonly name: string;
  readonly i: string;
  readonly a?: string;
  readonly l?: string;
  readonly s?: string;
  readonly r?: string;
  readonly k?: string;
  readonly b?: string;
  readonly hash: string;
  readonly postcnt: number;
  readonly reputation: number;
  readonly regdate: number;
  readonly subscribes_count: number;
  readonly subscribers_count: number;
  readonly blockings_count: number;
  readonly likers_count?: number;
  readonly blockers_count?: number;
  readonly flags?: Flags;
  readonly firstFlags?: Flags;
  readonly bans?: Bans;
  /** Absent in light answers. */
  readonly subscribes?: readonly Relation[];
  readonly subscribers?: readonly string[];
  readonly blocking?: readonly string[];
  readonly deleted?: boolean;
  readonly dev?: boolean;
  readonly trial?: boolean;
}

export interface Relation {
  readonly adddress: string;
  /** Whether new posts bring a notice. "false" is a true value: compare. */
  readonly private: "true" | "false" | "1" | "0" | boolean;
}

/** What an account may still do today. */
export interface UserStateRecord {
  readonly address: string;
  readonly user_reg_date: number;
  readonly addr_reg_date: number;
  readonly reputation: number;
  readonly balance: number;
  readonly trial: boolean;
  readonly badges: readonly string[];
  readonly postcnt?: number;
  readonly regdate?: number;
  readonly subscribers_count?: number;
  readonly likers_count?: number;
  readonly blockers_count?: number;
  readonly flags?: Flags;
  readonly firstFlags?: Flags;
  readonly [limit: `${string}_spent` | `${string}_unspent`]: number | string;
}

export interface CollectionRecord {
  readonly txid: string;
  readonly id: number;
  readonly address: string;
  readonly time: number;
  readonly height: number;
  readonly c: string;
  readonly l: string;
  readonly i: string;
  readonly s: string;
  readonly contentIds: readonly string[];
  readonly deleted?: boolean;
}

export interface MiniappRecord {
  readonly s1: string;
  readonly s2: string;
  readonly p: { readonly s1: string; readonly s2: string };
}

export interface ScoreRecord {
  readonly address: string;
  readonly posttxid: string;
  readonly value: string;
}

/** A case for the jury: something that people have complained about. */
export interface JuryRecord {
  readonly id: string;
  readonly type: "share" | "comment" | "channel" | "collection";
  /** What is judged: an id, or a channel's address. */
  readonly key: string;
  /** Of a comment. */
  readonly postid?: string;
  readonly parentid?: string;
}

/** Something that a person has done, with what it was done to. */
export interface ActivityRecord {
  readonly hash: string;
  /** "comment", "answer", "boost", ... */
  readonly type: string;
  /**
   * 1 payment, 204 comment or answer, 208 boost, 300 stars, 301 thumb, 302 and 303 follow, 304 unfollow, 305 block, 306
   * unblock.
   */
  readonly txType: number;
  readonly height: number;
  readonly time: number;
  /** Stars or thumb. */
  readonly val?: number | string;
  /** JSON text of `message` and `images`. */
  readonly description?: string;
  /** In base units. */
  readonly inputs?: readonly { readonly addresshash: string; readonly value: number }[];
  readonly outputs?: readonly { readonly addresshash: string; readonly value: number }[];
  readonly postHash?: string;
  /** Of a comment: its own id, whatever edit this is. */
  readonly rootTxHash?: string;
  /** Who was paid or blocked. */
  readonly account?: PersonInShort;
  /** Several were blocked at once. */
  readonly multipleAddresses?: Readonly<Record<string, PersonInShort>>;
  readonly relatedContent?: {
    readonly hash?: string;
    readonly rootTxHash?: string;
    readonly postHash?: string;
    readonly address: string;
    readonly description?: string;
    readonly account?: PersonInShort;
  };
}

/** Name and picture. */
export interface PersonInShort {
  readonly n: string;
  readonly a: string;
}

/** Coins given to make a post more visible. */
export interface BoostRecord {
  readonly direction: "sent" | "received";
  /** Whole coins with decimals, unlike those of `getboostfeed`. */
  readonly boostAmount: number;
  readonly boostAddress: string;
  readonly contentAddress: string;
  readonly time: number;
  readonly txid: string;
  readonly contentTxid: string;
}

/** A payment from one address to another. */
export interface TransferRecord {
  readonly txid: string;
  readonly time: number;
  /** Base units. */
  readonly amount: number;
  readonly height: number;
}

export interface UnspentRecord {
  readonly txid: string;
  readonly vout: number;
  readonly address: string;
  /** Whole coins with decimals. */
  readonly amount: number;
  readonly scriptPubKey: string;
  readonly confirmations: number;
  readonly height: number;
  readonly coinbase: boolean;
  readonly coinstake: boolean;
  /** Belongs to a social act; its change rests longer. */
  readonly tessarinetx: boolean;
  readonly type?: "htlc";
}

export interface TransactionRecord {
  readonly txid: string;
  /** Absent while it waits for a block. */
  readonly height?: number;
  /** May be absent, too, also when it is in one. */
  readonly confirmations?: number;
  readonly nTime: number;
  readonly coinstake: boolean;
  /** A reward's first input has nothing but `coinbase`. What an input was worth stands only in the transaction that it spends. */
  readonly vin: readonly {
    readonly txid?: string;
    readonly vout?: number;
    readonly address?: string;
    readonly coinbase?: string;
    readonly scriptSig?: { readonly asm: string };
  }[];
  readonly vout: readonly {
    readonly n: number;
    readonly value: number;
    readonly scriptPubKey: {
      readonly hex: string;
      readonly asm: string;
      readonly type: string;
      /** One empty text marks the data of a social act, an empty list a transfer's message. */
      readonly addresses: readonly string[];
    };
  }[];
}

export interface NodeInfo {
  readonly version: string;
  readonly chain: "main" | "test";
  readonly time: number;
  readonly lastblock: { readonly height: number; readonly hash: string };
  /** What all together put in to win rewards, in base units. */
  readonly netstakeweight?: number;
}

/**
 * A page of posts, with what the proxy adds for `ex`: who has commented last, apart from the page's own authors, and what it
 * remembers of linked videos.
 */
export interface FeedRecord {
  readonly height: number;
  readonly contents: readonly PostRecord[];
  readonly users?: readonly ProfileRecord[];
  readonly videos?: KnownVideos;
}

/** By link. Among the links stands a list of those whose server gave no answer. */
export type KnownVideos = Readonly<Record<string, VideoRecord | readonly string[]>> & {
  readonly errors?: readonly string[];
};

export interface VideoRecord {
  readonly from: string;
  readonly uuid: string;
  /** Nothing as long as the server fetches the film from elsewhere. */
  readonly previewPath: string | null;
  readonly thumbnailPath: string | null;
  readonly isLive: boolean;
  readonly aspectRatio: number;
  /** 2 and 3: not yet ready to be played. */
  readonly state: { readonly id: number };
  readonly views: number;
  readonly viewers: number;
  readonly duration: number;
  readonly name: string;
  readonly description: string;
  /** ISO times. */
  readonly createdAt: string;
  readonly publishedAt: string;
}
