/** Records of apps, read from the configuration, from the chain and from the device. */
import { numfromreleasestring } from "../base/release";
import type { Application } from "../frame/application";
import { record, text, texts } from "../payloads/reading";
import type { pMiniapp } from "../payloads/shown-app";
import type { Permission } from "./action";
import type { AppRecord } from "./host-contract";

/** Groups of small letters and digits. The client's own words to sign have no dot, so no app's id can be one of them. */
export function isAppId(id: string): boolean {
  return /^[a-z\d]+(?:\.[a-z\d]+)+$/.test(id);
}

/** Nothing else of a record counts, wherever it comes from: only the configuration may say more of an app. */
export function readRecord(from: unknown): AppRecord {
  const fields = record(from);
  const { id, scope, tscope, name, description, address, hash } = fields;
  return {
    id: text(id),
    scope: text(scope),
    tscope: text(tscope),
    name: text(name),
    description: text(description),
    tags: texts(fields["tags"]),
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

/** The deployment's own apps, those that this person gets. */
export function configuredApps({
  meta,
  shell,
  user,
}: Pick<Application, "meta" | "shell" | "user">): readonly AppRecord[] {
  return (meta.developapps ?? []).flatMap((entry): readonly AppRecord[] => {
    const fields = record(entry);
    const { install, store, access, grantedPermissions, version } = fields;
    const isOffered = !(meta.fromStore && shell.ios) || Boolean(record(store)["i"]);
    const mayHaveIt = access === undefined || texts(access).includes(user.address.value);
    const app = readRecord(entry);
    if (install !== true || !isOffered || !mayHaveIt || !app.id) return [];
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
