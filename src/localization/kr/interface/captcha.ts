/** The captcha. */
import type { Catalogue } from "../../texts";

/**
 * Words the captcha, both the typed word and the picture put together from hexagonal tiles.
 */
export const texts = (): Catalogue => ({
  e13109: "Zeltcoin을 받고 계속하려면 그림에 있는 단어를 입력하세요",
  e13109lg: "계속하려면 그림에 있는 단어를 입력하세요",
  e13109h: "육각형을 눌러 그림을 맞춘 다음, 완성된 그림에 있는 글자를 입력하세요",
  captchaTitle: "사람이신가요?",
  // Tile 3 reads "3번 조각 돌리기".
  captchaTile: (tile) => `${tile}번 조각 돌리기`,
  e13110: "단어 입력",
  e13118: "단어가 일치하지 않습니다",
});
