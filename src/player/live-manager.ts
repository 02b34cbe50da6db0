/**
 * Tells when a live stream that has stopped goes on. Where the page's server has a channel for that, it can be given; until that is open, and
 * where there is none, the video's own server is asked now and then.
 */
import type { Scope } from "../base/scope";
import { STATE, type PlayableVideo } from "./video-records";

/** Opens the channel for one video; closing it is the scope's matter. */
export type LiveChannel = (
  video: Pick<PlayableVideo, "id" | "host">,
  news: { readonly opened: () => void; readonly changed: (state: number) => void },
  scope: Scope,
) => void;

const POLL = 30_000;

export class LiveManager {
  readonly #channel: LiveChannel | undefined;
  #listening: Scope | undefined;

  constructor(channel?: LiveChannel) {
    this.#channel = channel;
  }

  /** `ask` answers the present state; it may fail. */
  displayInfoAndListenForChanges(
    video: PlayableVideo,
    scope: Scope,
    { ask, onPublishedVideo }: { ask(): Promise<number>; onPublishedVideo(): void },
  ): void {
    this.stopListeningForChanges();
    const listening = (this.#listening = scope.child());
    const publish = (state: number) => {
      if (state === STATE.published && !listening.closed) onPublishedVideo();
    };
    let before: number = video.state.id;
    const changed = (state: number) => {
      if (state !== before) publish(state);
      before = state;
    };
    let isAsking = false;
    const stop = listening.interval(() => {
      if (isAsking) return;
      isAsking = true;
      void ask()
        .then(changed, () => {})
        .finally(() => (isAsking = false));
    }, POLL);
    // The channel tells of changes only: what it says needn't be compared with the state before
    this.#channel?.(video, { opened: stop, changed: publish }, listening);
  }

  stopListeningForChanges(): void {
    this.#listening?.close();
    this.#listening = undefined;
  }
}
