/** Signing up and the first steps. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

/**
 * Follows a newcomer from creating and confirming a private key, through the wait for the first
 * coins and activation, to choosing themes and authors. The key texts repeat that a lost key can't
 * be restored, and a translation change has to keep that warning. Entries with tags go through
 * `markup`; the others are plain strings.
 */
export const texts = (name: string): Catalogue => ({
  // Sign-in
  loadqrcode: "QR 코드 업로드",
  staysafe: "안전하지 않습니다. 계속하시겠습니까?",
  or: "또는",

  // Sign-up and its key
  id71: "새 계정 만들기",
  id72: "이미 회원이신가요? 로그인",
  // The flag swaps a single word: true says the QR code is saved on the "기기", false on the "PC".
  // "에" fits after both words.
  rtip2: (onPhone) =>
    `아래는 회원님의 개인 키입니다. 적어 두고 QR 코드를 ${onPhone ? "기기" : "PC"}에 저장한 뒤 잃어버리지 마세요. 개인 데이터는 저장되지 않습니다. 잃어버린 개인 키는 복구할 수 없습니다!`,
  generatepkey: "개인 키 생성",
  rtip3: "개인 키를 안전한 곳에 보관하세요. 저희가 복구해 드릴 수 없습니다",
  saveqrcode: "QR 코드 저장",
  congratulations: markup`축하합니다! <span class="tslabel">${name}</span>에 오신 것을 환영합니다`,
  creatingpreloader: "계정을 만드는 중",
  removepaste: "키를 확실히 적어 두셨는지 확인할 수 있도록 여기에서는 붙여넣기를 할 수 없습니다",
  keysnotmatch: "키가 일치하지 않습니다",
  confirmkey: "개인 키 확인",
  confirmkeyLabel: markup`개인 키를 확인하세요. 키를 입력하거나 <b>QR 코드를 업로드하세요</b>`,
  repeatetocreate: "다른 키 생성",
  confirmcreate: "계정 만들기",
  joinnow: "지금 가입",
  e13135: "이 사용자에게는 개인 키가 없습니다",

  // First steps
  useractivation: "계정을 활성화하는 중",
  wesentmoney: "가입을 위해 몇 개의 코인을 보냈습니다",
  wesentmoneym: "코인이 오는 중입니다",
  wesentmoneydelay: "평소보다 오래 걸리고 있습니다. 페이지를 열어 두거나 나중에 다시 오셔도 됩니다",
  funetworkproblems: "연결에 문제가 있습니다",
  welcometotessarine: `${name}에 오신 것을 환영합니다`,
  continuewithvendrix: "Vendrix로 계속",
  chooseThemes: "관심 있는 주제를 선택하세요",
  bloggers: "작성자",
  chooseBloggers: "인기 작성자 팔로우",
  showmorebloggers: "작성자 더 보기",
  welcomecaption1: `${name}에서 쓰고, 읽고, 이야기하세요`,
  welcomecaption2: "다른 곳에서 다루지 않는 이야기를 읽어 보세요",
  welcomecaption3: "전화번호 없이 비공개로 채팅하세요",

  // An account's own pages
  rstate: "평판",
  rstatistic: "통계",
  rsystem: "시스템",
  rconnection: "연결",
  tsrnAddress: `${name} 주소`,
});
