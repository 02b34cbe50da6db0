/** Lists of people, search, and recommended authors and posts. */
import type { Catalogue } from "../../texts";

/**
 * Words lists of people, following and blocking, search, and the explanation of why a post is
 * recommended. Following has one text with notifications and one without, and a separate question
 * whether others may see it. `name` is used just in the note that the recommendation statistics
 * stay on the device.
 */
export const texts = (name: string): Catalogue => ({
  // People
  users: "사용자",
  userstx: "사용자",
  user: "사용자",
  postscount: "게시물",
  about: "소개",
  posts: "게시물",
  showmoreusers: "사용자 더 보기",
  // "명" is the counter for people, so 12 gives "팔로워 12명"; posts and comments are counted with
  // other words.
  followersCount: (count) => `팔로워 ${count}명`,
  horizontalSearchUsers: "계정",
  information: "정보",
  showblockedusers: "차단된 사용자 보기",
  e13290: "이 작성자를 팔로우하시겠습니까?",
  subscribers3: "팔로워",
  e13263: "팔로우하고 새 게시물 알림 받기",
  e13264: "알림 없이 팔로우",
  lunsubscribe: "이 작성자의 팔로우를 해제하시겠습니까?",
  lprivatepublic: "이 작성자를 팔로우한다는 것을 다른 사용자에게 공개하시겠습니까?",
  lprivate: "나만",
  lpublic: "모두",

  // Search
  searchRecent: "최근 검색",
  searchbytext: "텍스트로 검색",
  searchbytags: "태그로 검색",
  e13156: "결과를 좁히려면",
  e13157: "찾은 결과 없음:",
  e13158: "다른 단어로 검색해 보세요.",
  e13159: "찾는 내용을 입력하세요",
  e13146: "게시물이 더 없습니다",
  gotopage: "페이지로 이동",

  // Recommendations
  topAuthors: "추천 작성자",
  recommendedPosts: "추천 게시물",
  norecommendedvideos: "아직 추천 동영상이 없습니다",
  recommendations_menu_caption: "이 게시물이 보이는 이유",
  recommendations_caption_tags: "관심 있는 주제",
  recommendations_caption_users: "자주 반응하는 사용자",
  recommendations_caption_disclamer: `통계는 회원님의 기기에만 저장됩니다. ${name} 서버나 다른 누구에게도 보내지 않습니다`,
  recommendations_tags_table_caption: "태그, 확률, 점수, 마지막으로 반응한 날짜",
  recommendations_tags_completed_caption: "이 게시물의 주제",
  recommendations_tags_anotherShares: "이 주제의 다른 게시물",
});
