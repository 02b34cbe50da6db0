/** A finger that rests on an element: the phone's way to ask what else can be done with it. */
import type { Scope } from "../base/scope";

const REST = 500;
const TREMBLING = 10;
const passive = { passive: true };

export function longtap(element: HTMLElement, action: () => void, scope: Scope): void {
  let resting = scope.child();
  let tapped = false;
  scope.listen(
    element,
    "touchstart",
    ({ touches: [touch, another] }) => {
      resting.close();
      tapped = false;
      if (!touch || another) return;
      resting = scope.child();
      resting.timeout(() => {
        tapped = true;
        action();
      }, REST);
      const stay = ({ touches: [now] }: TouchEvent) => {
        if (now && Math.hypot(now.clientX - touch.clientX, now.clientY - touch.clientY) > TREMBLING) resting.close();
      };
      resting.listen(element, "touchmove", stay, passive);
      // The system has a menu of its own for pictures
      resting.listen(element, "contextmenu", (event) => event.preventDefault());
    },
    passive,
  );
  const lift = (event: TouchEvent) => {
    resting.close();
    // Else the lifted finger clicks
    if (tapped && event.cancelable) event.preventDefault();
  };
  scope.listen(element, "touchend", lift);
  scope.listen(element, "touchcancel", lift);
  element.style.setProperty("-webkit-touch-callout", "none");
}
