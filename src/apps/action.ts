/**
 * What mini-apps may ask of the client. Each file in `actions/` has a family of them as `actions`, by the path that apps call; it is found
 * by itself. The host asks for what an action needs, then lets it read the wish, then runs it.
 */
import type { Application } from "../frame/application";
import type { Asking, InstalledApp, Shown } from "./host-contract";

export type Permission =
  | "account"
  | "authFetch"
  | "sign"
  | "messaging"
  | "mobilecamera"
  | "payment"
  | "chat"
  | "geolocation"
  | "externallink"
  | "zaddress"
  | "notifications";

/** What an app has sent. Nothing in it is certain. */
export type Given = Readonly<Record<string, unknown>>;

export interface Action<Wish, Answer> {
  /** Asked for in this order. */
  readonly needs?: readonly Permission[];
  /** Somebody has to be signed in. */
  readonly account?: true;
  /**
   * Takes what the action understands of the app's message, before the person is asked; nothing else of it goes on.
   * Throws a short code where something is missing.
   */
  read(given: Given, app: Application): Wish;
  /** What the request window says of it beside the permission's name. Just that is done. */
  shown?(wish: Wish, id: string): Shown;
  run(wish: Wish, from: Caller): Answer | Promise<Answer>;
}

export interface Caller {
  readonly app: Application;
  /** The mini-app's. */
  readonly id: string;
  readonly application: InstalledApp;
  /** Who was signed in when the app asked, and whom the questions were put to; empty for a visitor. */
  readonly address: string;
  readonly host: Asking;
}

/** Lets the compiler check that `run` gets what `read` answers, although all actions stand in one table. */
export function action<Wish, Answer>(described: Action<Wish, Answer>): AnyAction {
  return described;
}

export type AnyAction = Action<unknown, unknown>;
export type Actions = Readonly<Record<string, AnyAction>>;

const FILES = import.meta.glob<Actions>(["./actions/*.ts", "!./actions/*.test.ts"], {
  eager: true,
  import: "actions",
});

/** By the path that apps call. */
export const actions: ReadonlyMap<string, AnyAction> = new Map(Object.values(FILES).flatMap(Object.entries));
