// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { RunningFigures } from "./running-figures";

test("what somebody writes while the figures run is in the next drawing", () => {
  let written = "1000";
  const drawn: string[] = [];
  const figures = new RunningFigures(
    { now: 0 },
    () => 1,
    () => drawn.push(written),
  );
  figures.run();
  written = "2000";
  figures.run();
  expect(drawn).toEqual(["1000", "2000"]);
  figures.stop();
});
