/** What travels over the site's own socket at `/live-videos`, which tells players when a live stream begins or ends. */

/** By its number at its server, whose base address has no slash at its end. */
export interface LiveRequest {
  readonly event: "subscribe" | "unsubscribe";
  readonly videoId: number;
  readonly host: string;
}

/** The video's new state, as its server counts them: 1 is on air. */
export interface LiveNews {
  readonly event: "state-change";
  readonly state: number;
}
