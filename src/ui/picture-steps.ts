/** What a picture field knows of each of its pictures. */
import type { TakenPicture } from "./picture-worker";

/** Posts and comments take no more. */
export const MOST = 10;

export interface FieldPicture {
  readonly id: number;
  /** That of the file. */
  readonly name: string;
  /** What its small frame shows; the empty text until there is something. */
  readonly preview: string;
  readonly step: Step;
}

/** A picture's way: chosen, made small, on its way to a host, there. */
export type Step =
  // `wasJpeg`: before the editor had it
  | { readonly is: "new"; readonly file: Blob | string; readonly isChosen: boolean; readonly wasJpeg?: boolean }
  | { readonly is: "made"; readonly taken: TakenPicture }
  | { readonly is: "sending"; readonly taken: TakenPicture; readonly done?: number }
  | { readonly is: "failed"; readonly taken: TakenPicture }
  | { readonly is: "there"; readonly address: string; readonly taken?: TakenPicture };

/** The picture itself, as long as the field has it. */
export function takenOf(step: Step | undefined): TakenPicture | undefined {
  return step && "taken" in step ? step.taken : undefined;
}

/** A picture as payloads hold it; nothing while one from the device is being made small. */
export function valueOf(step: Step): readonly string[] {
  // What a draft has kept must not be missing from it for a moment
  if (step.is === "new") return typeof step.file === "string" && !step.isChosen ? [step.file] : [];
  return [step.is === "there" ? step.address : step.taken.data];
}
