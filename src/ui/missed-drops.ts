/** Browsers open a file that misses its field in place of the page, and what was written there would be out of sight or lost. */
import type { Scope } from "../base/scope";

export function catchMissedDrops(scope: Scope): void {
  for (const type of ["dragover", "drop"] as const)
    scope.listen(window, type, (event) => {
      if (holdsFiles(event) && !(event.target instanceof HTMLInputElement)) event.preventDefault();
    });
}

export function holdsFiles({ dataTransfer }: DragEvent): boolean {
  return dataTransfer?.types.includes("Files") ?? false;
}
