/** What acts and shown records know of their surroundings. The start fills it in; without it they are only a little less strict. */
export const surroundings = {
  test: false,
  /** The signed-in person. */
  address: (): string => "",
  /** Whether the signed-in person may have the product's name in their own. */
  mayUseReservedNames: (): boolean => false,
  /** How many topics have all their tags in the list, and how many more than two may have. */
  completedTopics: (_tags: readonly string[]): number => 0,
  preferredTopics: 0,
  /** The network's own hosts of pictures. */
  pictureDomains: [] as readonly string[],
};
