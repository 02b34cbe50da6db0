/**
 * What the page and the desktop's privileged process say to each other. Whoever uses a channel declares it beside the code that does, as
 * services are declared:
 *
 *     declare module "../page/desktop-channels" {
 *       interface Channels {
 *         "electron-refresh": { told: undefined };
 *         "nav-message": { heard: { readonly msg: string } };
 *         getShareData: { ask: (id: string) => SavedPost | undefined };
 *         [part: `CorvellaFsFetch : ${string} : Progress`]: { heard: Uint8Array };
 *       }
 *     }
 *
 * The page tells and asks, and hears what the process tells. Both ends have their types from here.
 */
export interface Channels {
  /**
   * The line to the process has broken: questions that were under way get no answer any more, though the line may open
   * again. The page's own end says so, not the process.
   */
  "line-closed": { heard: undefined };
}

type NamesOf<Kind extends PropertyKey> = {
  [Name in keyof Channels]: Channels[Name] extends Readonly<Record<Kind, unknown>> ? Name : never;
}[keyof Channels] &
  string;

export type Told = NamesOf<"told">;
export type Heard = NamesOf<"heard">;
export type Asked = NamesOf<"ask">;

type Message<Name extends string, Kind extends "told" | "heard"> = Name extends keyof Channels
  ? Channels[Name] extends { readonly [Key in Kind]: infer Words }
    ? Words
    : never
  : never;
type Question<Name extends string> = Name extends keyof Channels
  ? Channels[Name] extends { readonly ask: infer Ask extends (...values: never) => unknown }
    ? Ask
    : never
  : never;
type Listening = () => void;

/** The page's end. */
export interface DesktopChannels {
  send<Name extends Told>(channel: Name, message: Message<Name, "told">): void;
  listen<Name extends Heard>(channel: Name, listener: (message: Message<Name, "heard">) => void): Listening;
  /** Settles with what the process answers on the same channel; fails when it does. */
  ask?<Name extends Asked>(
    channel: Name,
    ...values: Parameters<Question<Name>>
  ): Promise<Awaited<ReturnType<Question<Name>>>>;
  /** Where a chosen file lies on the disk; the empty text for what doesn't. */
  pathOf?(file: File): Promise<string>;
}

/** The process's end. The page may say anything, so each message has to be checked before it is used. */
export interface PageChannels {
  send<Name extends Heard>(channel: Name, message: Message<Name, "heard">): void;
  listen(channel: Told, listener: (message: unknown) => void): Listening;
  answer<Name extends Asked>(
    channel: Name,
    answer: (...values: readonly unknown[]) => Promise<Awaited<ReturnType<Question<Name>>>>,
  ): Listening;
}
