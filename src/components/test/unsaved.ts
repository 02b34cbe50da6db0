/**
 * What somebody has written into their profile and neither saved nor given up. Each letter is kept on the device at
 * once, as in other drafts: it is there again wherever the editor opens next, also after a reload. People who are
 * signing up have no account yet, but such a draft all the same.
 */
import { equalhash, mergeChanges } from "../../base/records";
import type { ModuleSettings } from "../../frame/module-settings";
import type { OtherAddress } from "../../payloads/account";
import { record, text, texts } from "../../payloads/reading";
import type { Entries } from "../../ui/forms/form";

export interface Unsaved {
  readonly entries: Entries;
  /** Missing if it is the profile's own. */
  readonly picture?: readonly string[] | undefined;
  readonly addresses?: readonly OtherAddress[] | undefined;
}

const SCREEN = "test";
const NEWCOMER = "newcomer";
const NOTHING: Unsaved = { entries: {} };

export class UnsavedProfile {
  readonly #settings: ModuleSettings;
  readonly #owner: string;
  /** As this editor has read or written it last. Only what it changes is written, for all else may be another tab's. */
  #known = NOTHING;

  /** `owner`: the account's address; nothing for somebody who is signing up. */
  constructor(settings: ModuleSettings, owner: string | undefined) {
    this.#settings = settings;
    this.#owner = owner ?? NEWCOMER;
  }

  get(): Unsaved | undefined {
    const kept = this.#settings.get(SCREEN, this.#owner);
    this.#known = read(kept);
    return kept ? this.#known : undefined;
  }

  put(unsaved: Unsaved): void {
    const there = read(this.#settings.get(SCREEN, this.#owner));
    const before = this.#known;
    const now = read(unsaved);
    const entries = mergeChanges(there.entries, before.entries, now.entries);
    const kept = { ...mergeChanges(there, before, now), entries };
    this.#known = now;
    if (equalhash(kept, there)) return;
    if (equalhash(kept, NOTHING)) return this.#settings.delete(SCREEN, this.#owner);
    if (this.#settings.set(SCREEN, this.#owner, kept) || !kept.picture) return;
    // If there is no room for the picture, there may be some for the words
    this.#settings.set(SCREEN, this.#owner, { ...kept, picture: undefined });
    this.#known = { ...now, picture: before.picture };
  }

  drop(): void {
    this.put(NOTHING);
  }
}

function read(unsaved: unknown): Unsaved {
  const { entries, picture, addresses } = record(unsaved);
  const written = Object.entries(record(entries)).map(([key, entry]) => {
    const { words, chosen } = record(entry);
    return [key, { words: text(words), ...(typeof chosen === "string" && { chosen }) }] as const;
  });
  const others = Array.isArray(addresses) ? addresses.map(record) : undefined;
  return {
    entries: Object.fromEntries(written),
    ...(picture ? { picture: texts(picture) } : {}),
    ...(others && {
      addresses: others.map(({ currency, address }) => ({ currency: text(currency), address: text(address) })),
    }),
  };
}
