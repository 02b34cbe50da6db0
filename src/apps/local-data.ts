/**
 * What this device remembers of an account's apps: where each was installed from, what it may do, and what its server
 * said of it last. Tabs share it, so it is read anew before each change, and a change is one app's.
 */
import { equalhash } from "../base/records";
import { DeviceRecord } from "../page/device-record";
import type { DeviceStorage } from "../page/device-storage";
import { record, text, texts } from "../payloads/reading";
import type { Permission } from "./action";
import type { AppData, AppRecord, Manifest } from "./host-contract";
import { keptManifest, manifestToKeep } from "./manifest";
import { readRecord } from "./records";

export interface KeptApp extends AppData {
  readonly manifest: Manifest | undefined;
  /** What the deployment had granted when this was stored. It shows what has changed, and grants nothing by itself. */
  readonly granted: readonly Permission[];
}

export class LocalData {
  readonly #record: DeviceRecord;
  #read: { readonly from: object; readonly apps: ReadonlyMap<string, KeptApp> } | undefined;

  constructor(address: string, storage: DeviceStorage) {
    this.#record = new DeviceRecord(`apps_${address}`, storage);
  }

  get key(): string {
    return this.#record.key;
  }

  /** In the order in which they were installed. */
  get apps(): ReadonlyMap<string, KeptApp> {
    const from = this.#record.read();
    if (this.#read?.from === from) return this.#read.apps;
    const apps = new Map(Object.entries(from).flatMap(([id, kept]) => (id ? [[id, keptApp(id, kept)]] : [])));
    this.#read = { from, apps };
    return apps;
  }

  /**
   * A changed record begins without permissions, but for those that the deployment grants. `granted`: all of these, where the record is the
   * deployment's own.
   */
  synchronize(app: AppRecord, manifest?: Manifest, granted?: readonly Permission[]): void {
    const kept = this.apps.get(app.id);
    const data = readRecord(app);
    const isSame = kept !== undefined && equalhash(kept.data, data);
    const isGrantedSame = granted === undefined || equalhash(kept?.granted, granted);
    if (isSame && isGrantedSame) return manifest && this.setManifest(app.id, manifest);
    const isSameSite = kept?.data.scope === data.scope && kept.data.tscope === data.tscope;
    this.#write(app.id, {
      permissions: permissionsOf(isSame, kept, granted),
      data,
      manifest: manifest ?? (isSameSite ? kept.manifest : undefined),
      granted: granted ?? [],
    });
  }

  setManifest(id: string, manifest: Manifest | undefined): void {
    const kept = this.apps.get(id);
    if (kept) this.#write(id, { ...kept, manifest });
  }

  setPermissions(id: string, permissions: AppData["permissions"]): void {
    const kept = this.apps.get(id);
    if (kept) this.#write(id, { ...kept, permissions });
  }

  remove(id: string): void {
    if (this.apps.has(id)) this.#write(id, undefined);
  }

  #write(id: string, app: KeptApp | undefined): void {
    // A `Map`, since ids come from strangers, and an object knows some names by itself
    const fields = new Map(Object.entries(this.#record.read()));
    if (app) {
      const { manifest, permissions, granted } = app;
      const data = { ...app.data, ...(granted.length > 0 && { grantedPermissions: granted }) };
      const kept = { id, cached: { manifest: manifest ? manifestToKeep(manifest) : null }, permissions, data };
      // Manifests are mostly what they were. Each write is one of all apps, and may undo what another tab is just writing
      if (equalhash(fields.get(id), kept)) return;
      fields.set(id, kept);
    } else fields.delete(id);
    this.#record.write(Object.fromEntries(fields));
  }
}

/** What the person has decided outlasts what the deployment grants or withdraws. */
function permissionsOf(
  isSame: boolean,
  kept: KeptApp | undefined,
  granted: readonly Permission[] = [],
): KeptApp["permissions"] {
  const before = isSame ? (kept?.granted ?? []) : [];
  const decided = (kept?.permissions ?? []).filter(({ id, state, asked }) =>
    isSame ? asked || granted.includes(id) || !before.includes(id) : state === "forbid" && granted.includes(id),
  );
  const isNew = (id: Permission) => !before.includes(id) && !decided.some((one) => one.id === id);
  return [...decided, ...granted.filter(isNew).map((id) => ({ id, state: "granted" }) as const)];
}

function keptApp(id: string, kept: unknown): KeptApp {
  const { data, cached, permissions } = record(kept);
  const decisions = Array.isArray(permissions) ? permissions.map(record) : [];
  return {
    data: { ...readRecord(data), id },
    manifest: keptManifest(record(cached)["manifest"]),
    granted: texts(record(data)["grantedPermissions"]) as readonly Permission[],
    permissions: decisions.flatMap(({ id: permission, state, asked }) =>
      state === "granted" || state === "forbid"
        ? [{ id: text(permission) as Permission, state, ...(asked === true && { asked }) }]
        : [],
    ),
  };
}
