/** A post wherever it is shown: its stars and poll, and why one is hidden. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("zh");

export const texts = (name: string): Catalogue => ({
  // Posts
  postHeading: "帖子",
  share: "分享",
  info: "信息",
  pinned: "置顶",
  unsubscribe: "取消关注",
  e13130: "已编辑",
  e13133: "分享",
  donate: "捐赠",
  postRemoved: "这篇帖子已被删除",
  postNotFound: "找不到这篇帖子",
  postNotLoaded: "这篇帖子加载失败",
  translatePost: "翻译",
  showOriginal: "显示原文",
  unabletotranslate: "暂时无法翻译，请稍后重试",
  lockedaccounta: "这位作者的账户因被举报或陪审团裁定而被封禁",
  countviews: (count) => counted(count, { other: "次观看" }),
  boosted: "推广",
  postInRelay2: "这篇帖子即将发送到区块链",
  postWaitDelayed: (time) => `该内容将于以下时间发布：${time}`,
  poll: "创建投票",
  reposted: "转发了帖子",
  repost: "转发",
  postBy: (author) => `${author} 的帖子`,
  playVideo: "播放视频",
  pictureOf: ({ index, count }) => `第 ${index} 张图片，共 ${count} 张`,
  starsCount: (count) => counted(count, { other: "颗星" }),
  ratingsCount: (count) => counted(count, { other: "个评分" }),
  commentsCount: (count) => counted(count, { other: "条评论" }),
  averageRating: (stars) => `评分 ${stars}，满分 5`,
  ownRating: (stars) => `您的评分：${stars}，满分 5`,
  notRated: "还没有评分",

  // Questions with answers to choose from
  pollQuestion: "问题",
  pollOptions: "投票选项",

  // Hidden posts
  showhiddenPost: "显示帖子",
  sharevisibilitylabel_sub_post: markup`作者设置此<b>帖子</b>仅对粉丝开放`,
  sharevisibilitylabel_reg_post: markup`作者设置此<b>帖子</b>仅对登录 ${name} 的用户开放`,
  sharevisibilitylabel_sub_article: markup`作者设置此<b>文章</b>仅对粉丝开放`,
  sharevisibilitylabel_reg_article: markup`作者设置此<b>文章</b>仅对登录 ${name} 的用户开放`,
  sharevisibilitylabel_sub_video: markup`作者设置此<b>视频</b>仅对粉丝开放`,
  sharevisibilitylabel_reg_video: markup`作者设置此<b>视频</b>仅对登录 ${name} 的用户开放`,
  sharevisibilitylabel_paid_post: markup`作者设置此<b>帖子</b>仅对特权订阅者可见`,
  sharevisibilitylabel_paid_article: markup`作者设置此<b>文章</b>仅对特权订阅者可见`,
  sharevisibilitylabel_paid_video: markup`作者设置此<b>视频</b>仅对特权订阅者可见`,
  getpaidsubscription: "成为特权订阅者",
  sharevisibilitylabel_paid_error: "无法确认您是否有特权订阅，请稍后重试。",
});
