/** What the network has reached, and what it wants to. */
import type { Documents, LongText } from "../../documents";

/**
 * Lists the network's milestones in Korean, with its name inserted into the entries for desktop
 * and Android. The array order carries the chronology: d holds display text, and sorting it as
 * text would put month 11 before month 2. The values of r don't split the list into two blocks,
 * since a false entry stands ahead of later true ones, so each entry has to be checked on its own.
 */
const roadmap: LongText<Documents["roadmap"]> = ({ name }) => ({
  entries: [
    { d: "2019년 2월", n: "첫 블록과 첫 게시물.", r: true },
    { d: "2019년 3월", n: "별점, 그리고 별점과 함께 자라는 평판.", r: true },
    { d: "2019년 5월", n: "댓글과 댓글에 대한 답글.", r: true },
    { d: "2019년 7월", n: `Windows, macOS, Linux용 ${name}.`, r: true },
    { d: "2019년 9월", n: "여러 언어로 된 화면.", r: true },
    { d: "2019년 11월", n: "계정과 별개인 지갑, 그리고 코인을 요청하는 링크.", r: true },
    { d: "2020년 1월", n: "블록 탐색기: 누구나 체인 안을 볼 수 있습니다.", r: true },
    { d: "2020년 4월", n: "그림, 제목, 목록이 있는 긴 글.", r: true },
    { d: "2020년 7월", n: `Android용 ${name}.`, r: true },
    { d: "2020년 9월", n: "기기에서 기기까지 암호화된 비공개 채팅.", r: true },
    { d: "2020년 12월", n: "많은 사람이 운영하는 서버의 동영상.", r: true },
    { d: "2021년 2월", n: "후원, 그리고 더 자주 보이는 게시물.", r: true },
    { d: "2021년 4월", n: "모르는 사람끼리의 결제를 제삼자가 지켜봅니다.", r: false },
    { d: "2021년 6월", n: "실시간 방송.", r: true },
    { d: "2021년 8월", n: "네트워크가 차단된 곳을 위한 Tor 경로.", r: true },
    { d: "2021년 10월", n: "자체 규칙이 있는 모임.", r: false },
    { d: "2021년 12월", n: "이웃의 제안을 볼 수 있는 장터.", r: false },
    { d: "2022년", n: "휴대전화에서 돌아가는 노드.", r: false },
    { d: "2022년", n: "네트워크의 규칙에 대한 투표.", r: false },
    { d: "2022년", n: "다른 네트워크도 알아보는 계정 이름.", r: false },
  ],
});

export default roadmap;
