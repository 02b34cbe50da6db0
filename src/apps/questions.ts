/**
 * What apps open over the page: questions about permissions, and windows that their actions show. One stands at a time, none before the
 * person can see which app it is that asks, and who keeps refusing isn't asked any more.
 */
import { CodedError } from "../base/coded-error";
import { Scope } from "../base/scope";
import { waitPromise } from "../base/wait";
import type { Application } from "../frame/application";
import { holdPresses } from "../ui/deliberate";
import { focused } from "../ui/focus";
import type { Permission } from "./action";
import type { AppFrame } from "./frames";
import { leaveFullScreen } from "./full-screen";
import type { InstalledApp, Manifest, PermissionEntry, Shown } from "./host-contract";

export type Agreed = "granted" | "once";

/** What the request window is opened with, and all that it says. */
export interface PermissionQuestion {
  readonly application: Pick<InstalledApp, "icon" | "id" | "name" | "path"> & {
    readonly manifest?: Pick<Manifest, "name">;
  };
  /** Missing where an action asks for itself alone. */
  readonly permission?: Permission;
  readonly meta?: PermissionEntry;
  readonly data?: Shown;
  /** "Allow once" makes no sense here. */
  readonly noonce?: true;
}

/** The person has said no. Apps get the bare word. */
export class Refusal extends CodedError {}

/** A node or a proxy has said no, with a number. Apps get that and its words, as from other clients. */
export class Answered extends Error {
  constructor(readonly record: { readonly code: number; readonly message: string }) {
    super(record.message);
  }
}

/** Milliseconds: before a question, and between looks whether the page is free. */
const PAUSE = 250;
/** How many of one app's wishes wait. */
const WAITING = 3;
/** After so many refusals in a row, or windows that nobody can have asked for, an app gets a no without a question. */
const PATIENCE = 3;
/** Milliseconds in which nobody presses anything in an app whose last window has just gone. */
const HASTE = 1000;
/** Milliseconds: who closes a window so soon may not have wanted it. After a few of them in a row the next has to rest, twice as long each time. */
const GLANCE = 3000;
const REST = 1000;
const LONGEST_REST = 60_000;

/** Milliseconds that a note stands. */
const NOTE = 5000;
/** Milliseconds in which the other half of a double press on an answer would land in the app. */
const DOUBLE_PRESS = 500;

/** Nobody reads more, and the page would stand still while it is drawn. */
export const LONGEST = 50_000;
export const RECEIVERS = 500;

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
  /** Windows in a row that were closed at once. */
  glances: number;
  /** When the last window went. */
  closed: number;
}

export class Questions {
  readonly #nav: Pick<Application["nav"], "api">;
  readonly #waiting: Turn[] = [];
  readonly #moods = new WeakMap<AppFrame, Mood>();
  /**
   * The moods of apps whose frame has gone for a window that they have opened. It comes back by itself, in that mood.
   */
  readonly #left = new Map<string, Mood>();
  #isServing = false;
  /** What an app has said last. */
  #note = {};
  #closeNote = () => {};

  constructor({ nav }: Pick<Application, "nav">) {
    this.#nav = nav;
  }

  /** Fails with "closed" when the frame goes first. */
  inTurn<Answer>(frame: AppFrame, open: () => Promise<Answer>): Promise<Answer> {
    return this.#queue(frame, false, async () => {
      const mood = this.#moodOf(frame);
      mood.unasked = performance.now() - mood.closed < HASTE ? mood.unasked + 1 : 0;
      if (mood.unasked >= PATIENCE) throw new Refusal("forbid");
      await frame.scope.wait(leaveFullScreen());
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

  /** Opens the request window at once. With a `frame` it closes when that goes. */
  async open(question: PermissionQuestion, frame?: AppFrame): Promise<Agreed> {
    const { data, permission = "" } = question;
    const failure = (cause?: unknown) => new CodedError(`permission:request:error:${permission}`, { cause });
    const { words = "", payment } = data ?? {};
    const letters = words.length + (payment?.message.length ?? 0);
    if (letters > LONGEST || (payment?.receivers.length ?? 0) > RECEIVERS) throw failure();
    await leaveFullScreen();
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
      if (frame) forgiveDoublePress(frame);
    }
  }

  /**
   * Shows a note of an app, but not beside a window, where it could lie about what that asks. `show` answers how to
   * take the note away; there is never more than one.
   */
  async say(frame: AppFrame, show: () => () => void): Promise<void> {
    const note = (this.#note = {});
    while (this.#isServing || frame.isCovered) {
      await frame.scope.wait(waitPromise(PAUSE));
      if (note !== this.#note) return;
    }
    this.#closeNote();
    const close = (this.#closeNote = show());
    void this.#giveWay(frame, note, close).catch(close);
  }

  /** Takes the note away when something covers the app: on phones a menu has its buttons where notes stand. */
  async #giveWay(frame: AppFrame, note: object, close: () => void): Promise<void> {
    for (let waited = 0; waited < NOTE && note === this.#note; waited += PAUSE) {
      await frame.scope.wait(waitPromise(PAUSE));
      if (frame.isCovered) return close();
    }
  }

  #moodOf(frame: AppFrame): Mood {
    const known = this.#moods.get(frame);
    if (known) return known;
    const left = this.#left.get(frame.id);
    const mood = left
      ? { ...left, closed: performance.now() }
      : { refusals: 0, unasked: 0, glances: 0, closed: -Infinity };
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
      const index = this.#waiting.findIndex((turn) => turn.frame.scope.closed || this.#mayCome(turn));
      const [turn] = index < 0 ? [] : this.#waiting.splice(index, 1);
      if (!turn) await waitPromise(PAUSE);
      else if (!turn.frame.scope.closed) {
        this.#closeNote();
        const opened = performance.now();
        await heedingPresses(turn);
        await this.#untilSeen(turn, opened);
      }
    }
    this.#isServing = false;
  }

  #mayCome({ frame, isQuestion }: Turn): boolean {
    if (frame.isCovered) return false;
    const { closed, glances } = this.#moodOf(frame);
    const rest = glances < PATIENCE ? 0 : Math.min(REST * 2 ** (glances - PATIENCE + 1), LONGEST_REST);
    return isQuestion || performance.now() - closed >= rest;
  }

  /** Waits until the window has gone, as some stay after their action has answered. */
  async #untilSeen({ frame, isQuestion }: Turn, opened: number): Promise<void> {
    while (!frame.scope.closed && frame.isCovered) await waitPromise(PAUSE);
    const mood = this.#moodOf(frame);
    mood.closed = performance.now();
    if (!isQuestion) mood.glances = mood.closed - opened < GLANCE ? mood.glances + 1 : 0;
    if (frame.scope.closed && !isQuestion) this.#left.set(frame.id, mood);
  }
}

/** Ignores hasty presses when a window opens: people may still be pressing in the app below it. */
async function heedingPresses({ frame, isQuestion, run }: Turn): Promise<void> {
  const covers = new MutationObserver(() => {
    if (!frame.isCovered) return;
    covers.disconnect();
    holdPresses();
  });
  covers.observe(document, { subtree: true, attributeFilter: ["inert"] });
  await run();
  covers.disconnect();
  // The action's window may have come only now, over another one or in the app's place
  if (!isQuestion && (frame.isCovered || frame.scope.closed)) holdPresses();
}

/**
 * Lets no press into the app for a moment: the other half of a double press would land there, and browsers give frames
 * that are pressed more rights. The element around the frame rests, since an answer may open the frame anew.
 */
function forgiveDoublePress(frame: AppFrame): void {
  const { element } = frame;
  const place = element.parentElement ?? element;
  const hadFocus = focused() === element;
  place.inert = frame.isResting = true;
  setTimeout(() => {
    place.inert = frame.isResting = false;
    if (hadFocus && !focused()) element.focus({ preventScroll: true });
  }, DOUBLE_PRESS);
}
