/** A post wherever it is shown: its stars and poll, and why one is hidden. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  // Posts
  postHeading: "게시물",
  share: "공유",
  info: "정보",
  pinned: "고정됨",
  unsubscribe: "팔로우 해제",
  e13130: "수정됨",
  e13133: "공유",
  donate: "기부",
  postRemoved: "삭제된 게시물입니다",
  postNotFound: "게시물을 찾을 수 없습니다",
  postNotLoaded: "게시물을 불러오지 못했습니다",
  translatePost: "번역",
  showOriginal: "원문 보기",
  unabletotranslate: "번역하지 못했습니다. 나중에 다시 시도하세요",
  lockedaccounta: "신고 또는 배심원의 결정으로 이 작성자의 계정이 차단되었습니다",
  countviews: (count) => `조회 ${count}회`,
  boosted: "부스트됨",
  postInRelay2: "게시물이 곧 블록체인으로 전송됩니다",
  postWaitDelayed: (time) => `게시 예정: ${time}`,
  poll: "투표 만들기",
  reposted: "재게시함",
  repost: "재게시",
  postBy: (author) => `${author}님의 게시물`,
  playVideo: "동영상 재생",
  pictureOf: ({ index, count }) => `이미지 ${count}개 중 ${index}번째`,
  starsCount: (count) => `별 ${count}개`,
  ratingsCount: (count) => `평가 ${count}개`,
  commentsCount: (count) => `댓글 ${count}개`,
  averageRating: (stars) => `5점 만점에 ${stars}점`,
  ownRating: (stars) => `내 평가: 5점 만점에 ${stars}점`,
  notRated: "아직 평가하지 않음",

  // Questions with answers to choose from
  pollQuestion: "질문",
  pollOptions: "투표 항목",

  // Hidden posts
  showhiddenPost: "게시물 보기",
  sharevisibilitylabel_sub_post: markup`작성자가 이 <b>게시물</b>을 팔로워에게만 공개했습니다`,
  sharevisibilitylabel_reg_post: markup`작성자가 이 <b>게시물</b>을 ${name}에 로그인한 사용자에게만 공개했습니다`,
  sharevisibilitylabel_sub_article: markup`작성자가 이 <b>글</b>을 팔로워에게만 공개했습니다`,
  sharevisibilitylabel_reg_article: markup`작성자가 이 <b>글</b>을 ${name}에 로그인한 사용자에게만 공개했습니다`,
  sharevisibilitylabel_sub_video: markup`작성자가 이 <b>동영상</b>을 팔로워에게만 공개했습니다`,
  sharevisibilitylabel_reg_video: markup`작성자가 이 <b>동영상</b>을 ${name}에 로그인한 사용자에게만 공개했습니다`,
  sharevisibilitylabel_paid_post: markup`작성자가 이 <b>게시물</b>을 프리미엄 구독자에게만 공개했습니다`,
  sharevisibilitylabel_paid_article: markup`작성자가 이 <b>글</b>을 프리미엄 구독자에게만 공개했습니다`,
  sharevisibilitylabel_paid_video: markup`작성자가 이 <b>동영상</b>을 프리미엄 구독자에게만 공개했습니다`,
  getpaidsubscription: "프리미엄 구독자 되기",
  sharevisibilitylabel_paid_error: "프리미엄 구독 여부를 확인하지 못했습니다. 나중에 다시 시도하세요.",
});
