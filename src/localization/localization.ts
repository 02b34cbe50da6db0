import type { Translate } from "./texts";
export interface Localization {
  readonly e: Translate;
  readonly key: string;
}
