// @vitest-environment happy-dom
import { afterEach, expect, test } from "vitest";
import { Scope } from "../base/scope";
import { dragout } from "./drag-out";

document.body.innerHTML = `<div id="zone"><p id="text"><b id="word"></b></p></div><div id="other"></div>`;
const find = (id: string) => document.querySelector(`#${id}`) ?? document.body;
const drag = (id: string, type = "dragover") => find(id).dispatchEvent(new Event(type, { bubbles: true }));

let scope = new Scope();
afterEach(() => {
  scope.close();
  scope = new Scope();
});

test("only what the drag has left hears of it", () => {
  const left: string[] = [];
  for (const id of ["zone", "text", "word", "other"]) dragout(find(id), () => left.push(id), scope);
  const after = (id: string, type?: string) => {
    drag(id, type);
    return left.splice(0);
  };
  expect(after("word")).toEqual([]);
  expect(after("word")).toEqual([]);
  expect(after("text")).toEqual(["word"]);
  expect(after("other")).toEqual(["zone", "text"]);
  expect(after("zone")).toEqual(["other"]);
});

test("one element that no longer listens leaves the others theirs", () => {
  const left: string[] = [];
  const stop = dragout(find("text"), () => left.push("text"), scope);
  dragout(find("zone"), () => left.push("zone"), scope);
  stop();
  drag("word");
  drag("other");
  expect(left).toEqual(["zone"]);
});
