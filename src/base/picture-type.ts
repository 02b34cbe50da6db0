/** What a picture is, by its first bytes: servers name many wrongly, and send pages in their place. For pictures that are saved. */

/** So many first bytes tell the type. Drawings may have remarks before them. */
export const PICTURE_START = 1024;
/** Their first bytes as letters, those that differ as dots. */
const STARTS: readonly (readonly [type: string, start: string])[] = [
  ["image/png", "\u0089PNG"],
  ["image/jpeg", "\u00ff\u00d8\u00ff"],
  ["image/gif", "GIF8"],
  ["image/webp", "RIFF....WEBP"],
  ["image/avif", "....ftypavif"],
  ["image/avif", "....ftypavis"],
];
/** A remark ends at its first "-->". If it could end at any, a row of them would be tried in every way of joining them, without end. */
const DRAWING =
  /^(?:\u00ef\u00bb\u00bf)?\s*(?:<\?xml[^>]*>\s*|<!--(?:(?!-->)[^])*-->\s*|<!doctype svg[^>]*>\s*)*<svg[\s>]/i;

/** The picture's type. Nothing for what pages can't show. */
export function pictureType(bytes: Uint8Array): string | undefined {
  const letters = String.fromCharCode(...bytes.subarray(0, PICTURE_START));
  const known = STARTS.find(([, start]) => start.split("").every((sign, at) => sign === "." || letters[at] === sign));
  return known?.[0] ?? (DRAWING.test(letters) ? "image/svg+xml" : undefined);
}
