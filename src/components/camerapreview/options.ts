/** What the phone's camera and pictures are opened with. */
export interface PictureQuestion {
  /** Several pictures may be marked and used together; otherwise one is answered. */
  readonly multiple?: boolean;
  /** Millions of points that a picture of the camera stays below. */
  readonly mp?: number;
  /** Endings of files that may be chosen elsewhere. */
  readonly ext?: readonly string[];
}

declare module "../../frame/load-record" {
  interface ScreenData {
    camerapreview: PictureQuestion;
  }
  interface ScreenAnswers {
    /** As data URLs. */
    camerapreview: readonly string[];
  }
}
