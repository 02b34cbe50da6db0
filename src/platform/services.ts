/** Makes the platform and its services known, with all their parts, to everybody who gets them. */
import type { PostControls } from "../cards/host";
import type { User } from "../identity/user";
import type { OwnAccount } from "./account";
import type { AddressService } from "./address";
import type { CommentsService } from "./comments";
import type { LentaMethod } from "./feeds/feed-method";
import type {
  CategoriesService,
  PaidSubscriptions,
  PostSearch,
  RecommendedPosts,
  SavedPosts,
  SearchMemory,
} from "./feeds/neighbours";
import type { NewMaterials } from "./feeds/new-materials";
import type { Shares } from "./feeds/shares";
import type { SharesObserver } from "./feeds/shares-observer";
import type { LinkPreviews } from "./link-previews";
import type { Money, WalletDrawings } from "./money";
import type { OwnRatings, Ratings } from "./ratings";
import type { StatsBroadcaster } from "./broadcaster";
import type { CaptchaService } from "./captcha";
import type { Geolocation } from "./geolocation";
import type { JuryService } from "./jury";
import type { NodeTime } from "./node-time";
import type { Platform } from "./platform";
import type { Registrations } from "./registrations";
import type { SyncStorage } from "./sync-storage";
import type { Themes } from "./theme";
import type { UiScale } from "./ui-scale";
import type { SettingsOfUser } from "./user-settings";
import type { UserStates } from "./user-state";
import type { Users } from "./users";

type UserParts = Omit<User, "isState" | "validate" | "address" | "signout">;
type PlatformParts = Pick<
  Platform,
  | (
      | "acceptterms"
      | "appstateclbk"
      | "clbks"
      | "clear"
      | "prepareUser"
      | "convertUTCSS"
      | "currentBlock"
      | "currentTime"
      | "currentTimeSS"
    )
  | ("deletedtest" | "errorHandlerSimple" | "ischristmastime" | "istest" | "sounds" | "timeDifference" | "titleManager")
>;
type AccountParts = Omit<OwnAccount, "get">;
type UsersParts = Omit<Users, "addressByName">;
type StateParts = Omit<UserStates, "me">;
type RegistrationsParts = Omit<Registrations, "showprivate">;
type SettingsParts = Omit<SettingsOfUser, "init" | "meta">;
type SettingsMeta = Omit<SettingsOfUser["meta"], "enablePeertube" | "openlinksinelectron" | "sendUserStatistics">;
type ThemeParts = Omit<Themes, "current">;
type NodeParts = Omit<NodeTime, "time">;

declare module "../frame/services" {
  interface UserService extends UserParts {}
  interface PlatformService extends PlatformParts {}
  interface OwnProfileService extends AccountParts {}
  interface UsersService extends UsersParts {}
  interface UserStateService extends StateParts {}
  interface RegistrationsService extends RegistrationsParts {}
  interface UserSettingsService extends SettingsParts {}
  interface UserSettings extends SettingsMeta {}
  interface ThemeService extends ThemeParts {}
  interface NodeInformation extends NodeParts {}
  interface PlatformService {
    readonly mp: Money;
  }
  interface PlatformUi {
    /** What people can do with the posts of any list. */
    readonly postControls: PostControls;
    /** Feeds that nobody fills yet. */
    readonly laterFeeds: ReadonlySet<string>;
  }
  interface NodeService {
    readonly shares: Shares;
  }
  interface RecommendationsService extends RecommendedPosts {}
  interface PlatformSdk {
    readonly activity: SearchMemory;
    readonly categories: CategoriesService;
    readonly comments: CommentsService;
    readonly lentaMethod: LentaMethod;
    readonly localshares: SavedPosts;
    readonly likes: OwnRatings;
    readonly newmaterials: NewMaterials;
    readonly paidsubscription: PaidSubscriptions;
    readonly postscores: Ratings;
    readonly remote: LinkPreviews;
    readonly search: PostSearch;
    readonly sharesObserver: SharesObserver;
    readonly address: AddressService;
    readonly broadcaster: StatsBroadcaster;
    readonly captcha: CaptchaService;
    readonly geolocation: Geolocation;
    readonly jury: JuryService;
    readonly syncStorage: SyncStorage;
    readonly uiScale: UiScale;
    readonly wallet: WalletDrawings;
  }
}
