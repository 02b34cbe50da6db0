/** Colours of the styles for a canvas, which knows no variables. */

export interface Ink {
  /** `share` is how much of the ground the colour covers. */
  readonly of: (color: string, share?: number) => string;
  /** The theme has changed. */
  forget(): void;
}

/** Reads the colours as they are in this element. */
export function inkIn(el: Element): Ink {
  const known = new Map<string, string>();
  const probe = document.createElement("span");
  probe.hidden = true;
  return {
    of(color, share = 1) {
      const wanted = share === 1 ? color : `color-mix(in srgb, ${color} ${share * 100}%, transparent)`;
      let found = known.get(wanted);
      if (found === undefined) {
        el.append(probe);
        probe.style.color = "";
        probe.style.color = wanted;
        found = getComputedStyle(probe).color;
        probe.remove();
        known.set(wanted, found);
      }
      return found;
    },
    forget: () => known.clear(),
  };
}
