/** What the phone's camera and pictures are opened with. */
export interface PictureQuestion {
  /** Several may be marked and used together; otherwise the first one counts. */
  readonly multiple?: boolean;
  /** Millions of points that a picture of the camera stays below. */
  readonly mp?: number;
  /** Of files that are chosen elsewhere. */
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
