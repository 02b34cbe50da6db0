/** What the client tells mini-apps that want to hear it, through `apps.emit`. */
import type { LanguageKey } from "../localization/choice";

export interface AppEvents {
  /** The newest block. */
  readonly block: { readonly height: number };
  /** Whether somebody is signed in. */
  readonly state: 0 | 1;
  /** What became of an act that the app has asked for, as the queue writes it down. Told to that app alone. */
  readonly action: object;
  /** In coins; empty without an account. */
  readonly balance: { readonly total?: number; readonly actual?: number; readonly tempbalance?: number };
  readonly locale: LanguageKey;
  readonly theme: object;
  /** Pixels of the keyboard on a phone's screen. */
  readonly keyboard: { readonly height: number };
}

export interface AppEmitter {
  /** With an app's id only that one is told. */
  emit<Key extends keyof AppEvents>(key: Key, data: AppEvents[Key], application?: string): void;
}
