/** A post wherever it is shown: its stars and poll, and why one is hidden. */
import { markup } from "../../../base/safe-html";
import { counting } from "../../plural";

/**
 * Made once when the module loads and shared by the four counting texts below. The language is
 * fixed to English here, which is why those texts give two forms, one and other; a language with
 * more plural forms needs its own helper and its own forms.
 */
const counted = counting("en");

/**
 * Two kinds of values meet here. The product's name is fixed when this function is called, so a
 * different name needs a new call. Counts, authors and times are known only when a post is drawn,
 * so those entries are functions that can be called again and again on the same record.
 */
export const texts = (name: string) => ({
  // Posts
  postHeading: "Post",
  share: "Share",
  info: "Info",
  pinned: "Pinned",
  unsubscribe: "Unsubscribe",
  e13130: "Edited",
  e13133: "Share",
  donate: "Donate",
  postRemoved: "This post has been removed",
  postNotFound: "We can't find this post",
  postNotLoaded: "We couldn't load this post",
  translatePost: "Translate",
  showOriginal: "Show the original",
  unabletotranslate: "We couldn't translate this. Please try again later",
  lockedaccounta: "This author's account is blocked because of people's reports or a jury decision",
  // Gives the number and both forms to the shared helper and leaves the choice to it. For 1 the
  // form is "view", for 0 or 5 it is "views".
  countviews: (count: number) => counted(count, { one: "view", other: "views" }),
  boosted: "Boosted",
  postInRelay2: "This publication will soon be sent to the blockchain",
  // The time arrives as finished text, so its format and time zone are settled by the caller
  // before this point.
  postWaitDelayed: (time: string) => `The publication will be published: ${time}`,
  poll: "Create a poll",
  reposted: "reposted",
  repost: "Repost",
  // The result is a plain string and not markup, so the author's name goes in exactly as it is,
  // with nothing escaped here.
  postBy: (author: string) => `Post by ${author}`,
  playVideo: "Play the video",
  // The index is printed as given, so it has to count from 1. The first of four pictures needs
  // index 1 to read "Picture 1 of 4"; a position taken straight from an array would say "Picture 0
  // of 4".
  pictureOf: ({ index, count }: { index: number; count: number }) => `Picture ${index} of ${count}`,
  // Counts stars, whereas the next entry counts the people's ratings. One rating of five stars is
  // "stars" here and "rating" there.
  starsCount: (count: number) => counted(count, { one: "star", other: "stars" }),
  // The forms have to stay in step with the key: this is the number of ratings given, not their
  // sum or average.
  ratingsCount: (count: number) => counted(count, { one: "rating", other: "ratings" }),
  // No number has a text of its own, not even 0, so a screen that wants other words for a post
  // without comments has to choose them before it calls this.
  commentsCount: (count: number) => counted(count, { one: "comment", other: "comments" }),
  // Takes text and not a number, so the caller decides on rounding and the decimal sign: "4.5"
  // gives "Rated 4.5 of 5".
  averageRating: (stars: string) => `Rated ${stars} of 5`,
  // Takes the number itself, since one person's rating needs no rounding: 4 gives "Your rating: 4
  // of 5". The range isn't checked here, and a post without a rating has its own text, notRated.
  ownRating: (stars: number) => `Your rating: ${stars} of 5`,
  notRated: "Not rated yet",

  // Questions with answers to choose from
  pollQuestion: "Question",
  pollOptions: "Poll options",

  // Hidden posts
  showhiddenPost: "Show the post",
  sharevisibilitylabel_sub_post: markup`The author shows this <b>post</b> only to followers`,
  sharevisibilitylabel_reg_post: markup`The author shows this <b>post</b> only to people who are signed in to ${name}`,
  sharevisibilitylabel_sub_article: markup`The author shows this <b>article</b> only to followers`,
  sharevisibilitylabel_reg_article: markup`The author shows this <b>article</b> only to people who are signed in to ${name}`,
  sharevisibilitylabel_sub_video: markup`The author shows this <b>video</b> only to followers`,
  sharevisibilitylabel_reg_video: markup`The author shows this <b>video</b> only to people who are signed in to ${name}`,
  sharevisibilitylabel_paid_post: markup`The author has decided to make this <b>publication</b> visible only to privileged subscribers`,
  sharevisibilitylabel_paid_article: markup`The author has decided to make this <b>article</b> visible only to privileged subscribers`,
  sharevisibilitylabel_paid_video: markup`The author decided to make this <b>video</b> visible only to privileged subscribers`,
  getpaidsubscription: "Become a privileged subscriber",
  sharevisibilitylabel_paid_error:
    "We were unable to verify that you have a privileged subscription. Please try again later.",
});

/**
 * Brings three kinds of entries into English: plain strings, functions, and the markup used for
 * the hidden posts. Each keeps its own type, so code that shows a text can tell whether it holds
 * tags.
 */
declare module "../../texts" {
  // Changing a parameter above, for example from a number to a string, changes the type here too
  // and shows up at each call that no longer fits.
  interface English extends ReturnType<typeof texts> {}
}
