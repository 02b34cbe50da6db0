import { expect, test } from "vitest";
import type { Application } from "./application";
import { unathorizated } from "./unathorizated";

function application(signedIn: boolean) {
  const done: string[] = [];
  let state = signedIn ? 1 : 0;
  const app = {
    user: {
      isState: () => Promise.resolve(state),
      signout: () => Promise.resolve((state = 0)).then(note("signed out")),
    },
    reload: ({ href }: { href: string }) => Promise.resolve().then(note(`opened ${href}`)),
    widgets: { dialog: note("told") },
    localization: { e: (key: string) => key },
  } as unknown as Application;
  function note(what: string) {
    return () => void done.push(what);
  }
  return { app, done };
}

test.each([
  ["somebody", true, false, ["signed out", "opened authorization", "told"]],
  ["somebody, silently", true, true, ["signed out", "opened authorization"]],
  ["nobody", false, false, []],
])("two servers refuse %s", async (_, signedIn, silent, expected) => {
  const { app, done } = application(signedIn);
  await Promise.all([unathorizated(app, silent), unathorizated(app, silent)]);
  expect(done).toEqual(expected);
});
