// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { testApplication } from "../../app/testing";
import { Scope } from "../../base/scope";
import { Collection } from "../../payloads/collection";
import type { RecordOf } from "../../payloads/payload";
import { text } from "../../payloads/reading";
import { COLLECTIONS, giveBackCollection, keptForm } from "./collection-draft";
import { Manuscript } from "./manuscript";

type App = Awaited<ReturnType<typeof testApplication>>["app"];

/** An editor with one field. */
function editorOf(app: App, name = "") {
  const field = { words: "" };
  const read = () => ({ c: field.words });
  const show = (draft: RecordOf | undefined) => void (field.words = text(draft?.["c"]));
  const scope = new Scope();
  const manuscript = new Manuscript(app, { kind: COLLECTIONS, name }, { read, show, draw: () => {} }, scope);
  const write = (words: string) => {
    field.words = words;
    manuscript.changed();
  };
  return { field, manuscript, scope, write };
}

test("words outlive their editor, stand in every other one, and go once they are out", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const first = editorOf(app);
  await first.manuscript.open();
  first.write("Wheels");
  first.scope.close();
  const [here, there] = [editorOf(app), editorOf(app)];
  await Promise.all([here.manuscript.open(), there.manuscript.open()]);
  expect([here.field.words, there.field.words]).toEqual(["Wheels", "Wheels"]);
  here.write("Two wheels");
  await expect.poll(() => there.field.words).toBe("Two wheels");

  const orders: string[] = [];
  const refuse = (order: string) => {
    orders.push(order);
    return Promise.reject(new Error("refused"));
  };
  await expect(here.manuscript.send(refuse)).rejects.toThrow("refused");
  expect(await here.manuscript.send(async () => false)).toBe(false);
  await expect(there.manuscript.send(refuse)).rejects.toThrow("refused");
  // The same words go out under one id, whoever sends them
  expect(new Set(orders).size).toBe(1);
  expect(here.field.words).toBe("Two wheels");

  let finish = (_: unknown) => {};
  const sending = here.manuscript.send(() => new Promise((resolve) => (finish = resolve)));
  expect([here.manuscript.isBusy, await here.manuscript.send(vi.fn())]).toEqual([true, false]);
  // Somebody goes on writing elsewhere meanwhile: that stays
  there.write("Three wheels");
  await new Promise((resolve) => setTimeout(resolve));
  finish(undefined);
  expect(await sending).toBe(true);
  const next = editorOf(app);
  await next.manuscript.open();
  expect(next.field.words).toBe("Three wheels");
  next.manuscript.forget();
  await expect.poll(() => there.field.words).toBe("");
});

test("a field that shows what another window has written doesn't write it again", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const here = editorOf(app);
  const there = { words: "" };
  const scope = new Scope();
  const writers: unknown[] = [];
  scope.hear(COLLECTIONS.changed, ({ by }) => writers.push(by));
  const reader: Manuscript = new Manuscript(
    app,
    { kind: COLLECTIONS },
    {
      read: () => ({ c: there.words }),
      show: (draft) => {
        there.words = text(draft?.["c"]);
        // As the fields of a form do
        reader.changed();
      },
      draw: () => {},
    },
    scope,
  );
  await reader.open();
  here.write("Wheels");
  await expect.poll(() => there.words).toBe("Wheels");
  scope.close();
  expect(writers).toEqual([here.manuscript]);
});

test("what is refused later comes back after the words that stand there", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const { field, manuscript, write } = editorOf(app);
  await manuscript.open();
  write("New");
  const collection = new Collection("en");
  collection.import(keptForm(collection));
  collection.caption.set("Refused");
  const { author } = manuscript;
  expect(giveBackCollection(app.settings, { author, collection, changes: "" }, "act 1")).toBe(true);
  expect(giveBackCollection(app.settings, { author, collection, changes: "" }, "act 1")).toBe(false);
  expect(field.words).toBe("New");
  manuscript.forget();
  await expect.poll(() => field.words).toBe("Refused");
  // From whatever window it is sent again, it is one
  const other = editorOf(app);
  await other.manuscript.open();
  const orders = new Set<string>();
  for (const writer of [manuscript, other.manuscript]) await writer.send(async (order) => !orders.add(order));
  expect(orders.size).toBe(1);
});

test("what another window has taken for sent is kept again when it is refused after all", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const [here, there] = [editorOf(app), editorOf(app)];
  here.write("Wheels");
  await there.manuscript.open();
  const refuse = async () => {
    there.manuscript.forget();
    return false;
  };
  expect([await here.manuscript.send(refuse), here.field.words]).toEqual([false, "Wheels"]);
  const next = editorOf(app);
  await next.manuscript.open();
  expect(next.field.words).toBe("Wheels");
});

test.each([
  { what: "names a picture that the browser has thrown away", images: ["kept:wheel"] },
  { what: "is of an earlier version", order: undefined },
])("a draft that $what goes once it is out", async ({ what: _, ...kept }) => {
  const { app } = await testApplication({ as: "Nora Vance" });
  const { manuscript, write } = editorOf(app);
  write("Wheels");
  const { screen, item } = COLLECTIONS;
  app.settings.set(screen, item, { ...Object(app.settings.get(screen, item)), ...kept });
  await manuscript.open();
  await manuscript.send(async () => true);
  expect(manuscript.hasWords).toBe(false);
});

test("words that move to another place go out under the same id, and what stood there comes after them", async () => {
  const { app } = await testApplication({ as: "Nora Vance" });
  editorOf(app).write("Plain");
  const { field, manuscript, write } = editorOf(app, "about wheels");
  write("Wheels");
  const orders: string[] = [];
  const note = (isOut: boolean) => async (order: string) => {
    orders.push(order);
    return isOut;
  };
  await manuscript.send(note(false));
  const moved = await manuscript.moveTo("");
  expect(editorOf(app, "about wheels").manuscript.hasWords).toBe(false);
  expect(await moved?.send(note(true))).toBe(true);
  expect(new Set(orders).size).toBe(1);
  await moved?.open();
  expect(field.words).toBe("Plain");
});
