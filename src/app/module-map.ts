/**
 * All screens of the product: which path opens each, where it is put, who may open it. The paths are public, people share
 * them. A screen's code is the `index.ts` of its folder.
 */
import { CodedError } from "../base/coded-error";
import lenta from "../components/lenta/index";
import main from "../components/main/index";
import menu from "../components/menu/index";
import type { ModuleEntry, ModuleMap } from "../frame/module-map";
import type { ScreenModule } from "../frame/module";
import type { ScreenId } from "../frame/screen-ids";

/** Where a screen goes when its opener decides: over the page, at an element, or into the page. */
const asAsked: ModuleEntry["add"] = ({ inWnd, inTooltip }) =>
  inWnd ? { insert: "wnd" } : inTooltip ? { insert: "tooltip" } : PAGE;
const PAGE = { el: "content" } as const;

/** The home page is handed to the desktop application only when it shows a post or a video. */
const withoutPost = () => !/[?&][sv]=/.test(location.search);

const SCREENS: Readonly<Record<ScreenId, Partial<ModuleEntry>>> = {
  pkview: {},
  corvella_iphone: { anonimus: true, electronDontOpen: true },
  easynode: { texts: "pages", anonimus: true, electronDontOpen: true },
  about: { texts: "pages", anonimus: true, electronDontOpen: true },
  aboutHome: { texts: "pages", add: PAGE, anonimus: true },
  aboutYoutube: { texts: "pages", add: PAGE, anonimus: true },
  aboutFacebook: { texts: "pages", add: PAGE, anonimus: true },
  aboutHIW: { texts: "pages", add: PAGE, anonimus: true },
  aboutTwitter: { texts: "pages", add: PAGE, anonimus: true },
  abilityincrease: { add: PAGE },
  support: {},
  actions: {},
  requestpermission: { anonimus: true },
  applicationmeta: { anonimus: true },
  application: { anonimus: true },
  applications: { anonimus: true, insearch: true, electronDontOpen: true },
  monetization: { texts: "pages", anonimus: true },
  boost: { texts: "pages", anonimus: true },
  terms: { anonimus: true, electronDontOpen: true },
  csaepolicy: { anonimus: true, electronDontOpen: true },
  page404: { add: PAGE, anonimus: true, electronDontOpen: true },
  welcome: { anonimus: true },
  registration: { anonimus: true, electronDontOpen: true },
  anothersite: { anonimus: true },
  usersettings: { anonimus: true },
  popup: { anonimus: true },
  captcha: { anonimus: true },
  test: { anonimus: true, electronDontOpen: true },
  accounts: { redirect: { auth: "authorization" } },
  uploadpeertube: {},
  // A link to it would begin a stream
  streampeertube: { isPart: true },
  tagcloud: { anonimus: true },
  taginput: { anonimus: true, isPart: true },
  categories: { anonimus: true },
  staking: { anonimus: true },
  recommendations: { anonimus: true },
  recommendedusers: { anonimus: true, isPart: true },
  lastcomments: { anonimus: true },
  zelt: { anonimus: true },
  articlesv: { electronDontOpen: true },
  articlev: { electronDontOpen: true },
  video: { add: PAGE, anonimus: true },
  system16: { anonimus: true },
  help: { texts: "pages", add: PAGE, anonimus: true },
  home: { anonimus: true, insearch: true },
  donations: { anonimus: true },
  howtobuy: { texts: "pages", anonimus: true },
  searchusers: { anonimus: true, isPart: true },
  faq: { texts: "pages", add: PAGE, anonimus: true },
  addcategory: { anonimus: true },
  slides: { anonimus: true },
  transportsmanagement: { anonimus: true },
  embeding: {},
  fastsend: {},
  managepaidsubscription: {},
  getpaidsubscription: {},
  devapplication: { anonimus: true },
  devapplications: { anonimus: true },
  mobilesearch: { anonimus: true },
  camerapreview: {},
  donate: {},
  donateAnimations: {},
  recommendationinfo: { anonimus: true },
  userpage: { redirect: { auth: "welcome" }, anonimus: true, preshell: true, electronDontOpen: true },
  usermodal: {},
  createpaymentlink: {},
  qrscanner: {},
  external: {},
  wallet: { electronDontOpen: true },
  share: { electronDontOpen: true },
  comments: { add: asAsked, anonimus: true },
  lenta: { texts: "start", add: PAGE, anonimus: true },
  transactionview: { anonimus: true },
  transactionslist: {},
  boosts: {},
  imageGalleryEdit: { href: "imagesEdit", anonimus: true },
  imagegallery: { anonimus: true },
  aboutus: { add: PAGE, anonimus: true },
  menu: {
    texts: "start",
    add: { el: "menu" },
    now: true,
    reload: true,
    viewchangereload: true,
    anonimus: true,
  },
  miniapps: {
    texts: "start",
    add: { el: "miniapps" },
    now: true,
    dontwait: true,
    afterwards: true,
    reload: true,
    viewchangereload: true,
    anonimus: true,
  },
  bnavigation: {
    texts: "start",
    add: { el: "navigation" },
    now: true,
    afterwards: true,
    reload: true,
    anonimus: true,
  },
  footer: {
    texts: "start",
    add: { el: "footer" },
    now: true,
    afterwards: true,
    reload: true,
    anonimus: true,
  },
  notifications: {},
  downloadMedia: {},
  panel: { anonimus: true },
  leftpanel: { anonimus: true },
  nodecontrol: { anonimus: true },
  authorization: { anonimus: true, electronDontOpen: true },
  addaccount: {},
  collections: {},
  collection: { anonimus: true },
  newcollection: {},
  complain: {},
  postscores: {},
  socialshare2: { anonimus: true },
  main: {
    texts: "start",
    href: "index",
    add: PAGE,
    anonimus: true,
    electronDontOpen: withoutPost,
  },
  author: { anonimus: true, preshell: true },
  authorn: { anonimus: true },
  channel: { anonimus: true },
  post: { texts: "start", anonimus: true, preshell: true },
  userslist: { anonimus: true },
  activities: { anonimus: true },
  ustate: {},
  advertising: {},
  earnings: {},
  videoCabinet: {},
  editVideoDescription: {},
  diagnosticsPage: { anonimus: true },
  dust: {},
  testApi: {},
  commentBanner: { add: asAsked, anonimus: true },
  updatenotifier: { anonimus: true },
  pinlock: { anonimus: true },
};

/** What nearly everybody sees first is part of the start, so that all comes in one file. */
const FIRST: Partial<Record<ScreenId, ScreenModule>> = { main, lenta, menu };

function loadOf(id: ScreenId): ModuleEntry["load"] {
  const first = FIRST[id];
  if (first) return () => Promise.resolve({ default: first });
  return async () => {
    const { screenFiles } = await import("./screen-files");
    const load = screenFiles[`../components/${id}/index.ts`];
    if (!load) throw new CodedError("notfound");
    return load();
  };
}

export const moduleMap = Object.fromEntries(
  Object.entries(SCREENS).map(([key, own]) => {
    const id = key as ScreenId;
    return [id, { id, href: id, texts: "interface", add: asAsked, load: loadOf(id), ...own }];
  }),
) as unknown as ModuleMap;
