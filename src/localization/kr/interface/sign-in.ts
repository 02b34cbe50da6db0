/** Signing in with words or a key, and what becomes of them on this device. */
import type { Catalogue } from "../../texts";

export const texts = (name: string): Catalogue => ({
  id0: "기존 계정에 로그인",
  id1: "이미 가입하셨다면 로그인하세요",
  stay: "로그인 상태 유지",
  signinHint: "열두 단어 또는 개인 키",
  showSecret: "입력한 내용 보기",
  keyFromFile: "이미지나 파일에서 가져오기",
  secretLocked:
    "키가 이 기기에 있지만 지금은 읽을 수 없습니다. 이 페이지를 닫았다가 다시 열거나 여기에 키를 입력하세요",
  secretNotKept: "이 기기에는 키를 저장할 수 없습니다. 다음에 로그인할 때 다시 필요하니 키를 잘 보관해 두세요",
  orcreate: "아직 계정이 없으신가요?",
  createnew: "새 계정 만들기",
  e13024: "로그인용 개인 키",
  e13025: "새 계정 만들기",
  e13026: `${name} 가입`,
  e13027: "로그인 상태 유지",
  e13028: "잘못된 개인 키입니다",
  unknownWord: (word) => `“${word}”은(는) 계정을 여는 단어가 아닙니다`,
  copyprivkey: "단어 복사",
  filedamaged: "파일에 올바른 개인 키가 없습니다",
  successfullycopied: "키가 성공적으로 복사되었습니다",
  signoutKey: "열두 단어가 없으면 저희를 포함해 누구도 이 계정을 다시 열 수 없습니다. 먼저 단어를 적어 두세요",

  // What acts ask of visitors
  stateactionDefault: "작업을 수행하려면 가입하거나 계정에 로그인해야 합니다.",
});
