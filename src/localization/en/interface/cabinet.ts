/** The list of one's own videos: what waits for its post, what has one, and what can be done with both. */
export const texts = () => ({
  cabinet_upload: "Upload",
  cabinet_search: "Search your videos",
  cabinet_id_desc: "Newest first",
  cabinet_id_asc: "Oldest first",
  cabinet_score_desc: "Best rated",
  cabinet_score_asc: "Lowest rated",
  cabinet_comment_desc: "Most comments",
  cabinet_comment_asc: "Fewest comments",
  cabinet_left: (size: string) => `${size} left`,
  cabinet_noLimit: "No limit",
  cabinet_kept: (date: string) => `Stays here until ${date} if you don't post it`,
  cabinet_processed: "The server is preparing it. You can post it when that is done",
  cabinet_silent: "Its server doesn't answer",
  cabinet_gone: "Its server doesn't have this video any more. The post is still there",
  cabinet_goneLabel: "Removed",
  cabinet_changing: "Being changed",
  cabinet_changingNote: "Your new text appears in about a minute",
  cabinet_posting: "Being posted",
  cabinet_removing: "Being removed",
  cabinet_serversSilent: (servers: string) =>
    `No answer from ${servers}. Videos there are listed, but some of what we know of them may be missing`,
  cabinet_listMissing: "Your video server didn't list your videos. Here are those that this device remembers",
  cabinet_postsUnknown: "We couldn't find out which of these videos you have posted already",
  cabinet_postedMissing: "We couldn't load all of your posted videos",
  cabinet_quotaMissing: "We couldn't load your limit",
  cabinet_notFound: "None of your videos contain these words",
  cabinet_more: (name: string) => `More for “${name}”`,
  cabinet_removeTitle: (name: string) => `Remove “${name}”?`,
  cabinet_removeQuestion: "The video will be deleted from its server for good.",
  cabinet_removePostedQuestion:
    "The video will be deleted from its server for good. Your post stays, with its comments, but shows no video any more.",
  cabinet_leftQuestion:
    "The video's server has left the network, so nobody can remove the video there. Remove it from this list?",
  cabinet_takeOff: "Remove from the list",
  cabinet_leftPosted:
    "The video's server has left the network, so nobody can remove the video there. You can still delete its post.",
  cabinet_keep: "Keep it",
  cabinet_unnamed: "Without a name",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
