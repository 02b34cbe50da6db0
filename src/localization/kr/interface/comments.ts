/** The conversation under a post: writing, rating and finding one's way in it. */
import type { Catalogue } from "../../texts";

/**
 * Words the conversation under a post: a single comment, the whole list, the writing field, and
 * comments that are hidden or deleted. Counts, amounts and author names arrive as arguments, while
 * `name` is used just in the banner that invites to comment.
 */
export const texts = (name: string): Catalogue => ({
  // One comment
  commentBy: (author) => `${author}님의 댓글`,
  commentOfAuthor: "작성자",
  // Without ratings the label stays bare: 0 gives "좋아요" and 4 gives "좋아요, 4".
  commentGood: (count) => (count > 0 ? `좋아요, ${count}` : "좋아요"),
  commentBad: (count) => (count > 0 ? `싫어요, ${count}` : "싫어요"),
  // The plus sign and the unit are added here, so the amount comes without them: "5" becomes "+5
  // ZELT".
  commentGift: (amount) => `+${amount} ZELT`,
  // Korean names the total first: `{ index: 2, count: 5 }` gives "이미지 5개 중 2번째". The index is
  // printed as it comes, so it counts from 1.
  commentPicture: ({ index, count }) => `이미지 ${count}개 중 ${index}번째`,
  actionWaitConf: "작업이 블록체인의 확인을 기다리고 있습니다",
  commentFailed: "댓글을 보내지 못했습니다",
  commentGivenBack: "네트워크에서 댓글을 거부했습니다. 쓰신 내용은 게시물 아래에 남아 있습니다",

  // The whole conversation
  commentsOrderLabel: "댓글 순서",
  commentsNew: (count) => `새 댓글 ${count}개`,
  commentsShowAll: (count) => `모든 댓글 보기 (${count})`,
  commentsFold: "마지막 댓글만 보기",
  commentsNotLoaded: "댓글을 불러오지 못했습니다",
  commentsNone: "아직 댓글이 없습니다",
  commentsOf: "댓글",

  // Writing
  commentSendReply: "답글 보내기",
  commentYours: "내 댓글",
  commentAnswerTo: (author) => `${author}님에게 답글 쓰기`,
  commentChange: "댓글 수정",
  commentDrop: "수정한 내용을 버리시겠습니까?",
  commentClose: "답글 닫기",
  commentCloseEdit: "수정 그만하기",
  commentCoins: "작성자에게 줄 코인 추가",
  commentUnsentAnswer: (author) => `${author}님에게 쓴 답글을 아직 보내지 않았습니다`,
  commentUnsentChange: "수정하던 댓글이 있습니다",
  charactersLeft: (count) => `${count}자 남음`,
  // The word "초과" already says the limit is passed, so the count is the positive excess: 5 gives
  // "5자 초과".
  charactersOver: (count) => `${count}자 초과`,

  // Below posts
  signToComment: "로그인하고 댓글 쓰기",
  e13029: "내용이 비어 있습니다",
  e13030: "댓글이 너무 깁니다. 조금 줄여 주세요",
  e13031: "이 댓글 공유",
  e13032: "이 댓글을 정말 삭제하시겠습니까?",
  e13033: "삭제된 댓글입니다",
  e13034: "예",
  e13035: "아니요, 취소",
  e13036: "이전 댓글 보기",
  e13037: "답글",
  answersCount: (count) => `답글 ${count}개`,
  e13038: "댓글 쓰기",
  e13039: "댓글 쓰기",
  e13040: "댓글을 쓸 권한이 없습니다",
  commentBannerTitle: "이 게시물에 댓글을 남겨 보세요",
  commentBannerDescription: `댓글을 쓰면 ${name}의 기능이 더 열리고 친구도 찾을 수 있습니다 😀`,
  // "님" always stands between the name and the particle, so "을" is right whatever sound the name
  // ends in.
  commentBannerTitle2: (author) => `${author}님을 팔로우하고 더 많은 게시물을 확인하세요`,
  commentBannerDescription2: (author) => `${author}님을 팔로우하면 피드에 이와 비슷한 콘텐츠가 더 많이 표시됩니다.`,
  commentBannedWarning: (author) => `${author}님이 회원님을 차단했습니다. 댓글을 달 수 없습니다.`,
  reply: "답글 쓰기",
  editcomment: "수정",
  e13122: "최신 댓글",
  showhiddenComment: "보기",
  lockedaccountacomment: "신고 또는 배심원의 결정으로 이 댓글 작성자의 계정이 차단되었습니다",
  blockedbymeHiddenCommentLabel: "회원님이 차단한 작성자의 댓글이라 숨겼습니다",
  hiddenCommentsLabel: "평가가 낮은 작성자의 댓글이라 숨겼습니다",

  // Hidden ones
  hiddenCommentLabel: "평가가 낮거나 작성자가 회원님을 차단해서 숨겨진 댓글입니다",
  hiddenCommentLabelLink: "평가가 부족한 사용자가 외부 링크를 올려 숨겨진 댓글입니다.",
});
