/** The page about earning with what one writes. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  monet_title: "在 Corvella 写作，也能赚钱",
  monet_subtitle: "广告主为推广付费，作者分享这笔收入。",
  monet_howworks_title: "运作方式",
  monet_howworks_text_1:
    "广告主购买 Zeltcoin，用它在 Corvella 上推广自己的帖子。其中一部分归作者所有：谁的帖子有人读、有人评分、有人讨论，谁就能分到。广告主和节点运营者可以在我们的网站上了解更多。",
  monet_participation_title: "谁可以参加",
  monet_participation_text_1: "只要您发布自己的原创帖子，并得到真实的评分和评论，就可以参加。",
  monet_participation_text_2: "在 Corvella 打开您的个人资料，选择“变现”并开启。有问题请联系客服。",
  monet_participation_text_3: "违反规则的帖子没有收益。",
  monet_monet_withdrawal_title: "如何领取收益",
  monet_monet_withdrawal_text_1:
    "收益每周存入您的钱包。您可以留着，可以用来推广，也可以兑换。如果少了什么，请联系客服。",
  monet_calculation_title: "收益如何计算？",
  monet_calculation_text1: "我们统计一周内信誉良好的用户给您的帖子留下的评分和评论，再与所有作者得到的作比较。",
  monet_increaseearnings_title: "如何提高收益",
  monet_increaseearnings_text1: "经常写，写您熟悉的内容。",
  monet_increaseearnings_text2: "回复评论您帖子的人。",
  monet_increaseearnings_text3: "用您的邀请链接，把 Corvella 上的帖子分享到其他网站。",
  monet_footer_1: "在 Corvella 写作，赚取 Zeltcoin",
  monet_signup: "加入 Corvella",
  monet_footer_2: "有问题？请联系客服。",
});
