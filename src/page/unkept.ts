/** Words that only this page has, because the device has no room for them. As long as there are some, the browser asks before the page goes. */
const places = new Set<string>();

const ask = (event: Event) => event.preventDefault();

/** `place` names what was to be kept. */
export function noteKept(place: string, isKept: boolean): void {
  if (isKept) places.delete(place);
  else places.add(place);
  if (places.size > 0) addEventListener("beforeunload", ask);
  else removeEventListener("beforeunload", ask);
}

export function isUnkept(place: string): boolean {
  return places.has(place);
}
