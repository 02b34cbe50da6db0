/** The screens that the frame shows. It has no code of any other. */
import type { ScreenModule } from "../../../frame/module";

const FILES = import.meta.glob<{ default: ScreenModule }>(
  "../../../components/{channel,collection,comments,imagegallery,post,transactionview}/index.ts",
);

/** By the paths that the table of all screens knows. */
export const screenFiles: typeof FILES = Object.fromEntries(
  Object.entries(FILES).map(([path, load]) => [path.replace("../../../", "../"), load]),
);
