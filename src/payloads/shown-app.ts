/** A mini-app's registration as screens show it. */
import type { RecordOf } from "./payload";
import { parsed, record, text, texts } from "./reading";
import type { ModFlag, UpvoteShare } from "./scores";
import { flag, Shown, stars } from "./shown";

export class pMiniapp extends Shown {
  readonly type = "miniapp";
  id: string | null = null;
  /** Id of the registration; scores and complaints name it. */
  hash = "";
  /** The author's. */
  address = "";
  name = "";
  /** The host that it runs on, and the one where its author works on it. */
  scope = "";
  tscope = "";
  description = "";
  tags: readonly string[] = [];
  /** The signed-in person's stars. */
  myVal: number | undefined;

  static from(from: RecordOf): pMiniapp {
    const app = new pMiniapp();
    app._import(from);
    return app;
  }

  /** Nodes give it in short names, with most of it in a JSON text. */
  _import(from: RecordOf): void {
    const { s1, s2, p } = from;
    const { s1: about, s2: id } = record(p);
    const { n, s, ts, d, t } = record(parsed(about));
    const own = about ? { name: n, scope: s, tscope: ts, description: d, tags: t } : from;
    this.id = text(id) || text(from["id"]) || null;
    this.hash = text(s2) || text(from["hash"]);
    this.address = text(s1) || text(from["address"]);
    for (const name of ["name", "scope", "tscope", "description"] as const) this[name] = text(own[name]);
    this.tags = texts(own["tags"]);
  }

  export(): RecordOf {
    const { name, scope, tscope, hash, id, address, description, tags } = this;
    return { name, scope, tscope, hash, id, address, description, tags: [...tags] };
  }

  modFlag(reason: string | number): Promise<ModFlag> {
    return flag(this.hash, this.address, reason);
  }

  /** The payload that gives the app stars; nothing when the person has given some already. */
  async upvote(value: number): Promise<UpvoteShare | null> {
    return this.myVal ? null : stars(this.hash, this.address, value);
  }
}
