/**
 * Posts that the person may like, chosen on this device alone. Feeds mix them in and menus ask why one is there, so this small part
 * belongs to the start; `recommendation-planner.ts` does the work, and comes once the page has nothing better to do.
 */
import { CodedError } from "../../base/coded-error";
import type { Application } from "../../frame/application";
import type { pShare } from "../../payloads/shown-post";
import type { Clearing } from "../session/clearing";
import type { RecommendationPlanner, RecommendationTask } from "./recommendation-planner";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly recommendations: Recommendations;
  }
}

/** Why a post was recommended. */
export interface RecommendationInfo {
  readonly key: "tags";
  readonly info: {
    readonly lang: string;
    /** What was looked for. */
    readonly tags: readonly string[];
    /** Id of the search that has found it. */
    readonly task: string;
  };
}

export class Recommendations {
  readonly #app: Application;
  /** Missing until its code is loaded. Until then nothing is recommended, so that no feed waits for it. */
  #planner: RecommendationPlanner | undefined;
  /** By the posts' ids. */
  readonly sharesinfo = new Map<string, RecommendationInfo>();

  constructor(app: Application) {
    this.#app = app;
  }

  /** Begins anew for whoever is signed in. */
  async init(): Promise<void> {
    const code = import("./recommendation-planner").catch((cause: unknown) => {
      throw new CodedError("notloaded", { cause });
    });
    const { RecommendationPlanner: Planner } = await code;
    this.#planner ??= new Planner(this.#app, this.sharesinfo);
    await this.#planner.init();
  }

  destroy(): void {
    this.#planner?.destroy();
  }

  clear(level: Clearing): void {
    if (level === "fast" || level === "full") this.destroy();
  }

  /** At most so many posts that the person may like, each only once; 0 asks for one. */
  async getshares(count: number): Promise<readonly pShare[]> {
    return this.#planner?.getshares(count) ?? [];
  }

  /** Earlier searches, the newest first. */
  async getcompleted(type: RecommendationTask["type"]): Promise<readonly RecommendationTask[]> {
    return this.#planner?.getcompleted(type) ?? [];
  }

  /** What the person likes has changed: plans soon, once for many calls. */
  scheduler(): void {
    this.#planner?.scheduler();
  }

  /** The person has given a post the most stars. */
  successRecommendation(post: Pick<pShare, "txid">): void {
    this.#planner?.successRecommendation(post);
  }
}
