/** The tester of requests, for people who run servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  request_title: "요청 테스트",
  request_method: "메서드",
  request_addHeader: "헤더 추가",
  request_header: "헤더",
  request_value: "값",
  request_failed:
    "이 페이지가 읽을 수 있는 응답이 없습니다. 서버가 응답하지 않거나 다른 사이트에 응답을 보여 주지 않을 수 있습니다",
});
