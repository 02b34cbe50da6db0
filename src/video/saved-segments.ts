/** The pieces of videos that are saved on the desktop's disk, in the form in which players take them: for other viewers of the same videos. */
import type { PlatformSdk } from "../frame/services";
import type { Segment, SegmentsStorage } from "../player/segment-store";

export class SavedSegments implements SegmentsStorage {
  readonly #saved: PlatformSdk["localshares"];

  constructor(saved: PlatformSdk["localshares"]) {
    this.#saved = saved;
  }

  async getSegmentsMap(masterSwarmId: string): Promise<ReadonlyMap<string, { readonly segment: Segment }>> {
    const film = await this.#saved.getByMasterSwarmId(masterSwarmId);
    return new Map(Object.entries(film?.segments ?? {}));
  }

  /** Nothing also for one that can't be read any more. */
  async getSegment(id: string, masterSwarmId: string): Promise<Segment | undefined> {
    const film = await this.#saved.getByMasterSwarmId(masterSwarmId);
    const segment = film?.segments[id]?.segment;
    if (!film || !segment?.range) return undefined;
    const bytes = await this.#saved.getSegment(film.dir, `${segment.range.replace("bytes=", "fragment_")}.mp4`);
    // Copied, as the bytes may be a part of a larger buffer
    return bytes && { ...segment, data: bytes.slice().buffer };
  }

  /** Only people decide what is saved. */
  async storeSegment(): Promise<void> {}
  async clean(): Promise<boolean> {
    return false;
  }
  async destroy(): Promise<void> {}
}
