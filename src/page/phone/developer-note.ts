/** Lines for developers who have a phone on their cable. */
export function developerNote(subject: string, ...details: readonly unknown[]): void {
  // oxlint-disable-next-line no-console
  console.debug(subject, ...details);
}
