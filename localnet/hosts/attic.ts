/** The network's older video server: shows what people have brought there, but takes nothing new. One day it leaves. */
import type { ProjectConfig } from "../../src/page/configuration";
import type { HostFile, Surroundings } from "../hosts";
import { fillWithFilms } from "../video/own-films";
import { VideoHost } from "./video";

declare module "../hosts" {
  interface Hosts {
    readonly attic: Attic;
  }
}

export class Attic extends VideoHost {
  readonly #surroundings: Surroundings;
  #heir: VideoHost | undefined;

  constructor(surroundings: Surroundings) {
    super(surroundings);
    this.#surroundings = surroundings;
  }

  /** What pages have to know of video servers stands with the present one. */
  override get configuration(): ProjectConfig {
    return {};
  }

  get hasLeft(): boolean {
    return this.#heir !== undefined;
  }

  /** Somebody has made so many films: some lie here, some on the present server. */
  fill(name: string, count: number): void {
    const { hosts, world } = this.#surroundings;
    fillWithFilms(name, count, { world: world(), studios: [this.studio, hosts().video.studio] });
  }

  /** Its films go on at another server, which proxies name for them from now on. Links in posts still say where they were. */
  async leaveTo(heir: VideoHost): Promise<void> {
    this.#heir = heir;
    this.studio.leaveTo(heir.studio);
    await this.close();
  }
}

export default {
  place: 6,
  open: (surroundings) => new Attic(surroundings),
} satisfies HostFile<"attic">;
