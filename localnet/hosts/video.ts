/** A video server of the network. Authors have accounts of their own (`studio`); pictures come through one that everybody shares. */
import { randomBytes } from "node:crypto";
import { join } from "node:path";
import type { ProjectConfig } from "../../src/page/configuration";
import { PictureStore } from "../picture-store";
import { Films, STREAMS } from "../films";
import type { HostFile, Surroundings } from "../hosts";
import { Faults } from "../proxy/faults";
import { formOf, LocalServer, type Question, type Reply } from "../server";
import { CLIENT } from "../video/accounts";
import { Studio } from "../video/studio";

declare module "../hosts" {
  interface Hosts {
    readonly video: VideoHost;
  }
}

const ACCOUNT = { username: "pictures", password: "everybody's" };

type Call = `api/v1/${string}`;

export class VideoHost extends LocalServer {
  readonly faults = new Faults<Call>();
  protected override readonly allowedHeaders =
    "accept, authorization, content-type, content-range, range, x-upload-content-length, x-upload-content-type";
  readonly films = new Films();
  readonly studio: Studio;
  readonly #hosts: Surroundings["hosts"];
  readonly #pictures: PictureStore;
  readonly #tokens = new Set<string>();

  constructor({ world, memory, hosts }: Surroundings) {
    super();
    this.#hosts = hosts;
    this.#pictures = new PictureStore(memory, join(import.meta.dirname, "../pictures"));
    this.studio = new Studio(world, () => this.host, this.#pictures, memory && `${memory}.json`);
  }

  get configuration(): ProjectConfig {
    const presentation = { id: "harbour", source: "peertube", server: `http://film.localhost:${this.port}` } as const;
    return { peertubeCreds: ACCOUNT, videoServers: `http://${this.host}/servers.json`, presentation };
  }

  /** How proxies name it. */
  get host(): string {
    return `localhost:${this.port}`;
  }

  protected async answer(question: Question): Promise<Reply> {
    const { method, path, headers } = question;
    const reply = (await this.studio.answer(question)) ?? (await this.#film(question)) ?? this.studio.show(question);
    if (reply) return reply;
    switch (`${method} ${path}`) {
      case "GET api/v1/oauth-clients/local":
        return { status: 200, body: CLIENT };
      case "POST api/v1/users/token": {
        const form = await formOf(question);
        const wanted = Object.entries({ grant_type: "password", ...ACCOUNT, ...CLIENT });
        if (wanted.some(([name, value]) => form.get(name) !== value)) return this.refuse("invalid_grant");
        const token = randomBytes(20).toString("hex");
        this.#tokens.add(token);
        return { status: 200, body: { token_type: "Bearer", access_token: token, expires_in: 86_400 } };
      }
      case "POST api/v1/images/upload": {
        if (!this.#tokens.has(headers.authorization?.replace("Bearer ", "") ?? "")) return { status: 401 };
        const file = (await formOf(question)).get("imagefile");
        const name = file instanceof Blob && this.#pictures.add(Buffer.from(await file.arrayBuffer()));
        if (!name) return this.refuse("No picture");
        return { status: 200, body: { status: "success", url: `http://${this.host}/images/${name}` } };
      }
      // The public list of all servers
      case "GET servers.json": {
        const { attic, pictures } = this.#hosts();
        const server = (host: string, upload: boolean, old = false) => ({
          list: [{ host, ip: "127.0.0.1", online: true, upload, old }],
        });
        const older = !attic.hasLeft && { older: server(attic.host, false) };
        // The films of the seeded world lie there
        const seeded = server(`localhost:${pictures.port}`, false, true);
        return { status: 200, body: { swarms: { local: server(this.host, true), ...older, seeded }, archive: {} } };
      }
      // Whoever presents a film elsewhere puts this page into a frame
      case "GET videos/embed/harbour/":
        return { status: 200, body: '<!doctype html><title>Film</title><body style="background: #0d0f14">' };
      case "GET api/v1/server/stats":
        return { status: 200, body: { totalVideos: this.studio.videos.length } };
      case "GET api/v1/videos":
        return { status: 200, body: { data: this.studio.videos.map(({ record }) => record).toReversed() } };
      default:
        return this.#pictures.show(path.replace(/^images\//, ""));
    }
  }

  /** What is ready plays. Everything else about a video the studio tells. */
  async #film(question: Question): Promise<Reply | undefined> {
    const ready = (uuid?: string) => {
      const video = this.studio.videos.find(({ record }) => record.uuid === uuid && (record.state?.id ?? 1) === 1);
      return video && { ...video.record, id: video.id };
    };
    const [, uuid] = /^api\/v1\/videos\/([\w-]{36})$/.exec(question.path) ?? [];
    const isPlayed = question.method === "GET" && (question.path.startsWith(STREAMS) || ready(uuid));
    return isPlayed
      ? this.films.reply(question, {
          address: `http://${this.host}/`,
          tracker: this.#hosts().tracker.address,
          video: ready,
        })
      : undefined;
  }

  protected refuse(error: number | string): Reply {
    return { status: 400, body: { status: 400, error } };
  }
}

export default {
  place: 3,
  open: (surroundings) => new VideoHost(surroundings),
} satisfies HostFile<"video">;
