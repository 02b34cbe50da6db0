/** The conversation under a post: writing, rating and finding one's way in it. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // One comment
  commentBy: (author) => `${author} 的评论`,
  commentOfAuthor: "作者",
  commentGood: (count) => (count > 0 ? `赞，${count}` : "赞"),
  commentBad: (count) => (count > 0 ? `踩，${count}` : "踩"),
  commentGift: (amount) => `+${amount} ZELT`,
  commentPicture: ({ index, count }) => `第 ${index} 张图片，共 ${count} 张`,
  actionWaitConf: "操作正在等待区块链确认",
  commentFailed: "这条评论没有发出去",
  commentGivenBack: "网络拒绝了您的评论。您可以在帖子下方找回写好的内容",

  // The whole conversation
  commentsOrderLabel: "评论排序",
  commentsNew: (count) => `${count} 条新评论`,
  commentsShowAll: (count) => `显示全部评论（${count}）`,
  commentsFold: "只显示最后一条评论",
  commentsNotLoaded: "评论加载失败",
  commentsNone: "还没有人评论",
  commentsOf: "评论",

  // Writing
  commentSendReply: "发送回复",
  commentYours: "您的评论",
  commentAnswerTo: (author) => `您对 ${author} 的回复`,
  commentChange: "修改您的评论",
  commentDrop: "要放弃您的修改吗？",
  commentClose: "关闭回复",
  commentCloseEdit: "停止修改",
  commentCoins: "给作者附上一些币",
  commentUnsentAnswer: (author) => `您对 ${author} 的回复还没有发送`,
  commentUnsentChange: "您有一条评论还没改完",
  charactersLeft: (count) => `还可输入 ${count} 个字符`,
  charactersOver: (count) => `超出 ${count} 个字符`,

  // Below posts
  signToComment: "登录后评论",
  e13029: "内容为空",
  e13030: "评论过长，请缩短一些",
  e13031: "分享这条评论",
  e13032: "您确定要删除这条评论吗？",
  e13033: "评论已删除",
  e13034: "是",
  e13035: "否，取消",
  e13036: "显示更早的评论",
  e13037: "全部回复",
  answersCount: (count) => `${count} 条回复`,
  e13038: "写评论",
  e13039: "写评论",
  e13040: "您没有评论权限",
  commentBannerTitle: "评论这篇帖子",
  commentBannerDescription: `多评论，就能解锁 ${name} 的更多功能，还能帮您找到朋友 😀`,
  commentBannerTitle2: (author) => `关注 ${author} 以查看其更多帖子`,
  commentBannerDescription2: (author) => `关注 ${author} 后，您的动态中将显示更多类似内容。`,
  commentBannedWarning: (author) => `${author} 已屏蔽您。您将无法发表评论。`,
  reply: "回复",
  editcomment: "编辑",
  e13122: "最新评论",
  showhiddenComment: "显示",
  lockedaccountacomment: "这条评论的作者因被举报或陪审团裁定而被封禁",
  blockedbymeHiddenCommentLabel: "这条评论已隐藏，因为您屏蔽了它的作者",
  hiddenCommentsLabel: "这条评论已隐藏，因为它的作者评分过低",

  // Hidden ones
  hiddenCommentLabel: "这条评论已隐藏，因为它评分过低，或作者屏蔽了您",
  hiddenCommentLabelLink: "该评论已被隐藏，因为它包含来自评分不足用户的外部资源链接。",
});
