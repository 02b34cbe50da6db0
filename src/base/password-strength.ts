/** How hard a new password is to guess. Fields for secrets say it while somebody thinks one up. */

export type PasswordStrength = "simple" | "medium" | "strong" | "super";

const KINDS = [/[a-z]/, /[A-Z]/, /\d/, /[!@#$%^&*()_\-+=|/.,:;[\]{}]/];

/** By the number of kinds of signs in it, from none to all four. */
const SHORT = ["simple", "simple", "simple", "medium", "medium"] as const;
const USUAL = [undefined, "simple", "medium", "medium", "strong"] as const;
const LONG = ["medium", "simple", "medium", "medium", "super"] as const;

/** Nothing for an empty password, and for a few signs of which nothing can be said. */
export function passwordStrength(password: string): PasswordStrength | undefined {
  const { length } = Array.from(password);
  if (length === 0) return undefined;
  const kinds = KINDS.filter((kind) => kind.test(password)).length;
  return (length < 6 ? SHORT : length < 8 ? USUAL : LONG)[kinds];
}
