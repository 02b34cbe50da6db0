/**
 * What somebody has changed in a server's settings and not saved yet. It belongs to that server, whatever is watched
 * meanwhile, and is forgotten with the console. There are keys and passwords among it: `get` answers only what may be
 * shown, and `copy` all of it, for saving.
 */
import type { Scope } from "../../../base/scope";
import type { ServerSettings } from "../../../net/administration";
import type { Proxy16 } from "../../../net/proxy";
import type { SettingsChange } from "../../../net/wire/administration";

type Changes = Omit<SettingsChange, "ports">;
export type ChangeName = keyof Changes;

type Known = { readonly [Name in ChangeName]?: (settings: ServerSettings, value: Changes[Name]) => boolean };

/** Whether the server has a value already. Ports are compared as texts, as they were written. */
const IS_SAME: Known = {
  enabled: ({ isOn }, value) => value === isOn,
  hexCaptcha: ({ hexCaptcha }, value) => value === hexCaptcha,
  torenabled3: ({ tor }, value) => value === tor,
  useSnowFlake2: ({ useSnowFlake2 }, value) => value === useSnowFlake2,
  domain: ({ domain }, value) => value === domain,
  https: ({ https }, value) => value !== "" && Number(value) === https,
  wss: ({ wss }, value) => value !== "" && Number(value) === wss,
};

/**
 * The same, if it isn't known whether changes were saved. Otherwise these two always count as changes: somebody who
 * writes the same bridges once more means it.
 */
const IS_SAVED: Known = {
  ...IS_SAME,
  customObfs4: ({ bridges }, value) => (value || []).join("\n") === bridges.join("\n"),
  firebase: ({ firebaseId }, value) => value?.key === undefined && value?.id === firebaseId,
};

const HIGHEST_PORT = 9999;

export function isPort(value: string | number | undefined): boolean {
  return /^\d+$/.test(String(value)) && Number(value) > 0 && Number(value) <= HIGHEST_PORT;
}

/** A written port once its field is left: never below 0 nor above the highest one. */
export function tidyPort(words: string): string | number {
  const number = Number(words);
  if (words !== "" && number < 0) return 0;
  return number > HIGHEST_PORT ? HIGHEST_PORT : words;
}

export class ServerChanges {
  /** Lasts from the press until the server's settings have been read again. */
  isSaving = false;
  #changes: Changes = {};

  get names(): readonly ChangeName[] {
    return Object.keys(this.#changes) as ChangeName[];
  }

  /** A changed value, to be shown. Certificates aren't: they come with their keys. */
  get<Name extends Exclude<ChangeName, "ssl">>(name: Name): Changes[Name] {
    return this.#changes[name];
  }

  get hasWrongPort(): boolean {
    const { https, wss } = this.#changes;
    return [https, wss].some((port) => port !== undefined && !isPort(port));
  }

  put<Name extends ChangeName>(name: Name, value: NonNullable<Changes[Name]>): void {
    this.#changes = { ...this.#changes, [name]: value };
  }

  drop(name: ChangeName): void {
    this.#keep((other) => other !== name);
  }

  clear(): void {
    this.#changes = {};
  }

  /** Forgets changes that the server has already: somebody else may have set the same, or they were changed back. */
  compare(settings: ServerSettings): void {
    this.#keep((name) => !isKnown(IS_SAME, name, settings, this.#changes));
  }

  /** All changes as they are now, to be saved. Servers take the two ports together, as `ports`. */
  copy(): SettingsChange {
    const { https, wss } = this.#changes;
    const ports = { ...(https !== undefined && { https }), ...(wss !== undefined && { wss }) };
    return { ...this.#changes, ...(Object.keys(ports).length > 0 && { ports }) };
  }

  /** The server has taken these changes. What was changed since still waits. */
  settle(saved: SettingsChange): void {
    this.#keep((name) => this.#changes[name] !== saved[name]);
  }

  /** It isn't known whether the server has taken the changes, but these are its settings now. */
  settleBy(settings: ServerSettings): void {
    this.#keep((name) => !isKnown(IS_SAVED, name, settings, this.#changes));
  }

  #keep(isKept: (name: ChangeName) => boolean): void {
    const left = this.names.filter(isKept);
    if (left.length === this.names.length) return;
    this.#changes = Object.fromEntries(left.map((name) => [name, this.#changes[name]]));
  }
}

function isKnown<Name extends ChangeName>(known: Known, name: Name, settings: ServerSettings, changes: Changes) {
  const isSame: Known[Name] = known[name];
  return isSame?.(settings, changes[name]) === true;
}

interface Kept {
  readonly host: string;
  readonly writer: string;
  readonly changes: ServerChanges;
}

type Server = Pick<Proxy16, "host">;

const visits = new WeakMap<Scope, WeakMap<Server, Kept>>();

/**
 * The changes of this visit to the console. The server stays the same when it moves to other ports; at another host, or
 * for another account, they begin anew.
 */
export function changesFor(proxy: Server, visit: Scope, writer: string): ServerChanges {
  const servers = visits.get(visit) ?? new WeakMap<Server, Kept>();
  visits.set(visit, servers);
  const known = servers.get(proxy);
  if (known?.host === proxy.host && known.writer === writer) return known.changes;
  const changes = new ServerChanges();
  servers.set(proxy, { host: proxy.host, writer, changes });
  return changes;
}
