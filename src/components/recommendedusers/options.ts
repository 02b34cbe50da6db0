/** How many recommended people are shown, and how they lie. */
declare module "../../frame/load-record" {
  interface ScreenData {
    recommendedusers: RecommendedPeopleOptions;
  }
}

export interface RecommendedPeopleOptions {
  readonly recommendedUsersCount?: number;
  readonly usersFormat?: "usersHorizontal" | "usersVertical";
}
