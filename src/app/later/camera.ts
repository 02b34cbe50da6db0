/** There is no screen for the phone's camera yet. */
import type { PlatformUi } from "../../frame/services";
import { missing } from "./answers";

export const laterCamera: Pick<PlatformUi, "uploadImage"> = { uploadImage: missing };
