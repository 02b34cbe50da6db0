/** Complaints about posts, comments and people, and the jury that decides on them. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Complaints
  lowstar1: "目前，1 星和 2 星只用于违禁内容：",
  lowstar_reason_1: "情色/色情",
  lowstar_reason_2: "侵害儿童",
  lowstar_reason_3: "直接的暴力威胁",
  lowstar_reason_4: "非法毒品",
  lowstar_reason_5: "侵犯版权的内容",
  lowstar_reason_6: "垃圾信息",
  lowstar2: "请不要因为其他原因给出 1 星或 2 星。",
  lowstar3: "如果只是不喜欢某篇帖子，划过去，或屏蔽它的作者就好。",
  lowstaragree: "我确认这篇帖子包含上述某一类违禁内容",
  e13148: "您要举报这篇帖子吗？",
  lcomlaindialog: "您要举报这篇帖子吗？",
  complain_success: "您的举报已提交",

  // The jury
  juryQuestionPost: `您能否确认该帖子因以下原因不适合出现在 ${name} 上`,
  juryQuestionComment: `您能否确认该评论因以下原因不适合出现在 ${name} 上`,
  juryQuestionUser: `您能否确认该用户因以下原因违反了 ${name} 的规则`,
  juryvote_success: "您的投票已提交",
  juryconfirm: "您确认您的决定吗？",
  juryCaptionPost: `该帖子是否违反了 ${name} 的内容发布规则？`,
  juryCaptionComment: `该评论是否违反了 ${name} 的内容发布规则？`,
  juryCaptionUser: `该用户的个人资料是否违反了 ${name} 的内容发布规则？`,
  juryCaptionCollection: `该合集（名称、描述、封面）是否违反了 ${name} 的内容发布规则？`,
  juryCaptionReason: "原因",
  juryYes: "是，违反了",
  juryNo: "否，没有违反",
  juryEmpty: "目前没有需要裁决的内容",
  sysmodcrv: "Corvella 内容审核系统",
});
