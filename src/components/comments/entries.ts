/** What stands in a thread's list, one below the other: comments, fields for answers, and ways to more. */
export type ThreadEntry =
  | {
      readonly kind: "comment";
      readonly key: string;
      /** The first comment of its thread; the empty text for that one itself. */
      readonly parent: string;
    }
  | { readonly kind: "answer"; readonly key: string; readonly parent: string }
  | { readonly kind: "more" | "loading" | "failed"; readonly key: string; readonly parent: string };

export const keyOf = ({ key }: ThreadEntry): string => key;
