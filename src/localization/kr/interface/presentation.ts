/** The page that presents the network with a film. */
import type { Catalogue } from "../../texts";
import { withParticle } from "../particles";

/**
 * Words the presentation page: its title, its pitch and the form for news by mail.
 */
export const texts = (name: string): Catalogue => ({
  presentation_title: `${name} - 블록체인 위의 탈중앙화 소셜 네트워크`,
  // The particles depend on how `name` ends, so `withParticle` picks them: "Corvella" ends in a
  // vowel and gives "Corvella는" and "Corvella를".
  presentation_words: (site) =>
    `${withParticle(name, "topic")} 누구의 것도 아닌 게시와 만남의 공간입니다. 게시물, 동영상, 코인이 블록체인에 있고 누구나 사본을 가질 수 있습니다. 아무도 ${withParticle(name, "object")} 닫거나 끌 수 없습니다. ${site}에서 함께하세요`,
  presentation_film: "네트워크 소개 영상",
  presentation_join: "소식 메일 받기",
  presentation_name: "이름",
  presentation_send: "신청",
  presentation_failed: "보내지 못했습니다. 다시 시도해 주세요",
  presentation_joined: (email) => `감사합니다. ${email} 주소로 소식을 보내드리겠습니다`,
});
