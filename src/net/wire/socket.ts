/** What travels over a proxy's notification socket. */
import type { AddressSignature } from "./proxy";
import type { TransactionRecord } from "./records";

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
  | Notice
  /** A bare transaction stands for the notice of it. */
  | TransactionRecord;

/** Somebody has done something that concerns a person. Its kind stands in `msg`, in `mesType`, or in both. */
export type Notice =
  | (AboutAct & {
      readonly msg: "transaction";
      /** What the coins are for, as far as that matters. */
      readonly mesType?: "userInfo";
      /** A number as text, like the amount in base units. */
      readonly nout: string;
      readonly amount: string;
      /** Only once it is in a block. */
      readonly height?: number;
      /** A comment tells of it. */
      readonly donation?: boolean;
    })
  | (AboutAct & {
      readonly msg: "comment";
      readonly mesType: "post" | "answer";
      readonly reason?: "post" | "answer";
      readonly addrFrom: string;
      readonly posttxid: string;
      readonly parentid: string;
      /** Where it is missing, `txid` is the comment. */
      readonly commentid?: string;
      readonly donation?: boolean;
      /** The donation in base units, as text. */
      readonly amount?: string;
    })
  | (Partial<AboutAct> & { readonly msg: "comment"; readonly reason: "system"; readonly text: string })
  | (AboutAct & {
      readonly msg: "event";
      readonly mesType: "upvoteShare" | "cScore" | "subscribe" | "subscribePrivate" | "unsubscribe" | "userInfo";
      readonly addrFrom: string;
      readonly nameFrom?: string;
      readonly avatarFrom?: string;
      readonly posttxid?: string;
      readonly commentid?: string;
      readonly upvoteVal?: number;
    })
  /** Somebody whose posts a person wants to hear of has written. */
  | (Omit<AboutAct, "txid"> & {
      readonly msg: "event";
      readonly mesType: "postfromprivate";
      readonly addrFrom: string;
      readonly postsCnt: number;
      /** The post, under one name or the other. */
      readonly txid?: string;
      readonly txids?: string;
    })
  | (AboutAct & {
      readonly msg?: "reshare";
      readonly mesType: "reshare";
      readonly addrFrom: string;
      /** The person's own post; `txid` is the new one. */
      readonly txidRepost: string;
    })
  /** The network's makers have written; to everybody. */
  | (Partial<AboutAct> & { readonly msg: "sharetessarine"; readonly addrFrom?: string; readonly txids?: string })
  /** A private message from `address`. */
  | (Partial<AboutAct> & { readonly msg: "message"; readonly address: string });

interface AboutAct {
  readonly addr: string;
  readonly txid: string;
  /** Seconds since 1970. */
  readonly time: number | string;
  readonly nblock?: number;
  /** The node that has told it. */
  readonly node?: string;
}

/** Answer of `getmissedinfo`: the blocks since in one, then notices in any order; nothing when there was none. */
export type MissedEvents = readonly [] | readonly [MissedBlocks, ...(readonly Notice[])];

/** The height stands under one name or the other. */
export interface MissedBlocks extends BlockNews {
  readonly block?: number;
  readonly height?: number;
}

interface BlockNews {
  readonly time?: number;
  readonly sharesLang?: Readonly<Record<string, number>>;
  readonly sharesSubscr?: number;
  /** By kind ("share", "video" or "article") and language. */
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
