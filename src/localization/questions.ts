/** What questions and answers consist of. */
import type { SafeHtml } from "../base/safe-html";

export interface QuestionGroup {
  readonly id: string;
  readonly name: string;
  readonly group: readonly Question[];
}

export interface Question {
  readonly id: string;
  readonly q: string;
  readonly a: SafeHtml;
}
