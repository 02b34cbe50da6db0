/** What the banner above a post's comments offers. `commentbanner.service.ts` decides whether it comes. */
declare module "../../frame/load-record" {
  interface ScreenData {
    commentBanner: BannerOptions;
  }
}

export interface BannerOptions {
  /** The account to follow or to block; without it people are invited to comment. */
  readonly address?: string;
  readonly block?: boolean;
  /** Called when the person never wants to see such a banner again. */
  readonly dontShowAgain?: () => void;
}
