/** What kind a file is: by its name, the type in its data URL or its first bytes. */

const extensions: Readonly<Record<string, string>> = {
  "image/png": "png",
  "image/jpeg": "jpg",
  "image/jpg": "jpg",
  "image/gif": "gif",
  "image/webp": "webp",
  "image/jfif": "jfif",
};

export const fkit = {
  /** The pictures that we take, by type. */
  extensions,

  /** The extension for a picture's data URL; the empty text for other kinds. */
  extensionBase64(base64: string | null | undefined): string {
    const type = base64?.split(";", 1)[0]?.replace("data:", "") ?? "";
    return Object.hasOwn(extensions, type) ? (extensions[type] ?? "") : "";
  },

  getExtension(file: Pick<File, "name">): string {
    return file.name.slice(file.name.lastIndexOf(".") + 1).toLowerCase();
  },

  getName(file: Pick<File, "name">): string {
    return file.name.slice(0, Math.max(file.name.lastIndexOf("."), 0));
  },

  /** An empty list allows everything. */
  checkExtension(file: Pick<File, "name">, allowed: readonly string[] = []): boolean {
    return allowed.length === 0 || allowed.includes(fkit.getExtension(file));
  },
};

/** Reads only as many bytes as it compares: files can be videos of several gigabytes. */
export async function checkMagicBytes(file: Blob, magic: readonly number[]): Promise<boolean> {
  const start = new Uint8Array(await file.slice(0, magic.length).arrayBuffer());
  return start.length === magic.length && magic.every((byte, index) => start[index] === byte);
}

/** Matroska and WebM. */
export function isVideoFormatMatroska(videoFile: Blob): Promise<boolean> {
  return checkMagicBytes(videoFile, [0x1a, 0x45, 0xdf, 0xa3]);
}
