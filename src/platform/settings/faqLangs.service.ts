/** Questions and answers in the reader's language, in groups. Their texts come when somebody wants to read them. */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { openDocument } from "../../localization/documents";
import type { QuestionGroup } from "../../localization/questions";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly faqLangs: OnDemand<Questions>;
  }
}

export default class Questions {
  readonly #app: Pick<Application, "localization" | "meta">;

  constructor(app: Pick<Application, "localization" | "meta">) {
    this.#app = app;
  }

  /** No groups when they don't come. */
  async get(): Promise<readonly QuestionGroup[]> {
    const { localization, meta } = this.#app;
    const document = await openDocument("questions", localization, meta).catch(() => undefined);
    return document?.groups ?? [];
  }
}
