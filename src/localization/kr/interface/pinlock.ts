/** The PIN lock. */
import type { Catalogue } from "../../texts";

/**
 * Words the PIN lock from setting and repeating a code to unlocking, running out of attempts, and
 * switching it off. The texts tell people that a forgotten code means signing in with the phrase
 * or key again.
 */
export const texts = (): Catalogue => ({
  pinlock_title: "PIN 잠금",
  pinlock_welcome: (person) => `다시 오신 것을 환영합니다, ${person}`,
  pinlock_welcomeanon: "다시 오신 것을 환영합니다",
  pinlock_enter: "PIN 코드를 입력하세요",
  pinlock_current: "현재 PIN 코드를 입력하세요",
  pinlock_new: "새 PIN 코드를 만드세요",
  pinlock_repeat: "PIN 코드를 한 번 더 입력하세요",
  pinlock_done: "완료",
  pinlock_mismatch: "PIN 코드가 일치하지 않습니다",
  pinlock_wrong: "잘못된 PIN 코드",
  pinlock_attemptsleft: (count) => `남은 시도: ${count}`,
  // The time includes its unit: "5분" gives "5분 후에 다시 시도하세요".
  pinlock_blocked: (time) => `시도 횟수가 너무 많습니다. ${time} 후에 다시 시도하세요`,
  pinlock_error: "문제가 발생했습니다. 다시 시도하세요",
  // The 4 is fixed in the text, so it has to change together with the code's length. Two digits
  // give "4자리 중 2자리 입력됨".
  pinlock_entered: (count) => `4자리 중 ${count}자리 입력됨`,
  pinlock_digit: (digit) => `숫자 ${digit}`,
  pinlock_delete: "지우기",
  pinlock_keyboardhint: "키보드로도 입력할 수 있습니다",
  pinlock_forgot: "PIN 코드를 잊으셨나요?",
  pinlock_forgotwarning:
    "다시 로그인하려면 니모닉 문구나 개인 키가 필요합니다. 둘 다 없으면 계정을 영원히 잃게 됩니다.",
  pinlock_signout: "로그아웃",
  pinlock_purpose:
    "PIN 코드는 다른 사람이 회원님의 앱을 열지 못하게 보호합니다. 니모닉 문구 백업을 대신하지는 않습니다.",
  pinlock_enabled: "PIN 코드가 설정되었습니다",
  pinlock_changed: "PIN 코드가 변경되었습니다",
  pinlock_disabled: "PIN 코드가 해제되었습니다",
  // The device holds one code, so this warns whose code a new one replaces.
  pinlock_replaces: (person) =>
    `이 기기에는 PIN 코드를 하나만 둘 수 있습니다. 새 코드를 설정하면 ${person} 님의 코드는 사라집니다`,
  pinlock_occupied: (person) => `${person} 님이 PIN 코드로 이 기기를 잠갔습니다. 먼저 그 페이지의 잠금을 해제하세요`,
  pinlock_lockafter: "자동 잠금 시간",
  pinlock_minutes: (count) => `${count}분`,
  pinlock_security: "보안",
  pinlock_settingname: "PIN 코드",
  pinlock_stateon: "켜짐",
  pinlock_stateoff: "꺼짐",
  pinlock_set: "PIN 코드 설정",
  pinlock_change: "PIN 코드 변경",
  pinlock_disable: "PIN 코드 해제",
  pinlock_locknow: "지금 잠그기",
});
