// @vitest-environment happy-dom
import { expect, test } from "vitest";
import type { Application } from "../../frame/application";
import { actions } from "../action";

test.each([
  [{}, "parameters:missing:permissions"],
  [{ permissions: "account" }, "parameters:missing:permissions"],
  [{ permissions: [] }, "permissions:empty"],
  [{ permissions: ["account", "sign"] }, "permissions:uniq:sign"],
  [{ permissions: ["constructor", "sign"] }, "permissions:notexist:constructor"],
])("%o can't be asked for beforehand", (given, code) => {
  expect(() => actions.get("requestPermissions")?.read(given, {} as Application)).toThrow(code);
});
