/** A video server of the network. So far it takes only pictures, which it does for everybody through one shared account. */
import { randomBytes } from "node:crypto";
import type { ProjectConfig } from "../../src/page/configuration";
import { PictureStore } from "../picture-store";
import type { HostFile } from "../hosts";
import { Faults } from "../proxy/faults";
import { formOf, LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly video: VideoHost;
  }
}

const ACCOUNT = { username: "pictures", password: "everybody's" };
const CLIENT = { client_id: "local-client", client_secret: "local-secret" };

type Call = "api/v1/oauth-clients/local" | "api/v1/users/token" | "api/v1/images/upload";

export class VideoHost extends LocalServer {
  readonly faults = new Faults<Call>();
  readonly configuration: ProjectConfig = { peertubeCreds: ACCOUNT };
  protected override readonly allowedHeaders = "accept, authorization, content-type";
  readonly #pictures: PictureStore;
  readonly #tokens = new Set<string>();

  constructor(memory?: string) {
    super();
    this.#pictures = new PictureStore(memory);
  }

  /** How proxies name it. */
  get host(): string {
    return `localhost:${this.port}`;
  }

  protected async answer(question: Question): Promise<Reply> {
    const { method, path, headers } = question;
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
      default:
        return this.#pictures.show(path.replace(/^images\//, ""));
    }
  }

  protected refuse(error: number | string): Reply {
    return { status: 400, body: { status: 400, error } };
  }
}

export default {
  place: 3,
  open: ({ memory }) => new VideoHost(memory),
} satisfies HostFile<"video">;
