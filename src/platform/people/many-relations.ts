/** Which accounts are too well connected to load everybody they have to do with. */

export interface CountedRelations {
  readonly subscribers_count: number;
  readonly subscribes_count: number;
  readonly blockings_count: number;
}

/** With more than this an account keeps to the lists that are needed. */
const MANY = 2000;

export function hasManyRelations(profile: CountedRelations): boolean {
  return profile.subscribers_count + profile.subscribes_count + profile.blockings_count >= MANY;
}
