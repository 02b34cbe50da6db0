/** Words that only this page has, because the device has no room for them. As long as there are some, the browser asks before the page goes. */
const places = new Map<string, unknown>();

const ask = (event: Event) => event.preventDefault();

/** `place` names what was to be kept, `by` who has written it. */
export function noteKept(place: string, isKept: boolean, by?: unknown): void {
  if (isKept) places.delete(place);
  else places.set(place, by);
  if (places.size > 0) addEventListener("beforeunload", ask);
  else removeEventListener("beforeunload", ask);
}

export function isUnkept(place: string): boolean {
  return places.has(place);
}

/** Whether the words at this place are unkept, and this writer was the last who wrote there. */
export function isUnkeptBy(place: string, writer: unknown): boolean {
  return places.has(place) && places.get(place) === writer;
}
