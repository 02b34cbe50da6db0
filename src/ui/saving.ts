/** Puts data on the person's device as a file: a download in browsers, a file in the folder "Download" on phones. */
import { b64toBlob, dataPart, toDataURL } from "../base/base64";
import { fkit } from "../base/file-kinds";
import { safeUrl, schemeOf } from "../base/safe-url";
import { fetchFile } from "../page/requests";
import type { PhoneFiles } from "../page/shell";

export interface SaveOptions {
  /** An address or a data URL; for xlsx, csv, pdf and txt the bare content. */
  readonly file: string;
  /** The extension. */
  readonly format?: string;
  readonly name?: string;
  /** A whole file name, in place of `name` and `format`. */
  readonly download?: string;
  /** Takes `file` as an address whatever the format. */
  readonly noA?: boolean;
}

export interface SavedFile {
  readonly name: string;
  /** Where the phone wrote it. */
  readonly url?: string;
}

/** Content of these formats comes without an address; texts are escaped, or "#" would end them. */
const CONTENT: Readonly<Record<string, (content: string) => string>> = {
  xlsx: (bytes) => `data:application/vnd.openxmlformats-officedocument.spreadsheetml.sheet;base64,${bytes}`,
  csv: (text) => `data:text/csv;charset=utf-8,${escaped(text)}`,
  pdf: (bytes) => `data:application/pdf;base64,${bytes}`,
  txt: (text) => `data:text;charset=utf-8,${escaped(text)}`,
};

/** Lets the browser download a file; false when the address is not one to follow. */
export function p_saveAs({ file, format = "", name, download, noA = false }: SaveOptions): boolean {
  const extension = format.toLowerCase();
  const content = noA ? undefined : CONTENT[extension];
  const address = content ? content(file) : file;
  if (schemeOf(address) !== "data:" && safeUrl(address, "media") === "") return false;
  const link = document.createElement("a");
  link.href = address;
  link.download = download || `${name || "unknown"}.${extension}`;
  link.target = "_blank";
  document.body.append(link);
  link.click();
  link.remove();
  return true;
}

/** Writes into the phone's own storage with `toDownloads`, else, or when that is not to be had, where every app may read. */
export async function p_saveAsOnPhone(
  files: PhoneFiles,
  data: Blob,
  name: string,
  toDownloads = false,
): Promise<SavedFile> {
  // A name from outside must not lead out of the folder
  const plain = name.replace(/[/\\]/g, "_");
  const shared = () => files.write("shared", plain, data);
  const { url } = await (toDownloads ? files.write("persistent", plain, data).catch(shared) : shared());
  files.refreshGallery?.(url);
  return { name: plain, url };
}

/** Saves a picture under a name without extension. `files` is the phone's; elsewhere the browser downloads. */
export async function saveBase64File(
  name: string,
  base64: string,
  type: string,
  files?: PhoneFiles,
): Promise<SavedFile> {
  const format = fkit.extensionBase64(base64);
  if (files) return p_saveAsOnPhone(files, b64toBlob(dataPart(base64), type), `${name}.${format}`, true);
  p_saveAs({ file: base64, format, name });
  return { name };
}

/** Fetches any file so that it can be saved. */
export async function downloadFileByUrl(url: string): Promise<{ readonly base64: string; readonly type: string }> {
  const file = await fetchFile(url);
  return { base64: await toDataURL(file), type: file.type };
}

function escaped(text: string): string {
  return encodeURI(text).replaceAll("#", "%23");
}
