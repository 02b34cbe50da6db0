/**
 * What the window for live streams is opened with. It begins a stream at once, or shows the data of the one that a post
 * has already:
 *
 *     const { handle } = await nav.api.load({ id: "streampeertube", inWnd: true, essenseData: { currentLink } });
 *     scope.hear(handle.clbks.added, (link) => this.#setVideo(link));
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    streampeertube: StreamOptions;
  }
  interface ScreenHandles {
    streampeertube: StreamWindow;
  }
}

export interface StreamOptions {
  /** The link of the post that is being written. */
  readonly currentLink?: string;
  /** The window was opened without a composer, which would go on with the stream. */
  readonly isAlone?: boolean;
}

export interface StreamWindow {
  readonly clbks: {
    /** Told the link of a new stream. */
    readonly added: Map<string, (link: string) => void>;
    readonly closed: Map<string, () => void>;
  };
  close(): void;
}
