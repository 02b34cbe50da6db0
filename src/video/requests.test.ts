import { expect, test } from "vitest";
import { ServerRefusal } from "./requests";

const error = "Incorrect request parameters: tags";

test.each([
  [{ error, "invalid-params": { tags: { msg: "Up to 5 tags" } } }, "Up to 5 tags"],
  [{ error, "invalid-params": { tags: { msg: "Invalid value" } } }, error],
  [{ errors: { tags: { msg: "Too many tags" } } }, "Too many tags"],
])("what a server says of a field that it refuses: %j", (body, said) => {
  expect(new ServerRefusal("film.example", { status: 400, text: JSON.stringify(body) }).said).toBe(said);
});
