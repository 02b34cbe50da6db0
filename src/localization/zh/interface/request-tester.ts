/** The tester of requests, for people who run servers. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  request_title: "请求测试",
  request_method: "方法",
  request_addHeader: "添加标头",
  request_header: "标头",
  request_value: "值",
  request_failed: "没有此页面可以读取的响应。服务器可能没有回应，或者不向其他网站公开其响应",
});
