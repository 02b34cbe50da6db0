/** Ratings of a post, and posts that are kept on the device. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  moreFrom: (author) => `${author} 的更多帖子`,

  // Ratings of posts
  e13149: "用户评分",
  e13150: "帖子评分",
  e13151: "还没有人给这篇帖子评分",
  e13152: "用户的评分",
  starssendcomments: "给作者留条评论",
  starssendcommentn: "告诉作者您不喜欢哪里",
  starssendcommentp: "告诉作者您喜欢哪里",
  totalLikes: "总赞数",

  // Saved posts and videos
  savePost: "保存帖子",
  postsaved: "帖子已保存",
  deleteSavedPost: "删除已保存的帖子",
  doYouDownloadVideo: "您要把视频下载到设备上吗？",
  gotosaved2: "前往已保存的帖子",
  downloaded: "已下载",
  downloadedEmpty: "您下载的内容会出现在这里",
  downloadVideo: "下载视频",
  downloadingVideo: "正在下载视频",
  deleteSavedVideo: "删除已下载的视频",
  downloadShare: "保存帖子",
  deleteSavedShare: "删除已保存的帖子",
  saveshare: "把视频保存到此设备",
  gotosaved: "前往下载内容",
  successdownloaded: "视频已保存",
  selectQuality: "选择画质：",
  noRoomToSave: "您的设备上没有空间保存这篇帖子了。请删除其他已保存的帖子",
  downloadAfterStream: "直播结束后即可下载视频",
  downloadedVideos: "已下载的视频",
  deleteAllDownloadedVideos: "全部删除",
  deleteVideoDialog: "您要删除此视频吗？",
  deleteAllVideoDialog: "您要删除所有已下载的视频吗？",
  videosDeleted: "视频已删除",
  noDownloadedVideos: "没有已下载的视频",
  savevideo: "下载视频",
  opennew: "打开帖子",
  pinning: "正在置顶",
  e13129: "附带的图片",
  e13132: "评了分",
  postInRelay: "这篇帖子正在处理，随后将发布到区块链",
  postby: "发帖人",
});
