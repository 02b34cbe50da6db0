/** Nothing plays videos yet, nobody can say whether one is ready, and of linked ones only what feeds bring is known. */
import { nothing, settled } from "./answers";

export const laterVideos = {
  setArchivedVideoServers: nothing,
  ready: () => Promise.resolve(false),
  infoshares: settled,
};
