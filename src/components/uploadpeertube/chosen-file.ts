/** Whether a chosen file can be uploaded, and as what. */
import { isVideoFormatMatroska } from "../../base/file-kinds";
import { PageFile } from "../../base/page-file";
import type { LabelKey } from "../../localization/texts";

export interface Chosen {
  readonly file: File;
  readonly isAudio: boolean;
}

const MOST = 4 * 1024 ** 3;
const MATROSKA = "video/x-matroska";

/** Answers the file, or what is wrong with it. */
export async function checked(file: File | undefined): Promise<Chosen | LabelKey> {
  if (!file) return "videoSelectError";
  const isVideo = file.type.includes("video");
  const isAudio = file.type.includes("audio");
  if (file.size > MOST) return "videoSizeError";
  if (isVideo || isAudio) return { file, isAudio: !isVideo };
  // Some systems don't say what kind of file this is
  if (file.type !== "" || !(await isVideoFormatMatroska(file))) return "videoFormatError";
  const { name, lastModified } = file;
  return { file: new PageFile([file], name, { type: MATROSKA, lastModified }), isAudio: false };
}
