/** The screens that the frame shows. It has no code of any other. */
import type { ScreenModule } from "../../../frame/module";

export const screenFiles = import.meta.glob<{ default: ScreenModule }>([
  "../../../components/{channel,collection,comments,imagegallery,post,transactionview}/index.ts",
]);
