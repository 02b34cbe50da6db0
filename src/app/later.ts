/**
 * Stands in for services and screens that are not built yet, behind the interfaces that others ask of them. Each does nothing and
 * says so; whoever builds the real one removes it here.
 */
import { CodedError } from "../base/coded-error";
import type { Application } from "../frame/application";
import { nModule, type ScreenModule } from "../frame/module";
import type { ScreenId } from "../frame/screen-ids";
import type { ChatBridge, MiniAppsService, PlatformUi, RecommendationsService } from "../frame/services";
import type { System16 } from "../net/bridges";
import { tell } from "../page/listeners";
import type { Upload } from "../payloads/payload";
import type {
  CategoriesService,
  PaidSubscriptions,
  PostSearch,
  SavedPosts,
  SearchMemory,
} from "../platform/feeds/neighbours";
import type { Money, WalletDrawings } from "../platform/money";
import type { AppPreviews } from "../platform/link-previews";
import type { OutcomeHost } from "../platform/outcomes";
import type { QueuePrompts } from "../queue/host";
import { html, icon } from "../ui/html";

type PlatformUiParts = Omit<PlatformUi, "changeloc">;

const nothing = () => {};
const settled = () => Promise.resolve();
const missing = () => Promise.reject(new CodedError("notbuilt"));

/** Ids of the screens that were asked for and are not built; a test lists them. */
export const unbuilt = new Set<ScreenId>();

/** The screens that the table names and nobody has built. The always-present ones among them leave their places empty. */
export async function notBuilt(id: ScreenId): Promise<{ default: ScreenModule }> {
  unbuilt.add(id);
  return {
    default: nModule(id, {
      create: () => ({ getdata: () => ({}), wnd: { class: "normalizedmobile", label: id } }),
      index: ({ app, e, module }) =>
        module.now
          ? html``
          : html`
              <div class="columns">
                <section class="column-main">
                  <div class="empty">
                    ${icon("hourglass-medium")}
                    <h1>${e("notBuiltTitle")}</h1>
                    <p>${e("notBuiltText", module.href)}</p>
                    ${
                      app.errors.connection()
                        ? html`<p class="notice notice-bad" role="status">
                            ${icon("warning-circle")}<span>${e("e13230")}</span>
                          </p>`
                        : ""
                    }
                  </div>
                </section>
              </div>
            `,
    }),
  };
}

/** Passes on what proxies report; their administration and the desktop's own proxy are missing. */
export function laterSystem16(): System16 {
  const tick: System16["clbks"]["tick"] = new Map();
  return {
    request: missing,
    rpc: missing,
    fetch: missing,
    listen: nothing,
    stop: nothing,
    tick(report) {
      const { settings, state } = report as { readonly settings?: unknown; readonly state?: unknown };
      tell(tick, settings, state, true);
    },
    clbks: { tick },
    wssdummy: { send: nothing, close: nothing, listen: nothing },
  };
}

/** What the notification socket tells; the list of notifications will hear it. */
export const laterNotices = {
  wsBlock: nothing,
  newBlock: nothing,
  known: () => false,
  present: nothing,
  unseen: { count: () => 0, clbks: new Map<string, () => void>() },
};

/** Amounts are plain numbers until they are written as money, and nothing shows how much of them can be spent. */
export const laterMoney: Money = { coin: String };
export const laterWallet: WalletDrawings = { drawSpendLineActions: nothing };

export const laterApps: MiniAppsService = {
  init: nothing,
  destroy: nothing,
  emit: nothing,
  get: { applicationsSearchOld: () => Promise.resolve([]), applicationExternalLink: () => undefined },
  set: { applicationExternalLink: nothing },
};

/** Nothing plays videos yet, nobody can say whether one is ready, and of linked ones only what feeds bring is known. */
export const laterVideos = {
  setArchivedVideoServers: nothing,
  ready: () => Promise.resolve(false),
  infoshares: settled,
};

export const laterPinlock = { init: nothing, ready: nothing, check: nothing, flush: nothing };

/** Whether a newer release of the phone's application exists. */
export const laterUpdateCheck = (): Promise<{ version: string } | undefined> => Promise.resolve(undefined);

/** Screens in which the queue asks people something. Without them an act waits. */
export const laterPrompts: QueuePrompts = { captcha: missing, support: nothing, changeUserName: missing };

/** Where pictures are uploaded. */
export const laterUpload: Upload = missing;

/** Video and chat servers, which keep things of a person's beside the chain. There is nothing on them yet. */
export const laterKeepers = { removePeertube: () => Promise.resolve([]), removeMatrix: () => Promise.resolve([]) };

export const laterRecommendations: RecommendationsService = {
  init: settled,
  getshares: () => Promise.resolve([]),
  sharesinfo: new Map(),
};

/** Nobody can choose topics yet. */
export const laterCategories: CategoriesService = {
  gettags: () => [],
  gettagsexcluded: () => [],
  clbks: { selected: new Map(), tags: new Map(), excluded: new Map() },
};

export const laterSearch: PostSearch = { posts: missing };

/** Remembers nothing of what people look for. */
export const laterActivity: SearchMemory = { addsearch: nothing, addtagsearch: nothing };

/** Nothing is kept on the device yet. */
export const laterSavedPosts: SavedPosts = { getShareIds: () => [], getShare: () => undefined };

/** Nobody can pay yet to read somebody's posts. */
export const laterPaidSubscriptions: PaidSubscriptions = {
  checkvisibilityCache: () => ({}),
  checkvisibilityStrong: settled,
  updatepaiddata: new Map(),
};

/** Links to mini-apps are asked about as all others are. */
export const laterAppPreviews: AppPreviews = { find: () => Promise.resolve(undefined) };

/** What ratings and new collections mean for services that remember them. */
export const laterOutcomes: OutcomeHost = { videoPosted: nothing, rated: nothing, collectionsChanged: nothing };

const nothingWaits = { count: () => 0, clbks: new Map<string, () => void>() };

export const laterChat: ChatBridge = {
  unread: nothingWaits,
  changeMobile: nothing,
  initevents: nothing,
  changePip: nothing,
  changeLocalization: nothing,
  changeTheme: nothing,
  backtoapp: () => false,
  connectWith: undefined,
  joinRoom: undefined,
  connect: settled,
  destroy: nothing,
};

/** Says that these aren't built. */
export function laterUi({ widgets, localization }: Pick<Application, "widgets" | "localization">): PlatformUiParts {
  const say = () => void widgets.sitemessage(localization.e("notBuiltTitle"));
  return {
    external: say,
    showmykey: say,
    pipvideo: say,
    // Posts can only be read, nothing can be kept on the device, and moderators can't give their verdict
    postControls: {},
    laterFeeds: new Set(["saved", "miniapps", "jury"]),
  };
}

export const laterExternal = {
  getFromHash: (): never => {
    throw new CodedError("notbuilt");
  },
};
