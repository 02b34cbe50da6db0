/** What the page says beside its screens: on the way to another site, where there is none, and while a phone keeps it in the background. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Leaving for another site
  anotherSiteHeader: "其他网站",
  anotherSiteCaption: "此链接会打开不属于我们的网站：",
  anotherSiteDisc: `${name} 的开发者不对您在那里看到的内容负责。请不要把个人信息提供给您不了解的网站。`,
  openOriginal: "打开原帖",

  // What the phone says while the application is in the background
  foreground_service_mediaPlayback_title: name,
  foreground_service_mediaPlayback_text: `${name} 正在播放视频`,
  foreground_service_mediaUploading_title: name,
  foreground_service_mediaUploading_text: `${name} 正在上传视频`,

  // Phrases in the middle of others
  etc: "等等……",
  e13120: "应用",
  e13196: "这可能需要一点时间",
  с: "可能需要",
  openin: "打开方式",
  e404: "404 错误",
  e404e: "找不到页面，请回到首页",

  // Pages that are not there, or not yet
  page404Title: "这里没有这个页面",
  page404Text: "链接可能已经失效，也可能少了一个字母。",
  page404Home: "回到首页",

  // The server has another release than the page that is open
  newerRelease: "已有新版本，加载后即可继续",
  newerReleaseLoad: "加载",

  // Ways to the makers' own pages
  aboutmenu: "了解更多",
  aboutus: "关于我们",
  howItWorks: "运作方式",
  insteadOf: "替代",
  alternativeTo: "……的替代品",
});
