/** Links to mini-apps are asked about as all others are. */
import type { AppPreviews } from "../../platform/posts/link-previews";

export const laterAppPreviews: AppPreviews = { find: () => Promise.resolve(undefined) };
