/**
 * What the viewer of pictures is opened with:
 *
 *     const essenseData = { images: post.images.map((src) => ({ src })), idName: "src", initialValue: pressed } as const;
 *     nav.api.load({ id: "imagegallery", inWnd: true, history: true, essenseData });
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    imagegallery: GalleryOptions;
  }
}

export interface GalleryOptions {
  readonly images: readonly Picture[];
  /** The member that tells the pictures apart; "name" without it. */
  readonly idName?: keyof Picture;
  /** The value of that member in the picture that comes first. */
  readonly initialValue?: string;
  /** The list as it is now, where it can change. */
  readonly getImages?: () => readonly Picture[];
  /** Prepares a picture before it is shown. */
  readonly getImage?: (picture: Picture) => Promise<Picture>;
  /** The viewer goes when the person shares a picture. */
  readonly removeWhenShare?: boolean;
}

export interface Picture {
  /** An address or a data URL. */
  readonly src: string;
  readonly name?: string;
  /** Where it is really loaded from: its host may have moved. The viewer hands it to `getImage`. */
  readonly csrc?: string;
}
