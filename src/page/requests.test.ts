import { createServer, type Server } from "node:http";
import { afterAll, beforeAll, expect, test } from "vitest";
import { fetchFile, fetchLocalAppCopy, findResponseError, simpleRequest, toUrlEncoded } from "./requests";

let server: Server;
let host: string;

beforeAll(async () => {
  server = createServer((request, response) => {
    response.writeHead(request.url === "/missing" ? 404 : 200, { "content-type": "text/plain; charset=UTF-8" });
    if (request.url !== "/broken") return response.end(`This is ${request.url}`);
    response.write("half of it");
    return setImmediate(() => response.destroy());
  });
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  const address = server.address();
  host = `http://127.0.0.1:${typeof address === "object" ? address?.port : ""}`;
});

afterAll(() => server.close());

test("every answer counts, but not as a file", async () => {
  expect(await simpleRequest(`${host}/missing`)).toBe("This is /missing");
  const { data } = await fetchLocalAppCopy(`${host}/icon`);
  expect([data.type, await data.text()]).toEqual(["text/plain", "This is /icon"]);
  await expect(fetchFile(`${host}/missing`)).rejects.toMatchObject({ code: 404 });
  expect(await (await fetchFile(`${host}/picture`)).text()).toBe("This is /picture");
});

test("a lost connection and a forbidden address fail with codes", async () => {
  await expect(fetchFile(`${host}/broken`)).rejects.toMatchObject({ code: "network" });
  await expect(simpleRequest("file:///etc/passwd")).rejects.toMatchObject({ code: "address" });
});

test("forms are encoded like parts of addresses", () => {
  expect(toUrlEncoded({ a: 1, b: "x y", "ü&": "(!)" })).toBe("a=1&b=x%20y&%C3%BC%26=(!)");
});

test.each([
  [{ errors: { name: { msg: "Too long" } }, error: "Other" }, "Too long"],
  [{ errors: {}, error: "Not found" }, "Not found"],
  [{ errors: { name: {} } }, undefined],
  [undefined, undefined],
])("of the answer %j people read: %s", (data, message) => {
  expect(findResponseError({ response: { data } })).toBe(message);
  expect(findResponseError(new Error("offline"))).toBeUndefined();
});
