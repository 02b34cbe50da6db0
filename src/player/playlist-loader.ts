/**
 * Playlists come from anybody's server. One that would keep the engine busy for long, and the page with it, is replaced
 * by an empty one: that fails as any damaged playlist does.
 */
import type { HlsConfig, LoaderCallbacks, LoaderConfiguration, LoaderContext, PlaylistLoaderConstructor } from "hls.js";

/** Takes half a second. The playlist of a film that lasts all day stays far below. */
const MOST_WORK = 2e9;

/**
 * The engine's work on a line grows with the square of its length. Variables (`#EXT-X-DEFINE`) could make long lines of
 * short ones. No video server uses them, so they are refused.
 */
function isBearable(playlist: string): boolean {
  const work = playlist.split("\n").reduce((sum, { length }) => sum + length ** 2, 0);
  return work <= MOST_WORK && !playlist.includes("#EXT-X-DEFINE");
}

export function playlistLoader(Loader: HlsConfig["loader"]): PlaylistLoaderConstructor {
  return class extends Loader {
    override load(context: LoaderContext, config: LoaderConfiguration, calls: LoaderCallbacks<LoaderContext>): void {
      super.load(context, config, {
        ...calls,
        onSuccess: (answer, ...rest) => {
          const isRefused = typeof answer.data === "string" && !isBearable(answer.data);
          calls.onSuccess(isRefused ? { ...answer, data: "" } : answer, ...rest);
        },
      });
    }
  } as PlaylistLoaderConstructor;
}
