import { expect, test } from "vitest";
import type { ArticleBlock } from "../../payloads/article-document";
import { Steps, type Act } from "./steps";

const part = (text: string): ArticleBlock => ({ type: "paragraph", data: { text } });
const key = (place: number, letters = 0): Act => ({ caret: { place, letters } });

test("what is typed at one go is one step, and all that follows from one key, too", () => {
  const [one, two] = [part("one"), part("two")];
  const steps = new Steps([one, two]);
  // Joining changes one part first, and takes the other away later
  const join = key(1);
  const joined = part("onetwo");
  steps.note([joined, two], join, 0);
  steps.note([joined], join, 5000);
  const typed = [part("onetwo!"), part("onetwo!!")];
  steps.note([typed[0]!], key(0, 6), 10_000);
  steps.note([typed[1]!], key(0, 7), 10_500);
  const late = part("onetwo!!?");
  steps.note([late], key(0, 8), 12_000);

  expect(steps.back(undefined)?.blocks).toEqual([typed[1]]);
  expect(steps.back(undefined)).toEqual({ blocks: [joined], caret: { place: 0, letters: 6 } });
  expect(steps.back(undefined)).toEqual({ blocks: [one, two], caret: { place: 1, letters: 0 } });
  expect(steps.back(undefined)).toBeUndefined();
  expect(steps.forth(undefined)?.blocks).toEqual([joined]);
  // From here on it goes another way
  steps.note([one], key(0), 20_000);
  expect(steps.forth(undefined)).toBeUndefined();
  expect(steps.back(undefined)?.blocks).toEqual([joined]);
});
