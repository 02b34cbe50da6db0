/** Records of apps, read from the configuration, from the chain and from the device. */
import { numfromreleasestring } from "../base/release";
import { cut } from "../base/text";
import type { Application } from "../frame/application";
import { record, text, texts } from "../payloads/reading";
import type { pMiniapp } from "../payloads/shown-app";
import type { Permission } from "./action";
import type { AppRecord, InstalledApp, Manifest } from "./host-contract";

/** Letters. A longer name could say anything. */
export const LONGEST_NAME = 40;
/** Of one app, and letters of each: more would only take the place of other apps. */
const TAGS = 10;
const TAG = 50;

/** Groups of small letters and digits. The client's own words to sign have no dot, so no app's id can be one of them. */
export function isAppId(id: string): boolean {
  return /^[a-z\d]+(?:\.[a-z\d]+)+$/.test(id);
}

/**
 * The host that an app runs on. Authors may begin with the one where they work on it; a stranger's counts for nobody else. What has no
 * registration comes from the configuration or from this device.
 */
export function scopeOf({ scope, tscope, develop, address, hash }: AppRecord, me: string): string {
  return scope || (develop && (!hash || address === me) ? tscope : "");
}

type Named = Pick<InstalledApp, "name"> & { readonly manifest?: Pick<Manifest, "name"> };

export function nameOfApp({ manifest, name }: Named): string {
  return nameIn(manifest?.name ?? name);
}

/** Without letters that nobody sees: they could push what stands below out of sight, or leave no name at all. */
export function nameIn(words: string): string {
  return cut(words.replace(/\p{Default_Ignorable_Code_Point}/gu, "").trim(), LONGEST_NAME);
}

/** Nothing else of a record counts, wherever it comes from: only the configuration may say more of an app. */
export function readRecord(from: unknown): AppRecord {
  const fields = record(from);
  const { id, scope, tscope, name, description, address, hash } = fields;
  return {
    id: text(id),
    scope: text(scope),
    tscope: text(tscope),
    name: nameIn(text(name)),
    description: text(description),
    tags: texts(fields["tags"])
      .filter(({ length }) => length <= TAG)
      .slice(0, TAGS),
    address: text(address),
    ...(text(hash) && { hash: text(hash) }),
    ...(fields["develop"] === true && { develop: true }),
  };
}

/** A registration, which is always looked at as one that its author may still work on: nearly every manifest says so. */
export function registeredRecord(app: pMiniapp): AppRecord {
  return { ...readRecord(app.export()), develop: true };
}

const FLAGS = ["cantdelete", "includeinsearch", "includeminiapps", "production"] as const;

/** The deployment's own apps. Apple's store doesn't let each of them in. */
export function offeredApps({ meta, shell }: Pick<Application, "meta" | "shell">): readonly unknown[] {
  const isFromApple = meta.fromStore && shell.ios;
  return (meta.developapps ?? []).filter((entry) => !isFromApple || Boolean(record(record(entry)["store"])["i"]));
}

/** Those of them that this person gets. */
export function configuredApps(host: Pick<Application, "meta" | "shell" | "user">): readonly AppRecord[] {
  return offeredApps(host).flatMap((entry): readonly AppRecord[] => {
    const fields = record(entry);
    const { install, access, grantedPermissions, version } = fields;
    const mayHaveIt = access === undefined || texts(access).includes(host.user.address.value);
    const app = readRecord(entry);
    if (install !== true || !mayHaveIt || !app.id) return [];
    const flags = Object.fromEntries(FLAGS.flatMap((flag) => (fields[flag] === true ? [[flag, true as const]] : [])));
    return [
      {
        ...app,
        ...flags,
        develop: true,
        cantdelete: true,
        version: numfromreleasestring(text(version) || "1.0.0"),
        grantedPermissions: texts(grantedPermissions) as readonly Permission[],
      },
    ];
  });
}
