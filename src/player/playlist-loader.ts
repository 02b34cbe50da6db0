/** Playlists come from anybody's server. One that would hold the page reaches the engine empty, and fails as any damaged one does. */
import type { HlsConfig, LoaderCallbacks, LoaderConfiguration, LoaderContext, PlaylistLoaderConstructor } from "hls.js";

/** Half a second. The playlist of a film that lasts all day stays far below. */
const MOST_WORK = 2e9;

/** The engine's work on a line grows with the square of its length. Variables make long lines of short ones, and no video server has them. */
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
