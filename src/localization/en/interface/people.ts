/** Lists of people, search, and recommended authors and posts. */
import { counting } from "../../plural";

const counted = counting("en");

export const texts = (name: string) => ({
  // People
  users: "People",
  userstx: "people",
  user: "person",
  postscount: "Posts",
  about: "About",
  posts: "Posts",
  showmoreusers: "Show more people",
  followersCount: (count: number) => counted(count, { one: "follower", other: "followers" }),
  horizontalSearchUsers: "Accounts",
  information: "Information",
  showblockedusers: "Show blocked users",
  e13290: "Do you want to follow this author?",
  subscribers3: "Followers",
  e13263: "Follow and get notified of every new post",
  e13264: "Follow without notifications",
  lunsubscribe: "Do you want to unfollow this author?",
  lprivatepublic: "Should others see that you follow this author?",
  lprivate: "Only I",
  lpublic: "Everybody",

  // Search
  searchRecent: "Recent",
  searchbytext: "Search by text",
  searchbytags: "Search by tags",
  e13156: "To narrow the results",
  e13157: "We found nothing for",
  e13158: "Please try other words.",
  e13159: "Please enter what you are looking for",
  e13146: "There are no more posts",
  gotopage: "Go to the page",

  // Recommendations
  topAuthors: "Recommended authors",
  recommendedPosts: "Recommended posts",
  norecommendedvideos: "There are no recommended videos yet",
  recommendations_menu_caption: "Why do I see this?",
  recommendations_caption_tags: "Topics that interest you",
  recommendations_caption_users: "People you react to",
  recommendations_caption_disclamer: `Statistics are stored only on your device. They are not sent to the ${name} servers or to anybody else`,
  recommendations_tags_table_caption: "Tag, probability, points, last interaction date",
  recommendations_tags_completed_caption: "Topics of this post",
  recommendations_tags_anotherShares: "Other posts on these topics",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
