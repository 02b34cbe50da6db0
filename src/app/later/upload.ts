/** Where pictures are uploaded. */
import type { Upload } from "../../payloads/payload";
import { missing } from "./answers";

export const laterUpload: Upload = missing;
