/** Lists of people, search, and recommended authors and posts. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("zh");

export const texts = (name: string): Catalogue => ({
  // People
  users: "用户",
  userstx: "用户",
  user: "用户",
  postscount: "帖子",
  about: "简介",
  posts: "帖子",
  showmoreusers: "显示更多用户",
  followersCount: (count) => counted(count, { other: "位粉丝" }),
  horizontalSearchUsers: "账户",
  information: "信息",
  showblockedusers: "显示已屏蔽的用户",
  e13290: "您要关注这位作者吗？",
  subscribers3: "粉丝",
  e13263: "关注，并接收每篇新帖子的通知",
  e13264: "关注，但不接收通知",
  lunsubscribe: "您要取消关注这位作者吗？",
  lprivatepublic: "要让别人看到您关注了这位作者吗？",
  lprivate: "私密关注",
  lpublic: "公开关注",

  // Search
  searchRecent: "最近搜索",
  searchbytext: "按文本搜索",
  searchbytags: "按标签搜索",
  e13156: "缩小搜索范围",
  e13157: "没有找到相关内容：",
  e13158: "请换个词试试。",
  e13159: "请输入您要找的内容",
  e13146: "没有更多帖子了",
  gotopage: "前往页面",

  // Recommendations
  topAuthors: "推荐作者",
  recommendedPosts: "推荐帖子",
  norecommendedvideos: "还没有推荐视频",
  recommendations_menu_caption: "为什么我会看到这个？",
  recommendations_caption_tags: "您感兴趣的主题",
  recommendations_caption_users: "您常互动的用户",
  recommendations_caption_disclamer: `统计数据只保存在您的设备上，不会发送到 ${name} 服务器，也不会发送给其他任何人`,
  recommendations_tags_table_caption: "标签、概率、分数、最后互动日期",
  recommendations_tags_completed_caption: "这篇帖子的主题",
  recommendations_tags_anotherShares: "按这些标签推荐的其他帖子",
});
