/**
 * Whether the page asks for a phrase, a key, a PIN or a password. Other people's programs can take the focus from any field of the page, and
 * the letters with it, so none may be in the page meanwhile. Password fields count by themselves; whatever else takes a secret, or shows one
 * that is being typed, has the attribute `asks-secret`.
 */
import type { Scope } from "../../base/scope";

const ASKED = "[asks-secret], input[type='password']";

export function isSecretAsked(): boolean {
  return document.querySelector(ASKED) !== null;
}

/** Tells each change before anybody can press another key. */
export function followSecrets(scope: Scope, changed: (isAsked: boolean) => void): void {
  let before = isSecretAsked();
  const changes = new MutationObserver(() => {
    const isAsked = isSecretAsked();
    if (isAsked === before) return;
    before = isAsked;
    changed(isAsked);
  });
  const attributeFilter = ["type", "asks-secret"];
  changes.observe(document.documentElement, { childList: true, subtree: true, attributeFilter });
  scope.own(() => changes.disconnect());
}
