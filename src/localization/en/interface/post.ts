/** A post's menu, its ratings, and posts that are kept on the device. */
export const texts = () => ({
  moreFrom: (author: string) => `More from ${author}`,

  // Ratings of posts
  e13149: "Ratings by people",
  e13150: "Post rating",
  e13151: "Nobody has rated this post yet",
  e13152: "Ratings of people",
  starssendcomments: "Leave a comment for the author",
  starssendcommentn: "Tell the author what you didn't like",
  starssendcommentp: "Tell the author what you liked",
  totalLikes: "Total likes",

  // Saved posts and videos
  savePost: "Save post",
  postsaved: "Post saved",
  deleteSavedPost: "Delete saved post",
  doYouDownloadVideo: "Do you also want to download it, so that it plays without a connection?",
  gotosaved2: "Go to saved posts",
  downloaded: "Downloaded",
  downloadedEmpty: "What you download will be here",
  downloadVideo: "Download",
  downloadingVideo: "Downloading",
  deleteSavedVideo: "Delete the download",
  downloadShare: "Save the post",
  deleteSavedShare: "Delete the saved post",
  saveshare: "Save the video on this device",
  gotosaved: "Go to downloads",
  successdownloaded: "Saved on this device",
  selectQuality: "Choose the quality",
  noRoomToSave: "There is no room left for this post on your device. Delete others that you have saved",
  filesUnreachable:
    "We can't access the files on this device right now. What you have saved may still be there. Restart the application and try again",
  downloadAfterStream: "You can download the video once the stream is over",
  downloadedVideos: "Downloaded videos",
  deleteAllDownloadedVideos: "Delete all",
  deleteVideoDialog: "Do you want to delete this video?",
  deleteAllVideoDialog: "Do you want to delete all downloaded videos?",
  videosDeleted: "The videos are deleted",
  noDownloadedVideos: "No downloaded videos",
  savevideo: "Download video",
  opennew: "Open post",
  pinning: "Pinning",
  e13129: "Attached pictures",
  e13132: "rated",
  postInRelay: "This post is being processed before publishing to blockchain",
  postby: "Post by",

  // A post's menu
  editpost: "Edit post",
  removepost: "Delete post",
  removePostDialog: "Do you want to delete this post?",
  opennewwindow: "Open in a new window",
  pin: "Pin post",
  pinPostDialog: "Do you want to pin this post to your page?",
  unpin: "Unpin post",
  unpinPostDialog: "Do you want to unpin this post?",
  reportpost: "Report post",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
