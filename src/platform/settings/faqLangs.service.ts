/** Questions and answers in the reader's language, in groups. Their texts come when somebody wants to read them. */
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import type { LanguageKey } from "../../localization/choice";
import { openDocument } from "../../localization/documents";
import type { QuestionGroup } from "../../localization/questions";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly faqLangs: OnDemand<Questions>;
  }
}

/** How coins are bought. Other pages show it too, as far as its seventh step. */
const BUYING = "buy-zelt";
const MOST = 7;

export default class Questions {
  readonly #app: Pick<Application, "localization" | "meta">;

  constructor(app: Pick<Application, "localization" | "meta">) {
    this.#app = app;
  }

  /** Answers no groups when their texts can't be loaded. */
  async get(language = this.#app.localization.key): Promise<readonly QuestionGroup[]> {
    const { localization, meta } = this.#app;
    const reader = { key: language, e: localization.e };
    const document = await openDocument("questions", reader, meta).catch(() => undefined);
    return document?.groups ?? [];
  }

  async buying(language?: LanguageKey): Promise<readonly QuestionGroup[]> {
    const groups = await this.get(language);
    return groups.filter(({ id }) => id === BUYING).map((one) => ({ ...one, group: one.group.slice(0, MOST) }));
  }
}
