/** The page that invites people to run a node. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

/**
 * Words the invitation to run a node and its earnings calculator. Entries with bold words are
 * markup and the rest plain strings. `name` is followed by "의", which fits any ending.
 */
export const texts = (name: string): Catalogue => ({
  IHave: "보유한 코인",
  downloadNode: "노드가 포함된 Windows용 앱 다운로드",
  months: "개월",
  year: "년",
  stakingCalculator: "스테이킹 계산기 - Zeltcoin(ZELT)을 노드에 넣으면 얼마를 버는지 계산해 보세요.",
  easyNode_e2000: markup`자유롭게 말하고 코인을 <b>버세요</b>`,
  easyNode_e2001: `Zeltcoin(ZELT)은 ${name}의 코인입니다. 한곳에서 파는 코인이 아니라, 네트워크를 움직이는 사람들과 사랑받는 글을 쓰는 사람들에게 네트워크가 직접 주는 코인입니다.`,
  easyNode_e2002: markup`노드는 ${name}의 사본을 보관하고 전달하는 프로그램입니다. 노드를 운영하면 그 대가로 새 코인을 <b>법니다</b>. 노드에 코인이 많을수록 더 많이 <b>법니다</b>. 계속 켜 둘 컴퓨터와 SSD의 여유 공간 50GB 이상이 필요합니다.`,
  nodeAssumes: "고정된 수치로, 번 코인을 꺼내는 것으로 계산한 값입니다. 아무도 보장할 수 없습니다",
});
