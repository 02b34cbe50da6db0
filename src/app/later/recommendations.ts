import type { RecommendationsService } from "../../frame/services";
import { settled } from "./answers";

export const laterRecommendations: RecommendationsService = {
  init: settled,
  getshares: () => Promise.resolve([]),
  sharesinfo: new Map(),
};
