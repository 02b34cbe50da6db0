/** A picture host that doesn't belong to the network. The application turns to it when no other takes a picture. */
import type { ProjectConfig } from "../../src/page/configuration";
import { PictureStore } from "../picture-store";
import type { HostFile } from "../hosts";
import { Faults } from "../proxy/faults";
import { formOf, LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly gallery: GalleryHost;
  }
}

const CLIENT = "c0ffee1234567ab";

export class GalleryHost extends LocalServer {
  readonly faults = new Faults<"3/image">();
  protected override readonly allowedHeaders = "accept, authorization, content-type";
  readonly #pictures: PictureStore;

  constructor(memory?: string) {
    super();
    this.#pictures = new PictureStore(memory);
  }

  get configuration(): ProjectConfig {
    return { pictureHosts: { other: { api: `http://localhost:${this.port}/3/`, clientId: CLIENT } } };
  }

  protected async answer(question: Question): Promise<Reply> {
    const { method, path, headers } = question;
    if (method === "GET") return this.#pictures.show(path);
    if (path !== "3/image") return { status: 404 };
    // People may bring an account of their own
    if (headers.authorization !== `Client-ID ${CLIENT}` && !headers.authorization?.startsWith("Bearer "))
      return this.refuse("Authentication required");
    const name = this.#pictures.addBase64((await formOf(question)).get("image"));
    if (name === undefined) return this.refuse("No picture");
    return {
      status: 200,
      body: { success: true, status: 200, data: { link: `http://localhost:${this.port}/${name}` } },
    };
  }

  protected refuse(error: number | string): Reply {
    return { status: 400, body: { success: false, status: 400, data: { error } } };
  }
}

export default {
  place: 4,
  open: ({ memory }) => new GalleryHost(memory),
} satisfies HostFile<"gallery">;
