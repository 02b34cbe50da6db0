/** The list of one's own videos: what waits for its post, what has one, and what can be done with both. */
import type { Catalogue } from "../../texts";

/**
 * Words the list of one's own videos: sorting, states, server trouble and removal. Removal has
 * separate questions for a video without a post, one with a post, and one whose server has left
 * the network, because what remains afterwards differs in each case.
 */
export const texts = (): Catalogue => ({
  cabinet_upload: "업로드",
  cabinet_search: "내 동영상 검색",
  cabinet_id_desc: "최신순",
  cabinet_id_asc: "오래된순",
  cabinet_score_desc: "평점 높은순",
  cabinet_score_asc: "평점 낮은순",
  cabinet_comment_desc: "댓글 많은순",
  cabinet_comment_asc: "댓글 적은순",
  // The size has to bring its own unit, as "2 GB" does in "2 GB 남음".
  cabinet_left: (size) => `${size} 남음`,
  cabinet_noLimit: "제한 없음",
  cabinet_kept: (date) => `게시하지 않으면 ${date}까지 여기에 남습니다`,
  cabinet_processed: "서버에서 준비하고 있습니다. 끝나면 게시할 수 있습니다",
  cabinet_silent: "이 동영상의 서버가 응답하지 않습니다",
  cabinet_gone: "서버에 이 동영상이 더 이상 없습니다. 게시물은 그대로 있습니다",
  cabinet_goneLabel: "삭제됨",
  cabinet_changing: "변경 중",
  cabinet_changingNote: "새 글은 1분쯤 뒤에 나타납니다",
  cabinet_posting: "게시 중",
  cabinet_removing: "삭제 중",
  // Takes the server names as one ready text. "에서" has the same form after any sound, so the last
  // name needs no check.
  cabinet_serversSilent: (servers) =>
    `${servers}에서 응답이 없습니다. 그곳의 동영상은 목록에 있지만 일부 정보가 빠졌을 수 있습니다`,
  cabinet_listMissing: "동영상 서버에서 목록을 받지 못했습니다. 이 기기가 기억하는 동영상만 보입니다",
  cabinet_postsUnknown: "이 가운데 어떤 동영상을 이미 게시했는지 확인하지 못했습니다",
  cabinet_postedMissing: "게시한 동영상을 모두 불러오지 못했습니다",
  cabinet_quotaMissing: "업로드 한도를 불러오지 못했습니다",
  cabinet_notFound: "이 단어가 들어 있는 동영상이 없습니다",
  cabinet_more: (name) => `“${name}” 메뉴`,
  // Shows both object particles, "을(를)", since a video's name may end in a vowel or a consonant.
  cabinet_removeTitle: (name) => `“${name}”을(를) 삭제할까요?`,
  cabinet_removeQuestion: "동영상이 서버에서 영구히 삭제됩니다.",
  cabinet_removePostedQuestion:
    "동영상이 서버에서 영구히 삭제됩니다. 게시물과 댓글은 남지만 동영상은 더 이상 보이지 않습니다.",
  cabinet_leftQuestion:
    "이 동영상의 서버가 네트워크를 떠나서 그곳에서는 더 이상 삭제할 수 없습니다. 이 목록에서 뺄까요?",
  cabinet_takeOff: "목록에서 빼기",
  cabinet_leftPosted:
    "동영상이 있던 서버가 네트워크를 떠나 그곳에서는 더 이상 삭제할 수 없습니다. 게시물은 삭제할 수 있습니다.",
  cabinet_keep: "유지",
  cabinet_unnamed: "이름 없음",
});
