// @vitest-environment happy-dom
import { afterEach, expect, test } from "vitest";
import { Circles, lightCircles } from "./circles";

afterEach(() => document.documentElement.removeAttribute("theme"));

/** Hue and strength of each circle. */
function coloursOf(target: HTMLElement): { hue: number; alpha: number }[] {
  return [...target.children].map((circle) => {
    const [, hue, alpha] = /hsla\((\d+), \d+%, \d+%, ([\d.]+)\)/.exec(circle.getAttribute("style") ?? "") ?? [];
    return { hue: Number(hue), alpha: Number(alpha) };
  });
}

test("cool and warm circles take the place of what was there, stronger on dark themes", () => {
  const target = document.createElement("div");
  const strongest = ["", "black"].map((theme) => {
    document.documentElement.setAttribute("theme", theme);
    const alphas = Array.from({ length: 20 }, () => {
      lightCircles(target, { quantity: 10 });
      const colours = coloursOf(target);
      expect(colours.filter(({ hue }) => hue >= 175 && hue < 215)).toHaveLength(10);
      expect(colours.filter(({ hue }) => hue >= 30 && hue < 48)).toHaveLength(4);
      return colours.map(({ alpha }) => alpha);
    });
    return Math.max(...alphas.flat());
  });
  expect(strongest[0]).toBeLessThan(0.16);
  expect(strongest[1]).toBeGreaterThan(0.16);
  expect(strongest[1]).toBeLessThan(0.16 * 1.6);
});

test("the border of a ring is as wide as its hole leaves it", () => {
  const target = document.createElement("div");
  Circles({ target, quantity: 40, radius: { min: 50, max: 51 }, fillMode: "ring" });
  for (const { style } of [...target.children] as HTMLElement[]) {
    const hole = Number.parseFloat(style.width);
    expect(hole).toBeGreaterThan(0);
    expect(hole + Number.parseFloat(style.borderWidth)).toBe(50);
  }
});
