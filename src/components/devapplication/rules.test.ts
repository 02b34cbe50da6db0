import { expect, test } from "vitest";
import { isPublic, problemWith, type AppForm } from "./rules";

const good: AppForm = { id: "app.example", name: "Chess", scope: "chess.example", tscope: "", tags: ["a", "b"] };

test.each<[Partial<AppForm>, keyof AppForm | undefined]>([
  [{}, undefined],
  [{ id: "app.example.com" }, undefined],
  [{ id: "chess" }, "id"],
  [{ id: "App.example" }, "id"],
  [{ id: "app..example" }, "id"],
  [{ id: ".app.example" }, "id"],
  [{ id: "app.example." }, "id"],
  [{ scope: "" }, undefined],
  [{ scope: "myhttpssite.example" }, "scope"],
  [{ scope: "https://chess.example" }, "scope"],
  [{ scope: "chess.example/play" }, "scope"],
  [{ scope: "localhost:8080" }, "scope"],
  [{ scope: "localhost" }, undefined],
  [{ tscope: "localhost:8080" }, undefined],
  [{ tscope: "localhost" }, undefined],
  [{ tscope: "localhost:home" }, "tscope"],
  [{ scope: "chess.localhost:8089", tscope: "chess.localhost:8089" }, undefined],
  [{ scope: "chess.localhost:8090" }, "scope"],
  [{ tags: ["a"] }, "tags"],
  [{ tags: ["a", "b", "c"] }, "tags"],
  [{ name: "", id: "chess" }, "name"],
])("%j: wrong is %s", (change, field) => {
  expect(problemWith({ ...good, ...change }, { localApps: "localhost:8089" })?.field).toBe(field);
});

test("a published app keeps a domain", () => {
  expect(problemWith({ ...good, scope: "" }, { isPublished: true })?.label).toBe("miniApp_scopeInvalidMessage");
});

test.each([
  ["chess.example", true],
  ["", false],
  ["localhost", false],
  ["a.localhost", false],
  ["a.localhost:8089", true],
])("everybody reaches %j: %s", (scope, expected) => {
  expect(isPublic(scope, "localhost:8089")).toBe(expected);
});
