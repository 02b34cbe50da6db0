import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Scope } from "../base/scope";
import type { Player } from "../page/playing-video";
import { FilmCompany } from "./film-company";

let now: { player: Player | undefined; mayMeet: boolean };
let changed: Map<string, (player: Player | undefined) => void>;
let company: FilmCompany;

beforeEach(() => {
  vi.useFakeTimers();
  now = { player: undefined, mayMeet: true };
  changed = new Map();
  const playing = {
    changed,
    get player() {
      return now.player;
    },
  };
  company = new FilmCompany({ playing, now: () => performance.now(), mayMeet: () => now.mayMeet });
});
afterEach(() => vi.useRealTimers());

function open(film: string, bySelf = false) {
  const life = new Scope();
  const member = {
    film,
    isResting: false,
    hasCompany: false,
    usePeers: (isWanted: boolean) => void (member.hasCompany = isWanted),
  };
  company.for(bySelf).join(member, life);
  return { member, life };
}

function play(film: string | undefined): void {
  now.player = film === undefined ? undefined : { film, playing: true, pause: () => {} };
  changed.get("film company")?.(now.player);
}

test("only the film that plays or has played last has company, until it rests", () => {
  const [one, other] = [open("one"), open("other")];
  expect(one.member.hasCompany).toBe(false);
  play("one");
  expect([one.member.hasCompany, other.member.hasCompany]).toEqual([true, false]);
  play(undefined);
  vi.advanceTimersByTime(60_000);
  expect(one.member.hasCompany).toBe(true);
  play("other");
  expect([one.member.hasCompany, other.member.hasCompany]).toEqual([false, true]);
  // Another site's film
  play("");
  expect(other.member.hasCompany).toBe(false);
  play("one");
  one.member.isResting = true;
  vi.advanceTimersByTime(1000);
  expect(one.member.hasCompany).toBe(false);
  one.member.isResting = false;
  vi.advanceTimersByTime(1000);
  expect(one.member.hasCompany).toBe(true);
  // After a repair, and where its post is opened
  const again = open("one");
  expect([one.member.hasCompany, again.member.hasCompany]).toEqual([false, true]);
  again.life.close();
  vi.advanceTimersByTime(1000);
  expect([one.member.hasCompany, again.member.hasCompany]).toEqual([true, false]);
  one.life.close();
  other.life.close();
  expect(vi.getTimerCount()).toBe(0);
});

test("nobody hears of a film that was only scrolled past, nor of any that the person keeps to themselves", () => {
  const { member } = open("by itself", true);
  play("by itself");
  vi.advanceTimersByTime(4000);
  play(undefined);
  vi.advanceTimersByTime(60_000);
  expect(member.hasCompany).toBe(false);
  play("by itself");
  vi.advanceTimersByTime(4000);
  expect(member.hasCompany).toBe(false);
  vi.advanceTimersByTime(1500);
  expect(member.hasCompany).toBe(true);
  now.mayMeet = false;
  vi.advanceTimersByTime(500);
  expect(member.hasCompany).toBe(false);
  play(undefined);
  play("by itself");
  vi.advanceTimersByTime(60_000);
  expect(member.hasCompany).toBe(false);
});
