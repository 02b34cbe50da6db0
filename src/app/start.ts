/** The order in which the application comes to life. Steps that do not read each other's results run side by side. */
import { waitPromise } from "../base/wait";
import { splitHref } from "../frame/href";
import { hearOutside } from "../platform/session/outside/hearing";
import { draw } from "../ui/insert";
import { notReached } from "../ui/not-reached";
import { pictureHosts } from "../ui/pictures";
import { refusesStrangers } from "../ui/strangers";
import type { CorvellaApplication } from "./application";
import { loadEarly, loadHome } from "./early-loading";
import { forgetAnswers } from "./first-questions";
import { heedLostCode } from "./lost-code";
import { followOtherWindows } from "./sign-in";
import { Splash } from "./splash";

/**
 * Milliseconds that the splash waits for the first screen. After them it goes: people can already use the menu while
 * the screen loads.
 */
const LONGEST_SPLASH = 5000;
/** Milliseconds that the first screen waits for the names of the video servers, where it needs them. */
const LONGEST_NAMING = 3000;
/** Milliseconds after the first screen until other code is loaded, so that the screen gets its own things first. */
const WIDGETS_DELAY = 300;
const REST_DELAY = 1000;

/** Settles when the first screen stands. */
export async function start(app: CorvellaApplication): Promise<void> {
  const { nav, platform, scope, meta } = app;
  const splash = new Splash(app, scope);
  void app.api.initIf(() => void loadEarly(app));
  const joined = app.shell.channels && joinDesktop(app).catch(reportError);
  const texts = app.localization.init();
  // A locked application is covered before anything shows
  app.sdk.pinlock.init();
  hearOutside(app);
  void loadHome(app);
  if (app.shell.kind === "web") app.sdk.syncStorage.init(scope);
  followOtherWindows(app);
  scope.listen(window, "online", () => app.localization.complete());
  scope.listen(window, "pagehide", () => app.Actions.leave());
  heedLostCode(app);
  loadCode(app);

  const { classList } = document.documentElement;
  classList.toggle("test-network", meta.test);
  classList.toggle("television", app.television);
  app.pageSize.start(scope);
  app.pageScroll.start(scope);
  if (app.shell.kind === "phone") await (await import("./phone")).preparePhone(app);
  await joined;

  await texts;
  if (!("project_config" in window)) {
    // The configuration's file didn't load, which says where the network is. Only a new page asks for it again
    const again = () => location.reload();
    draw(app.el.content, notReached(app.localization.e, again));
    return splash.hideSplashScreen();
  }
  // Not earlier: this reads a cookie, and while the browser sends the first questions the page would wait for it
  const named = refusesStrangers() && knowVideoServers(app);
  app.mobile.keyboard?.style();
  void app.referrers.resolve((name) => app.sdk.users.addressByName(name));
  // The first screen is drawn while the network is still being looked for. Nobody sees it before there is one
  let found = Promise.resolve();
  await new Promise<void>((go) => {
    found = platform.prepare(go);
  });
  await named;
  classList.add("unseen");
  void found.then(() => classList.remove("unseen"));
  app.relativeTimes.realtime((date) => platform.convertUTCSSrel(date), scope);
  // The first screen's markup is enough to go on; what it shows may take as long as it likes
  await new Promise<void>((go) => {
    scope.timeout(go, LONGEST_SPLASH);
    scope.timeout(app.isFilled, LONGEST_SPLASH);
    void nav.start(undefined, go).finally(() => {
      go();
      app.isFilled();
      forgetAnswers();
      scope.timeout(() => void app.widgets.prepare().catch(() => {}), WIDGETS_DELAY);
      scope.timeout(
        () =>
          void import("./rest").then(
            ({ loadRest }) => loadRest(app),
            () => {},
          ),
        REST_DELAY,
      );
    });
  });
  await found;
  splash.hideSplashScreen();
  app.isReady();

  app.mobile.reload.initdestroyparallaxAuto();
  if (meta.electron?.protocol) handOverToDesktop(app).catch(reportError);
  const { path, parameters } = splitHref(nav.get.href());
  const { art: article, ext } = parameters;
  // The page was loaded again while an article was being written over it
  if (article && path !== "articlev" && app.user.getstate() === 1) {
    const record = { id: "articlev", href: "articlev", inWnd: true, history: true, replaceState: true } as const;
    void nav.api.load({ ...record, essenseData: { article } }).catch(() => {});
  }
  if (ext)
    void app.sdk.pinlock
      .gate("nav")
      .then((isOpen) => isOpen && app.sdk.external.open(ext))
      .catch(reportError);
  if (app.shell.kind === "phone") void import("./phone").then(({ offerUpdates }) => offerUpdates(app), reportError);
}

/**
 * While strangers' pictures are refused, those of the network's video servers are still shown. Nobody else asks for the
 * names of these servers at the start.
 */
async function knowVideoServers({ sdk }: CorvellaApplication): Promise<void> {
  const named = sdk.peertubeHandler.allServers().then(
    (servers) => {
      const hosts = servers.map((server) => `https://${server}`).filter((address) => URL.canParse(address));
      pictureHosts.own = [...pictureHosts.own, ...hosts.map((address) => new URL(address).hostname)];
    },
    () => {},
  );
  await Promise.race([named, waitPromise(LONGEST_NAMING)]);
}

/** Loads the first screen's code while the network is still being looked for. */
function loadCode({ nav, map }: CorvellaApplication): void {
  const href = nav.get.href();
  // If their code can't be loaded, that is said when they are opened
  const load = (record: Parameters<typeof nav.api.load>[0]) => void nav.api.load(record).catch(() => {});
  load({ href, open: false });
  if (/^index(?:\?|$)/.test(href)) load({ id: "lenta", open: false });
  for (const { id, now, afterwards } of Object.values(map)) if (now && !afterwards) load({ id, open: false });
}

async function joinDesktop(app: CorvellaApplication): Promise<void> {
  await (await import("./desktop")).joinDesktop(app);
}

async function handOverToDesktop(app: CorvellaApplication): Promise<void> {
  (await import("./desktop")).handOverToDesktop(app);
}
