/**
 * The network's own picture host: shows the pictures and films of the seeded world and takes new pictures. It stands apart from the
 * application's own address, so that nothing a stranger uploads can act in its name.
 */
import { join } from "node:path";
import type { ProjectConfig } from "../../src/page/configuration";
import { Films } from "../films";
import { PictureStore } from "../picture-store";
import type { HostFile, Surroundings } from "../hosts";
import { CLOSED_HOST } from "../people/writing";
import { Faults } from "../proxy/faults";
import { formOf, LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly pictures: PictureHost;
  }
}

const SEEDED = join(import.meta.dirname, "../pictures");
const KEY = "5bd1c9e4a07f43c68e2f1d90b7a4c351";

export class PictureHost extends LocalServer {
  readonly faults = new Faults<"up" | `hls/${string}` | `api/v1/videos/${string}`>();
  protected override readonly allowedHeaders = "accept, content-type, range";
  readonly films = new Films();
  readonly pictures: PictureStore;
  readonly #world: Surroundings["world"];
  readonly #hosts: Surroundings["hosts"];

  constructor({ memory, world, hosts }: Surroundings) {
    super();
    this.#world = world;
    this.#hosts = hosts;
    this.pictures = new PictureStore(memory, SEEDED);
  }

  /** Address of the folder of pictures. */
  get address(): string {
    return `http://localhost:${this.port}/pictures/`;
  }

  get configuration(): ProjectConfig {
    const upload = `http://localhost:${this.port}/up`;
    return {
      pictureHosts: { own: { upload, pictures: this.address, key: KEY } },
      movedPictureHosts: { [CLOSED_HOST]: `localhost:${this.port}` },
      archiveHost: `localhost:${this.port}`,
    };
  }

  protected async answer(question: Question): Promise<Reply> {
    const { method, path } = question;
    const film = await this.films.reply(question, {
      address: `http://localhost:${this.port}/`,
      tracker: this.#hosts().tracker.address,
      video: (uuid) => this.#video(uuid),
    });
    if (film) return film;
    if (method === "GET") return this.pictures.show(path.replace(/^pictures\//, ""));
    if (path !== "up") return { status: 404 };
    const form = await formOf(question);
    if (form.get("api_key") !== KEY) return this.refuse("Wrong API key");
    const ident = this.pictures.addBase64(form.get("file"));
    return ident === undefined ? this.refuse("No picture") : { status: 200, body: { success: true, data: { ident } } };
  }

  #video(uuid: string) {
    const { records } = this.#world();
    const link = `peertube://localhost:${this.port}/${uuid}`;
    const [video, audio] = [records.video(link), records.video(`${link}/audio`)];
    return video ?? (audio && { ...audio, isAudio: true });
  }

  protected refuse(error: number | string): Reply {
    return { status: 400, body: { success: false, error } };
  }
}

export default {
  place: 1,
  open: (surroundings) => new PictureHost(surroundings),
} satisfies HostFile<"pictures">;
