/**
 * What somebody has written into their profile and neither saved nor given up. Each letter is kept on the device at
 * once, as in other drafts: it is there again wherever the editor opens next, also after a reload. People who are
 * signing up have no account yet, but such a draft all the same.
 */
import type { ModuleSettings } from "../../frame/module-settings";
import type { OtherAddress } from "../../payloads/account";
import { record, text, texts } from "../../payloads/reading";
import type { Entries } from "../../ui/forms/form";

export interface Unsaved {
  readonly entries: Entries;
  /** Missing if it is the profile's own. */
  readonly picture: readonly string[] | undefined;
  readonly addresses: readonly OtherAddress[] | undefined;
}

const SCREEN = "test";
const NEWCOMER = "newcomer";

export class UnsavedProfile {
  readonly #settings: ModuleSettings;
  readonly #owner: string;

  /** `owner`: the account's address; nothing for somebody who is signing up. */
  constructor(settings: ModuleSettings, owner: string | undefined) {
    this.#settings = settings;
    this.#owner = owner ?? NEWCOMER;
  }

  get(): Unsaved | undefined {
    const kept = this.#settings.get(SCREEN, this.#owner);
    if (!kept) return undefined;
    const { entries, picture, addresses } = record(kept);
    const written = Object.entries(record(entries)).map(([key, entry]) => {
      const { words, chosen } = record(entry);
      return [key, { words: text(words), ...(typeof chosen === "string" && { chosen }) }] as const;
    });
    const others = Array.isArray(addresses) ? addresses.map(record) : undefined;
    return {
      entries: Object.fromEntries(written),
      picture: picture ? texts(picture) : undefined,
      addresses: others?.map(({ currency, address }) => ({ currency: text(currency), address: text(address) })),
    };
  }

  put(unsaved: Unsaved): void {
    const isKept = this.#settings.set(SCREEN, this.#owner, unsaved);
    // If there is no room for the picture, there may be some for the words
    if (!isKept && unsaved.picture) this.#settings.set(SCREEN, this.#owner, { ...unsaved, picture: undefined });
  }

  drop(): void {
    if (this.#settings.get(SCREEN, this.#owner)) this.#settings.delete(SCREEN, this.#owner);
  }
}
