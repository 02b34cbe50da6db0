/**
 * Words that no name may hold. Names are reduced to the letters a to z before they are compared, so a word is found across two names
 * as well: "slut" stands in Klaus Lutz and "porn" in Siriporn. Only words that no ordinary name brings together may stand here.
 */
export const forbiddenWords: readonly string[] = [
  "adolfhitler",
  "blyadstvo",
  "cocksuck",
  "faggot",
  "fuck",
  "heilhitler",
  "mudozvon",
  "nigger",
  "pedophil",
  "pidoras",
  "pizdabol",
  "pizdec",
  "pornograph",
  "shlyuha",
  "sukablyat",
];
