/** What fields of every form say at their own place. */
import type { Catalogue } from "../../texts";

/**
 * Holds the messages a form shows beside a field: missing input, numbers out of range or rounded,
 * wrong formats, and password strength.
 */
export const texts = (): Catalogue => ({
  fieldMissing: "이 입력란을 채워 주세요",
  fieldMissingChoice: "하나를 선택하세요",
  fieldMissingTick: "계속하려면 이 항목을 선택하세요",
  fieldNumber: "12.5처럼 숫자로 입력하세요",
  fieldWholeNumber: "정수로 입력하세요",
  // For a number such as "1,234" the caller passes both readings, 1234 and 1.234, and the person
  // has to type it again.
  fieldUnclear: ({ whole, parts }) =>
    `쉼표 때문에 ${whole}인지 ${parts}인지 알 수 없습니다. 원하는 숫자로 다시 입력하세요`,
  // Says that the value has been changed, so it fits only after the field has put the limit in.
  fieldMost: (most) => `${most}까지만 가능하여 값을 바꿨습니다`,
  fieldLeast: (least) => `${least}부터 가능하여 값을 바꿨습니다`,
  fieldTooLittle: (least) => `${least} 이상이어야 합니다`,
  fieldRounded: (decimals) => `소수점 아래 ${decimals}자리로 반올림했습니다`,
  fieldRoundedWhole: "정수로 반올림했습니다",
  fieldLong: (most) => `${most}자 이내로 입력하세요`,
  fieldSign: (sign) => `“${sign}” 기호는 빼 주세요`,
  fieldNickname: "영문자, 숫자, _만 띄어쓰기 없이 사용하세요",
  fieldEmail: "이메일 주소는 name@example.com과 같은 형식입니다",
  fieldLink: "링크는 https://example.com과 같은 형식입니다",
  fieldPhone: "전화번호를 입력하세요",
  // The 30MB limit is part of the sentence and doesn't come from an argument.
  fieldFile: (endings) => `30MB 이하의 ${endings} 파일을 선택하세요`,
  fieldShow: "입력한 내용 보기",
  fieldTreeSearch: "검색",
  fieldTreeGroup: (name) => `${name}에 속한 항목`,
  fieldStrengthSimple: "추측하기 쉬움",
  fieldStrengthMedium: "조금 약함",
  fieldStrengthStrong: "강함",
  fieldStrengthSuper: "매우 강함",
});
