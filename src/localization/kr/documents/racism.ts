/** What is done against hatred. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";
import { withParticle } from "../particles";

/**
 * Builds the Korean page on hatred: what is not tolerated, what readers can do and what nobody
 * can. The name goes through withParticle where it is an object, because that Korean particle
 * depends on the name's last sound, while "에서는" fits any name. The reputation limit of -12 is
 * fixed text and must be edited by hand if the rule changes.
 */
const racism: LongText<Documents["racism"]> = ({ name }, e) => ({
  title: "이곳에 혐오가 설 자리가 있나요?",
  text: markup`
  <p>
    없습니다. ${name}에서는 다른 사람이 듣기 싫어하는 말이라도 생각을 말할 수 있습니다. 하지만 출신이나 믿음, 사랑하는 사람을 이유로
    누군가를 위협하거나 폭력을 부추기는 것은 의견이 아닙니다.
  </p>
  <h2>할 수 있는 일</h2>
  <ul>
    <li>신고하세요. 게시물의 메뉴를 열고 “${e("reportpost")}”를 고르세요. ${withParticle(name, "object")} 만든 사람들이 살펴봅니다.</li>
    <li>글쓴이를 차단하세요. 더 이상 보이지 않고, 회원님의 게시물에 댓글도 달 수 없습니다.</li>
    <li>화난 채로 답하지 마세요. 그런 글은 관심을 끌려고 쓰는 것입니다.</li>
  </ul>
  <h2>그다음에는</h2>
  <p>
    운영자는 신고를 배심원단에 넘길 수 있습니다. 배심원단이 신고를 받아들이면 게시물은 더 이상 표시되지 않습니다. 배심원단이 차단했거나
    평판이 -12까지 떨어진 계정은 더 이상 글을 쓸 수 없습니다.
  </p>
  <h2>아무도 할 수 없는 일</h2>
  <p>
    네트워크의 모든 사본에서 게시물을 지울 수 있는 사람은 없습니다. 이곳에서 숨긴 글이 다른 곳에 남아 있을 수 있습니다. 누군가
    위협한다면 화면을 저장해 두고 경찰에 알리세요.
  </p>
`,
});

export default racism;
