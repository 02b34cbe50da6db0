/**
 * What the window for uploads of videos and sound is opened with, and what can be done with it while it works:
 *
 *     const { handle } = await nav.api.load({ id: "uploadpeertube", inWnd: true, essenseData: { isAudio: false } });
 *     scope.hear(handle.clbks.added, (link) => this.#setVideo(link));
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    uploadpeertube: UploadOptions;
  }
  interface ScreenHandles {
    uploadpeertube: UploadWindow;
  }
}
declare module "../../frame/module" {
  interface ScreenHooks {
    /**
     * The window for uploads, of which there is one at most. It works on when the screen that opened it has gone, and
     * the next one takes it over.
     */
    uploadpeertube: { readonly running: UploadWindow | undefined };
  }
}

export interface UploadOptions {
  readonly isAudio?: boolean;
  /** False: the window can't be put aside while it works. */
  readonly allowHide?: boolean;
}

export interface UploadWindow {
  readonly clbks: {
    /** Told the link of a new video. */
    readonly added: Map<string, (link: string) => void>;
    /** The window has closed, with or without a video. */
    readonly closed: Map<string, () => void>;
  };
  uploading(): boolean;
  /** Stops the work; the window stays. */
  cancel(): void;
  /** Brings the window back if it was put aside. */
  show(): void;
  close(): void;
}
