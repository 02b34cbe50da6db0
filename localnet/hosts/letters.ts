/** The makers' post office: takes the letters that people write to them from the application. */
import type { ProjectConfig } from "../../src/page/configuration";
import type { HostFile } from "../hosts";
import { Faults } from "../proxy/faults";
import { formOf, LocalServer, type Question, type Reply } from "../server";

declare module "../hosts" {
  interface Hosts {
    readonly letters: PostOffice;
  }
}

const PATH = "Shop/AJAXMain.aspx";

export class PostOffice extends LocalServer {
  readonly faults = new Faults<typeof PATH>();
  /** What has come, for tests to read. */
  readonly received: Readonly<Record<string, FormDataEntryValue>>[] = [];

  get configuration(): ProjectConfig {
    return { letters: `http://localhost:${this.port}/` };
  }

  protected async answer(question: Question): Promise<Reply> {
    if (question.path !== PATH) return { status: 404 };
    const letter = Object.fromEntries(await formOf(question));
    if (letter["Action"] !== "ADDTOMAILLIST") return this.refuse("Action");
    this.received.push(letter);
    return { status: 200, body: { Answer: 1 } };
  }

  protected refuse(error: number | string): Reply {
    return { status: 400, body: { Answer: 0, Error: error } };
  }
}

export default {
  place: 5,
  open: () => new PostOffice(),
} satisfies HostFile<"letters">;
