/**
 * What somebody has changed in a server's settings and not saved yet. It belongs to that server, whatever is watched meanwhile, and is forgotten
 * with the console. Keys and passwords are among it, so it gives out only what may be shown, and all of it to who saves.
 */
import type { Scope } from "../../../base/scope";
import type { ServerSettings } from "../../../net/administration";
import type { Proxy16 } from "../../../net/proxy";
import type { SettingsChange } from "../../../net/wire/administration";

type Changes = Omit<SettingsChange, "ports">;
export type ChangeName = keyof Changes;

type Known = { readonly [Name in ChangeName]?: (settings: ServerSettings, value: Changes[Name]) => boolean };

/** The server has it already. Ports are texts, as they were written. */
const IS_SAME: Known = {
  enabled: ({ isOn }, value) => value === isOn,
  hexCaptcha: ({ hexCaptcha }, value) => value === hexCaptcha,
  torenabled3: ({ tor }, value) => value === tor,
  useSnowFlake2: ({ useSnowFlake2 }, value) => value === useSnowFlake2,
  domain: ({ domain }, value) => value === domain,
  https: ({ https }, value) => value !== "" && Number(value) === https,
  wss: ({ wss }, value) => value !== "" && Number(value) === wss,
};

/** Only for who doesn't know whether something was saved: whoever writes the same bridges once more means it. */
const IS_SAVED: Known = {
  ...IS_SAME,
  customObfs4: ({ bridges }, value) => (value || []).join("\n") === bridges.join("\n"),
  firebase: ({ firebaseId }, value) => value?.key === undefined && value?.id === firebaseId,
};

const HIGHEST_PORT = 9999;

export function isPort(value: string | number | undefined): boolean {
  return /^\d+$/.test(String(value)) && Number(value) > 0 && Number(value) <= HIGHEST_PORT;
}

/** What becomes of a port once its writer has left the field. */
export function tidyPort(words: string): string | number {
  const number = Number(words);
  if (words !== "" && number < 0) return 0;
  return number > HIGHEST_PORT ? HIGHEST_PORT : words;
}

export class ServerChanges {
  /** From the press until the server's settings have been read again. */
  isSaving = false;
  #changes: Changes = {};

  get names(): readonly ChangeName[] {
    return Object.keys(this.#changes) as ChangeName[];
  }

  /** Certificates come with their keys: nobody has to see them again. */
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

  /** Somebody else may have set the same, or it was changed back. */
  compare(settings: ServerSettings): void {
    this.#keep((name) => !isKnown(IS_SAME, name, settings, this.#changes));
  }

  /** All of it as it is now. A server goes by `ports`. */
  copy(): SettingsChange {
    const { https, wss } = this.#changes;
    const ports = { ...(https !== undefined && { https }), ...(wss !== undefined && { wss }) };
    return { ...this.#changes, ...(Object.keys(ports).length > 0 && { ports }) };
  }

  /** The server has taken this. What was changed since still waits. */
  settle(saved: SettingsChange): void {
    this.#keep((name) => this.#changes[name] !== saved[name]);
  }

  /** Nobody knows whether the server has taken it, but these are its settings now. */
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
 * Those of this visit to the console. The server stays the same when it moves to other ports; at another host, or for another account, they
 * begin anew.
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
