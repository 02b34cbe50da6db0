/** Pages of authors: who they are, what they have written, whom they follow. */
import type { Catalogue } from "../../texts";

/**
 * Gives the wording for author pages as plain strings, and as functions where a name, date or
 * amount goes in. The folder's glob picks the export called `texts`, so that name has to stay.
 */
export const texts = (): Catalogue => ({
  shareAuthor: "이 작성자 공유",
  authorSince: (date) => `${date}부터 활동`,
  authorFollowers: () => "팔로워",
  authorFollows: () => "팔로잉",
  authorReputation: "평판",
  authorSections: (name) => `${name}님의 게시물`,
  moreAboutAuthor: (name) => `${name}님 더 알아보기`,
  sendCoinsTo: (name) => `${name}님에게 코인 보내기`,
  chatWith: (name) => `${name}님과 채팅`,
  changeCover: "커버 변경",
  copyName: "이름 복사",
  copyAddress: "주소 복사",
  addressLabel: "주소",
  openExplorer: "블록 탐색기에서 보기",
  searchClose: "검색 닫기",
  authorFailed: "페이지를 불러오지 못했습니다. 연결 상태를 확인하고 다시 시도하세요",
  monthlyPrice: (amount) => `월 ${amount} ZELT`,
  authorContents: "목차",
  // The total comes second here: `{ number: 3, all: 12 }` gives "3 / 12".
  postOf: ({ number, all }) => `${number} / ${all}`,
});
