/**
 * Screens beside which nobody is invited to the applications: the downloads themselves, and signing up, whose button lies on a phone where the
 * invitation stands.
 */
import type { Scope } from "../base/scope";
import "./kit/uninvited.css";

/** On the root element while one of them is open. */
const HERE = "uninvited";
let open = 0;

export function keepInvitationAway(scope: Scope): void {
  const { classList } = document.documentElement;
  open += 1;
  classList.add(HERE);
  scope.own(() => {
    open -= 1;
    if (open === 0) classList.remove(HERE);
  });
}
