/**
 * What each app may do. Decisions that last are kept for the account that is signed in; what could cost something is asked for with every
 * use. The request window and an app's own settings change them.
 */
import { CodedError } from "../base/coded-error";
import type { Application } from "../frame/application";
import type { Permission } from "./action";
import type { AppFrame } from "./frames";
import type { AppsHere, Decided, Decision, InstalledApp, Shown } from "./host-contract";
import { isDecided, permissions } from "./permissions-table";
import type { Agreed, PermissionQuestion, Questions } from "./questions";

interface Request {
  /** The frame that asks; without one the person does, in the app's settings. */
  readonly frame?: AppFrame;
  readonly shown?: Shown | undefined;
  readonly noonce?: true;
  /** No action of ours needs it now: the app wants it for itself. */
  readonly isBeforehand?: true;
}

/** What a permission is called in a frame's attribute `allow`. */
const FEATURES: ReadonlyMap<string, string> = new Map([
  ["mobilecamera", "camera"],
  ["geolocation", "geolocation"],
  ["notifications", "notifications"],
  ["microphone", "microphone"],
]);
/** Without a question apps only get photos out of our own camera screen. With one their frame can film by itself, and that has to be said. */
const CAMERA = { name: "permissions_name_camera", description: "permissions_descriptions_camera" } as const;

export class Permissions {
  readonly #app: Pick<Application, "sdk" | "user">;
  readonly #here: AppsHere;
  readonly #questions: Questions;

  constructor(app: Pick<Application, "sdk" | "user">, here: AppsHere, questions: Questions) {
    this.#app = app;
    this.#here = here;
    this.#questions = questions;
  }

  check(id: string, permission: Permission, state?: Decision): boolean {
    return isDecided(this.#here.data(id), permission, state);
  }

  /**
   * For the frame's attribute `allow`. The browser only asks whether our page may film, not whether the app may: so
   * that takes a yes of the person.
   */
  allowOf(id: string): string {
    const { permissions: decided = [] } = this.#here.data(id) ?? {};
    const own = decided.flatMap(({ id: permission, state, asked }) => {
      const isMeant = asked || !permissions.get(permission)?.auto;
      return (state === "granted" && isMeant && FEATURES.get(permission)) || [];
    });
    return ["clipboard-write", ...own].join("; ");
  }

  /** One after the other; the first that isn't granted ends it. */
  async request(application: InstalledApp, list: readonly Permission[], request: Request = {}): Promise<void> {
    if (!Array.isArray(list)) throw new CodedError("permissions:type:array");
    // Each once, however often the app names it
    for (const permission of new Set(list)) {
      // What is going to happen stands in the last question
      const shown = permission === list.at(-1) ? request.shown : undefined;
      await this.#request(application, permission, { ...request, shown });
    }
  }

  async #request(application: InstalledApp, permission: Permission, request: Request): Promise<void> {
    const { id, manifest } = application;
    const meta = permissions.get(permission);
    if (!manifest?.permissions.includes(permission))
      throw new CodedError(`permission:notexistinmanifest:${permission}`);
    if (!this.#here.data(id)) throw new CodedError("error:code:appdata");
    if (!meta) throw new CodedError("permission:missing");
    const isForFrame = request.isBeforehand === true && meta.auto === true && FEATURES.has(permission);
    const known = () => this.#known(id, permission, isForFrame);
    if (known()) return;
    if ((meta.auto && !isForFrame) || (permission === "notifications" && (await this.#hasToken(id))))
      return this.#decide(id, { id: permission, state: "granted" });
    const { frame, shown, noonce } = request;
    const question: PermissionQuestion = {
      application: shortOf(application),
      permission,
      meta: isForFrame ? { ...meta, ...CAMERA } : meta,
      ...(shown && { data: shown }),
      // What is asked for with every use is only allowed once in any case
      ...((noonce || meta.uniq) && { noonce: true }),
    };
    const agreed = await (frame ? this.#questions.ask(frame, question, known) : this.#questions.open(question));
    if (agreed === "once" || known()) return;
    if (meta.uniq) this.#here.tell("permissions:changed", { application: id, permission, state: "granted" });
    else this.#decide(id, { id: permission, state: "granted", asked: true });
  }

  /** Fails when it is forbidden. */
  #known(id: string, permission: Permission, isForFrame: boolean): Agreed | undefined {
    if (this.check(id, permission, "forbid")) throw new CodedError(`permission:denied:${permission}/forbid`);
    if (!this.check(id, permission)) return undefined;
    const isAsked = this.#here.data(id)?.permissions.some((one) => one.id === permission && one.asked);
    return isAsked || !isForFrame ? "granted" : undefined;
  }

  /** In the app's settings, by the person. Answers false, and changes nothing, for what the app doesn't want or nobody knows. */
  set(application: InstalledApp, permission: Permission, state: Decision | "cleared"): boolean {
    const { id, manifest } = application;
    if (!manifest?.permissions.includes(permission) || !permissions.has(permission) || !this.#here.data(id))
      return false;
    // Switching on a permission that apps get without a question isn't the yes that the frame itself needs
    const isAsked = state === "forbid" || !permissions.get(permission)?.auto;
    if (state === "cleared") this.#store(id, permission);
    else this.#store(id, permission, { id: permission, state, ...(isAsked && { asked: true }) });
    this.#here.tell("permissions:changed", { application: id, permission, state: "cleared" });
    if (state !== "cleared") this.#here.tell("permissions:changed", { application: id, permission, state });
    return true;
  }

  #decide(id: string, decided: Decided): void {
    this.#store(id, decided.id, decided);
    this.#here.tell("permissions:changed", { application: id, permission: decided.id, state: decided.state });
  }

  #store(id: string, permission: Permission, ...decided: readonly Decided[]): void {
    const others = this.#here.data(id)?.permissions.filter((one) => one.id !== permission) ?? [];
    this.#here.setPermissions(id, [...others, ...decided]);
  }

  /** Whether the app's push messages reach this person already. */
  async #hasToken(id: string): Promise<boolean> {
    const { sdk, user } = this.#app;
    try {
      const proxy = await sdk.push.getNotificationsProxy();
      const { exists } = await sdk.push.checkMiniappToken(id, user.address.value, proxy);
      return exists;
    } catch {
      return false;
    }
  }
}

/** What the request window says of an app. */
export function shortOf({ icon, id, manifest, name, path }: InstalledApp): PermissionQuestion["application"] {
  return { icon, id, name, path, ...(manifest && { manifest: { name: manifest.name } }) };
}
