/** Topics and filters of the feed, and what stands beside it. */
import { counting } from "../../plural";

const counted = counting("en");

export const texts = (name: string) => ({
  Categories: "Topics",
  addcategory: "Add a topic",
  categoryname: "Name",
  entercategoryname: "Enter the topic's name",
  categoryfilter: "Topics",
  emptycategoryname: "Please enter a name",
  doublename: "There is already a topic with this name",
  removecategory: "Delete category",
  removecategoryQestion: "Do you really want to remove this category?",
  filters: "Filters",
  clearfilters: "Clear filters",
  clearcategories: "Do you really want to clear category filters?",
  cleartags: "Do you really want to clear tags filters?",
  tagsClear: "Clear tags",
  categoryTags: "Tags",
  topicOwn: "Your topic",
  topicEdit: (topic: string) => `Edit ${topic}`,
  topicTakeOut: (topic: string) => `Take out ${topic}`,
  topicHide: (topic: string) => `Hide ${topic}`,
  topicTagsHint: "Posts with one of these tags belong to the topic.",
  tagsLater: "Only your own for now. The others follow when you are connected again.",
  countMore: (count: number) => `${count} more`,
  showLess: "Show less",
  searchedFor: "You searched for",
  searchBack: "Back to All Posts",
  commentFor: (author: string) => `to ${author}`,
  marketplace: "Marketplace",
  donationsToUs: "Donations",
  chatProduct: "Chat application",
  copyBuild: (build: string) => `Copy the build number ${build}`,
  fromsh: "from",
  period: "Period",
  periodday: "One day",
  period3day: "Three days",
  period7day: "One week",
  period31day: "One month",
  period182day: "Six months",

  // Feeds
  e13139: `Search on ${name}`,
  e13140: "Search on",
  searchAuthor: (author: string) => `Search on ${author}`,
  lloadmore: "Load more posts",
  zeroy: "You haven't written anything yet",
  llogin: "Please sign in first",
  e13123: "Show more posts",
  e13124: `More Awesome ${name} Posts!`,
  e13125: "There are no top posts yet",
  e13126: "Posts of the people you follow will appear here",
  e13127: "Follow somebody to see their posts here",
  e13128: "Posts of the people you follow will appear here",
  "Top Posts Over": "Top Posts Over",
  "Most Discussed Over": "Most Discussed Over",
  "Top videos": "Top videos",
  bestFirst: "Best first",
  topnext: "Next",
  topprevious: "Previous",
  topactual: "Back to the latest",
  topPosts: "Top posts",
  subscriptions: "Subscriptions",
  continuesubscribefeedButton: "Show other posts",
  optimizationtip: (count: number) => counted(count, { one: "hidden viewed post", other: "hidden viewed posts" }),
  optimizationtip_show: "Show",
  e13134: "We found nothing",

  // Why something is recommended
  whyTags: "Because you like to read about these:",
  whyGone: "The reason is no longer kept on this device",
  interestPoints: (count: number) => counted(count, { one: "point", other: "points" }),

  // Slideshow of a tag
  slideshow: "Slideshow",
  slidesNone: "Nothing yet. This page checks again every half minute.",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
