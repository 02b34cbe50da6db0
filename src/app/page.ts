/** The application's half that concerns the page itself: scrolling, layout, size, windows, what plays, and the phone around it. */
import { PullToRefresh } from "../frame/pull-to-refresh";
import { SmallVideoWindow } from "../frame/picture-in-picture";
import { Layout } from "../page/layout";
import { Mobile } from "../page/mobile";
import { PageScroll } from "../page/page-scroll";
import { PageSize } from "../page/page-size";
import { PlayingVideo } from "../page/playing-video";
import { lateWidgets } from "../ui/late-widgets";
import type { CorvellaApplication } from "./application";

export function createPage(app: CorvellaApplication) {
  const { shell } = app;
  const theme = () => app.sdk.theme.current;
  const touch = () => layout.mobileview;
  const mobile = new Mobile(shell, {
    e: app.localization.e,
    theme,
    scrolling: () => pageScroll,
  });
  const pageScroll = new PageScroll({
    touch,
    video: () => playing.player !== undefined,
    bars: mobile.statusbar,
    pullToRefresh: {
      initparallax: () => app.mobile.reload.initparallax(),
      destroyparallax: () => app.mobile.reload.destroyparallax(),
    },
    blursearch: () => app.module("menu")?.hooks?.blursearch(),
    ...(!shell.ios && { keyboard: shell.plugins.keyboard }),
  });
  const layout = new Layout(shell, {
    chat: () => app.platform.matrixchat,
    restartScreens: () => {
      for (const module of app.modules.values()) if (module.map.viewchangereload) void module.restart();
    },
  });
  const pageSize = new PageSize({
    shell,
    scrolling: pageScroll,
    layout,
    inputFocused: () => mobile.inputs.focused !== undefined,
  });
  const widgets = lateWidgets({
    windows: app.el.windows,
    preloader: app.el.preloader,
    touch,
    scroll: pageScroll.actions,
    bars: mobile.statusbar,
    e: app.localization.e,
    storage: app.deviceStorage,
  });
  const playing = new PlayingVideo(
    {
      touch,
      getScroll: pageScroll.actions.getScroll,
      hidePanels: () => pageScroll.scrollmodedown(true),
      unsleep: (on) => mobile.unsleep(on),
      backgroundMode: (kind) => mobile.backgroundMode(kind),
      volume: () => app.sdk.videos.volume,
      pictureInPicture: () => mobile.pip?.element !== undefined,
    },
    app.scope,
  );
  const smallVideo = new SmallVideoWindow(
    {
      playing,
      load: (record) => app.nav.api.load(record),
      pipvideo: (postId, options) => app.platform.ui.pipvideo(postId, options),
    },
    app.scope,
  );
  return { mobile, pageScroll, layout, pageSize, widgets, playing, smallVideo };
}

/** Needs all services, so it comes last. */
export function createPullToRefresh(app: CorvellaApplication): PullToRefresh {
  const { el, modules, widgets, zsdk, sdk, user, Actions, platform } = app;
  return new PullToRefresh({
    el,
    modules,
    widgets,
    zsdk,
    sdk,
    user,
    Actions,
    platform,
    lastScrollTop: () => app.pageScroll.lastScrollTop,
    hasWindows: () => app.nav.hasWindows,
    restart: () => app.nav.restartCurrent(),
  });
}
