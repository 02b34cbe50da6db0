/** The tester of requests, for people who run servers. */
export const texts = () => ({
  request_title: "Request tester",
  request_method: "Method",
  request_addHeader: "Add header",
  request_header: "Header",
  request_value: "Value",
  request_failed:
    "There is no answer that this page may read. The server may be silent, or keep its answers from other sites",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
