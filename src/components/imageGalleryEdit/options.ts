/**
 * Lets people crop pictures and put filters on them, and answers all of them as they are then:
 *
 *     const images = [{ original: photo, index: 0 }];
 *     const edited = await nav.api.ask("imageGalleryEdit", { images, apply: true, crop: { aspectRatio: 1 } });
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    imageGalleryEdit: PictureEditorOptions;
  }
  interface ScreenAnswers {
    imageGalleryEdit: readonly EditedPicture[];
  }
}

export interface PictureEditorOptions {
  readonly images: readonly EditedPicture[];
  /** The index of the picture that comes first. */
  readonly initialValue?: number;
  /** One picture that only has to be cropped: the tools are open, and one press ends it. */
  readonly apply?: boolean;
  readonly crop?: {
    /** Width by height; free without it. */
    readonly aspectRatio?: number;
    /** Which part of the picture is chosen at first; 0.9 without it. */
    readonly autoCropArea?: number;
    readonly style?: "apply" | "round apply";
  };
}

export interface EditedPicture {
  /** A data URL or an address. */
  readonly original: string;
  /** The picture's place with whoever asked. */
  readonly index: number;
}
