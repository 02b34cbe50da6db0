/** A post's menu, its ratings, and posts that are kept on the device. */
import type { Catalogue } from "../../texts";

/**
 * Words what can be done with a post: rating it, saving it and its videos on the device, and
 * editing, pinning, reporting or removing it from its menu. Saved posts and downloaded videos have
 * separate texts for storing, opening and deleting, because a video can be fetched along with its
 * post or on its own. Deleting a saved copy and removing the post itself are worded differently,
 * and that difference has to survive any rewording.
 */
export const texts = (): Catalogue => ({
  // "님의" follows the name directly, so the name comes without an honorific of its own.
  moreFrom: (author) => `${author}님의 다른 게시물`,

  // Ratings of posts
  e13149: "사용자 평가",
  e13150: "게시물 평가",
  e13151: "아직 아무도 이 게시물을 평가하지 않았습니다",
  e13152: "사용자 평가",
  starssendcomments: "작성자에게 댓글을 남겨 보세요",
  starssendcommentn: "마음에 들지 않은 점을 작성자에게 알려 주세요",
  starssendcommentp: "마음에 든 점을 작성자에게 알려 주세요",
  totalLikes: "전체 좋아요",

  // Saved posts and videos
  savePost: "게시물 저장",
  postsaved: "게시물이 저장되었습니다.",
  deleteSavedPost: "저장한 게시물 삭제",
  doYouDownloadVideo: "연결 없이 재생할 수 있도록 함께 다운로드하시겠습니까?",
  gotosaved2: "저장한 게시물로 이동",
  downloaded: "다운로드됨",
  downloadedEmpty: "다운로드한 항목이 여기에 표시됩니다",
  downloadVideo: "다운로드",
  downloadingVideo: "다운로드 중",
  deleteSavedVideo: "다운로드한 파일 삭제",
  downloadShare: "게시물 저장",
  deleteSavedShare: "저장한 게시물 삭제",
  saveshare: "동영상을 이 기기에 저장",
  gotosaved: "다운로드 항목으로 이동",
  successdownloaded: "이 기기에 저장되었습니다",
  selectQuality: "품질 선택:",
  noRoomToSave: "기기에 이 게시물을 저장할 공간이 없습니다. 저장한 다른 게시물을 삭제하세요",
  filesUnreachable:
    "지금 이 기기의 파일에 접근할 수 없습니다. 저장한 내용은 그대로 남아 있을 수 있습니다. 앱을 다시 시작한 후 다시 시도하세요",
  downloadAfterStream: "라이브 방송이 끝나면 동영상을 다운로드할 수 있습니다",
  downloadedVideos: "다운로드한 동영상",
  deleteAllDownloadedVideos: "모두 삭제",
  deleteVideoDialog: "이 동영상을 삭제하시겠습니까?",
  deleteAllVideoDialog: "다운로드한 동영상을 모두 삭제하시겠습니까?",
  videosDeleted: "동영상이 삭제되었습니다!",
  noDownloadedVideos: "다운로드한 동영상이 없습니다",
  savevideo: "동영상 다운로드",
  opennew: "게시물 열기",
  pinning: "고정하는 중",
  e13129: "첨부된 이미지",
  e13132: "평가함",
  postInRelay: "블록체인에 게시하기 전에 게시물을 처리하고 있습니다",
  postby: "작성자:",

  // A post's menu
  editpost: "게시물 수정",
  removepost: "게시물 삭제",
  removePostDialog: "이 게시물을 삭제하시겠습니까?",
  opennewwindow: "새 창에서 열기",
  pin: "게시물 고정",
  pinPostDialog: "이 게시물을 회원님의 페이지에 고정하시겠습니까?",
  unpin: "게시물 고정 해제",
  unpinPostDialog: "이 게시물의 고정을 해제하시겠습니까?",
  reportpost: "게시물 신고",
});
