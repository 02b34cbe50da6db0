/**
 * What apps open over the page: questions about permissions, and windows that their actions show. One stands at a time, none before the
 * person can see which app it is that asks, and who keeps refusing isn't asked any more.
 */
import { CodedError } from "../base/coded-error";
import { Scope } from "../base/scope";
import { waitPromise } from "../base/wait";
import type { Application } from "../frame/application";
import type { Permission } from "./action";
import type { AppFrame } from "./frames";
import type { InstalledApp, Manifest, PermissionEntry, Shown } from "./host-contract";

export type Agreed = "granted" | "once";

/** What the request window is opened with, and all that it says. */
export interface PermissionQuestion {
  readonly application: Pick<InstalledApp, "icon" | "name" | "path"> & { readonly manifest?: Pick<Manifest, "name"> };
  /** Missing where an action asks for itself alone. */
  readonly permission?: Permission;
  readonly meta?: PermissionEntry;
  readonly data?: Shown;
  /** "Allow once" makes no sense here. */
  readonly noonce?: true;
}

/** The person has said no. Apps get the bare word. */
export class Refusal extends CodedError {}

/** Milliseconds: before a question, and between looks whether the page is free. */
const PAUSE = 250;
/** How many of one app's wishes wait. */
const WAITING = 3;
/** Refusals in a row, and windows that nobody can have asked for. */
const PATIENCE = 3;
/** Milliseconds in which nobody presses anything in an app whose last window has just gone. */
const HASTE = 1000;

/** Nobody reads more, and the page would stand still while it is drawn. */
const LONGEST = 50_000;
const RECEIVERS = 500;

interface Turn {
  readonly frame: AppFrame;
  readonly isQuestion: boolean;
  /** Settles when the next may come; never fails. */
  run(): Promise<void>;
}

/** How a person has taken what one frame has opened. A frame that is opened anew begins anew. */
interface Mood {
  refusals: number;
  unasked: number;
  /** When the last window went. */
  closed: number;
}

export class Questions {
  readonly #nav: Pick<Application["nav"], "api">;
  readonly #waiting: Turn[] = [];
  readonly #moods = new WeakMap<AppFrame, Mood>();
  /** Of apps whose frame went because of a window that they have opened. It comes back by itself, and nothing begins anew. */
  readonly #left = new Map<string, Mood>();
  #isServing = false;

  constructor({ nav }: Pick<Application, "nav">) {
    this.#nav = nav;
  }

  /** Fails with "closed" when the frame goes first. */
  inTurn<Answer>(frame: AppFrame, open: () => Promise<Answer>): Promise<Answer> {
    return this.#queue(frame, false, async () => {
      const mood = this.#moodOf(frame);
      mood.unasked = performance.now() - mood.closed < HASTE ? mood.unasked + 1 : 0;
      if (mood.unasked >= PATIENCE) throw new Refusal("forbid");
      return open();
    });
  }

  /** `known` is asked when it is this question's turn: the same may have been decided meanwhile. */
  async ask(frame: AppFrame, question: PermissionQuestion, known: () => Agreed | undefined): Promise<Agreed> {
    await frame.scope.wait(waitPromise(PAUSE));
    return this.#queue(frame, true, async () => {
      const mood = this.#moodOf(frame);
      const answer = known();
      if (answer) return answer;
      if (mood.refusals >= PATIENCE) throw new Refusal("forbid");
      try {
        const agreed = await this.open(question, frame);
        mood.refusals = 0;
        return agreed;
      } catch (error) {
        if (error instanceof Refusal) mood.refusals += 1;
        throw error;
      }
    });
  }

  /** At once, because the person wants it so; or for a frame, with which it goes. */
  async open(question: PermissionQuestion, frame?: AppFrame): Promise<Agreed> {
    const { data, permission = "" } = question;
    const failure = (cause?: unknown) => new CodedError(`permission:request:error:${permission}`, { cause });
    const { words = "", payment } = data ?? {};
    const letters = words.length + (payment?.message.length ?? 0);
    if (letters > LONGEST || (payment?.receivers.length ?? 0) > RECEIVERS) throw failure();
    // What fills the screen would cover it
    if (document.fullscreenElement) await document.exitFullscreen().catch(() => {});
    const life = frame?.scope.child() ?? new Scope();
    life.listen(document, "fullscreenchange", () => {
      if (document.fullscreenElement) life.close();
    });
    try {
      const answer = await this.#nav.api
        .ask("requestpermission", question, { within: life })
        .catch((cause: unknown) => {
          throw failure(cause);
        });
      if (answer === "granted" || answer === "once") return answer;
      throw new Refusal(answer ?? "cancel");
    } finally {
      life.close();
    }
  }

  #moodOf(frame: AppFrame): Mood {
    const known = this.#moods.get(frame);
    if (known) return known;
    const left = this.#left.get(frame.id);
    const mood = left ? { ...left, closed: performance.now() } : { refusals: 0, unasked: 0, closed: -Infinity };
    this.#left.delete(frame.id);
    this.#moods.set(frame, mood);
    return mood;
  }

  #queue<Answer>(frame: AppFrame, isQuestion: boolean, open: () => Promise<Answer>): Promise<Answer> {
    if (this.#waiting.filter(({ frame: { id } }) => id === frame.id).length >= WAITING)
      return Promise.reject(new Refusal("cancel"));
    return frame.scope.wait(
      new Promise((resolve, reject) => {
        const run = async () => {
          const work = open();
          work.then(resolve, reject);
          await frame.scope.wait(work).catch(() => {});
        };
        this.#waiting.push({ frame, isQuestion, run });
        void this.#serve();
      }),
    );
  }

  async #serve(): Promise<void> {
    if (this.#isServing) return;
    this.#isServing = true;
    while (this.#waiting.length > 0) {
      const index = this.#waiting.findIndex(({ frame }) => frame.scope.closed || !isCovered(frame));
      const [turn] = index < 0 ? [] : this.#waiting.splice(index, 1);
      if (!turn) await waitPromise(PAUSE);
      else if (!turn.frame.scope.closed) {
        await turn.run();
        await this.#untilSeen(turn);
      }
    }
    this.#isServing = false;
  }

  /** Some windows stand on after their action has answered. */
  async #untilSeen({ frame, isQuestion }: Turn): Promise<void> {
    while (!frame.scope.closed && isCovered(frame)) await waitPromise(PAUSE);
    const mood = this.#moodOf(frame);
    mood.closed = performance.now();
    if (frame.scope.closed && !isQuestion) this.#left.set(frame.id, mood);
  }
}

/** Another window stands over the app. */
function isCovered({ element }: AppFrame): boolean {
  return element.closest("[inert]") !== null;
}
