/** What people read when something goes wrong. The platform's error table looks these up by code. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  // Something went wrong
  error: "오류",
  errorreload: "문제가 발생했습니다. 페이지를 새로 고친 뒤 다시 시도하세요",
  tryagain: "다시 시도",
  postWaitConf: "게시물이 블록체인의 확인을 기다리고 있습니다",

  // Errors of the network, by their numbers
  e13230: "지금 네트워크에 연결할 수 없습니다. 연결 상태를 확인하고 다시 시도하세요",
  e13231: "연결이 끊어졌습니다. 인터넷 연결을 확인하세요",
  e13232: "노드에 연결할 수 없습니다. 잠시 후 다시 시도하세요",
  e2000: "응답을 받지 못했습니다. 연결 상태를 확인하고 다시 시도하세요",
  error408: "오류, 연결 문제",
});
