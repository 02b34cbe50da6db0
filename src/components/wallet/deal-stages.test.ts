import { expect, test } from "vitest";
import { stagesOf } from "./deal-stages";

test.each([
  ["AWAITINGFUNDS", 45, ["AWAITINGFUNDS active 0.75"]],
  ["AWAITINGFUNDS", 0, ["AWAITINGFUNDS active 0.99"]],
  ["EXPIREDAWAITINGFUNDS", 0, ["EXPIREDAWAITINGFUNDS ended 1"]],
  [
    "CONFIRMATIONS1",
    5,
    ["CONFIRMATIONS0 ended 1", "CONFIRMATIONS1 active 0.5", "CONFIRMATIONS2 ahead 0", "CONFIRMATIONS3 ahead 0"],
  ],
  ["SOMETHINGNEW", 5, ["CONFIRMATIONS0 ended 1", "CONFIRMATIONS1 ended 1"]],
])("%s with %d minutes left", (Status, MinutesLeft, stages) => {
  const found = stagesOf({ Status, MinutesLeft }).map(({ id, state, done }) => `${id} ${state} ${done}`);
  expect(found.slice(0, stages.length)).toEqual(stages);
});
