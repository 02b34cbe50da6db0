/** Which screen an element belongs to: what is drawn into a part of another screen ends with it. */
import type { Scope } from "../base/scope";

interface Host {
  readonly scope: Scope;
  /** It is itself a part of another screen. */
  readonly isPart: boolean;
}

const hosts = new WeakMap<Element, Host>();
/** For each screen the functions that end its parts once their place has left the page. */
const lost = new WeakMap<Scope, Set<() => void>>();

/**
 * Notes which scope ends what is drawn into this element: that of a screen, or of a piece that can go before its screen
 * does, such as a card of a long list.
 */
export function noteHost(el: Element, host: Host): void {
  hosts.set(el, host);
}

/** The element is free again, unless another opening has taken it. */
export function forgetHost(el: Element, scope: Scope): void {
  if (hosts.get(el)?.scope === scope) hosts.delete(el);
}

/**
 * The scope of the screen around an element; a closed one when that screen has ended and only its markup still stands.
 * A part that is drawn into the element itself doesn't count, as it is about to be replaced.
 */
export function hostOf(element: Element): Scope | undefined {
  let ended: Scope | undefined;
  for (let above: Element | null = element; above; above = above.parentElement) {
    const host = hosts.get(above);
    if (!host || (above === element && host.isPart)) continue;
    if (!host.scope.closed) return host.scope;
    ended = host.scope;
  }
  return ended;
}

/** Calls `end` when the host has drawn itself again and the part's place has gone. */
export function notePart(host: Scope, part: Scope, place: Element, end: () => void): void {
  const ends = lost.get(host) ?? new Set();
  lost.set(host, ends);
  const look = () => {
    if (!place.isConnected) end();
  };
  ends.add(look);
  part.own(() => ends.delete(look));
}

/** Called when a screen has drawn itself again: ends the parts whose place has gone. */
export function endLostParts(host: Scope): void {
  for (const look of lost.get(host) ?? []) look();
}
