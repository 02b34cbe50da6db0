/**
 * What apps say, and what they are answered. An app posts `{ action, data, id }` to the page and gets `{ response: id, data }` or
 * `{ response: id, error }`; with `{ listener }` it begins to hear events, and with `{ event }` it tells what happens in it.
 */
import { CodedError, codeOf } from "../base/coded-error";
import { hexEncodePath } from "../base/whole-hex-text";
import type { Scope } from "../base/scope";
import type { Application } from "../frame/application";
import { record, text } from "../payloads/reading";
import type { AnyAction, Given } from "./action";
import { Frames, type AppFrame } from "./frames";
import type { AppsHere, Asking } from "./host-contract";
import { checkSize } from "./measuring";
import { Permissions, shortOf } from "./permissions";
import { Answered, Questions, Refusal } from "./questions";
import { relay } from "./relay";
import { Telling } from "./telling";

/**
 * Passing an answer on is counted so many times: the page has read it before, which takes longer and isn't measured.
 */
const READING = 5;
/** Letters of a path that an address still has room for. */
const LONGEST_PATH = 2000;

/** All that passes between apps and the page, for one account. */
export class Messages {
  readonly frames: Frames;
  readonly permissions: Permissions;
  readonly telling: Telling;
  readonly #app: Application;
  readonly #here: AppsHere;
  readonly #questions: Questions;
  /** The account that the apps work for. */
  readonly #address: string;

  /** Ends with the scope: what was asked then isn't done any more. */
  constructor(app: Application, here: AppsHere, scope: Scope) {
    this.#app = app;
    this.#here = here;
    this.#address = app.user.address.value;
    this.#questions = new Questions(app);
    this.frames = new Frames(here, scope, (frame, message) => this.#hear(frame, record(message)));
    this.permissions = new Permissions(app, here, this.#questions);
    this.telling = new Telling(here, this.frames);
    here.on("removed", ({ application }) => this.frames.forget(application.id));
  }

  #hear(frame: AppFrame, message: Given): void {
    const { action, event, id, listener, type } = message;
    if (type === "FETCH_REQUEST") {
      // Not measured as the app's work, as the page packs the answer. Fails for ids that can't be sent back
      return void relay(this.#app, frame.id, message, (answer) => frame.post(answer)).catch(() => {});
    }
    const data = record(message["data"]);
    let answer = action ? this.#act(frame, text(action), data) : undefined;
    if (isGiven(listener)) {
      frame.listener = listener;
      answer?.catch(() => {});
      answer = Promise.resolve("registered");
    }
    if (event === "loaded") this.#here.tell("loaded", { application: frame.id, frame: frame.element });
    else if (event === "changestate") this.#follow(frame, data);
    // Some ids can't travel back, such as a port to another window
    if (answer) this.#answer(frame, isGiven(id) ? id : undefined, answer).catch(() => {});
  }

  async #answer(frame: AppFrame, id: unknown, answer: Promise<unknown>): Promise<void> {
    const send = (message: object) => this.frames.work(frame, () => frame.post({ response: id, ...message }), READING);
    try {
      const data = await answer;
      if (id !== undefined) send({ data });
    } catch (error) {
      if (id !== undefined) send({ error: told(error) });
    }
  }

  /** What is missing is said before anybody is asked: a window can't show what isn't there. */
  async #act(frame: AppFrame, path: string, data: Given): Promise<unknown> {
    const { actions } = await import("./action").catch((cause: unknown) => {
      throw new CodedError("notloaded", { cause });
    });
    const found = actions.get(path);
    if (!found) throw new CodedError(`missing:action in actions (${path})`);
    const wish = this.frames.work(frame, () => {
      checkSize(data);
      return found.read(data, this.#app);
    });
    await this.#admit(frame, found, wish);
    const application = this.#here.installed.get(frame.id);
    // This host stays until the next account's session has begun, so who is signed in is looked at as well
    const isSame = this.#app.user.address.value === this.#address;
    if (frame.scope.closed || !application || !isSame) throw new CodedError("closed");
    const caller = { app: this.#app, id: frame.id, application, address: this.#address, host: this.#askingFor(frame) };
    return this.frames.work(frame, () => found.run(wish, caller));
  }

  async #admit(frame: AppFrame, { account, needs = [], shown }: AnyAction, wish: unknown): Promise<void> {
    const application = this.#here.installed.get(frame.id);
    if (!application) throw new CodedError("missing:application");
    const said = this.frames.work(frame, () => shown?.(wish, frame.id));
    await this.permissions.request(application, needs, { frame, shown: said });
    if (account && (await this.#app.user.isState()) !== 1) throw new CodedError("required:authorization");
  }

  #askingFor(frame: AppFrame): Asking {
    const application = () => {
      const found = this.#here.installed.get(frame.id);
      if (!found) throw new CodedError("missing:application");
      return found;
    };
    return {
      inTurn: (open) => this.#questions.inTurn(frame, open),
      say: (message) => this.#questions.say(frame, () => this.#app.widgets.sitemessage(message)),
      checkPermission: (permission) => this.permissions.check(frame.id, permission),
      requestPermissions: (list) => this.permissions.request(application(), list, { frame, isBeforehand: true }),
      ask: async (data) => {
        const question = { application: shortOf(application()), data, noonce: true } as const;
        await this.#questions.ask(frame, question, () => undefined);
      },
    };
  }

  #follow(frame: AppFrame, { value, replace }: Given): void {
    if (typeof value !== "string" || value.length > LONGEST_PATH) return;
    const data = { value, replace: Boolean(replace), encoded: hexEncodePath(value) };
    this.#here.tell("changestate", { application: frame.id, frame: frame.element, data });
  }
}

function isGiven(value: unknown): boolean {
  return value !== undefined && value !== null;
}

/** A failure as apps know it: the bare word of a person's refusal, else an error with the code as its message and nothing of our own code. */
function told(error: unknown): unknown {
  if (error instanceof Refusal) return String(error.code);
  if (error instanceof Answered) return error.record;
  const message = error instanceof Error ? error.message : text(error) || String(codeOf(error, "undefined error"));
  return Object.assign(new Error(message), { stack: "" });
}
