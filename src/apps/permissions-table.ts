/** What apps may be allowed to do, and what a stored decision says of it. */
import type { Permission } from "./action";
import type { AppData, Decision, PermissionEntry } from "./host-contract";

const TABLE: Readonly<Record<Permission, PermissionEntry>> = {
  account: { name: "permissions_name_account", description: "permissions_descriptions_account", level: 5 },
  authFetch: { name: "permissions_auth_fetch", description: "permissions_auth_fetch", level: 5 },
  sign: { name: "permissions_name_sign", description: "permissions_descriptions_sign", level: 1, uniq: true },
  messaging: {
    name: "permissions_name_messaging",
    description: "permissions_descriptions_messaging",
    level: 9,
    auto: true,
  },
  mobilecamera: {
    name: "permissions_name_mobilecamera",
    description: "permissions_descriptions_mobilecamera",
    level: 9,
    auto: true,
  },
  payment: { name: "permissions_name_payment", description: "permissions_descriptions_payment", level: 2, uniq: true },
  chat: { name: "permissions_name_chat", description: "permissions_descriptions_chat", level: 2 },
  geolocation: { name: "permissions_name_geolocation", description: "permissions_descriptions_geolocation", level: 2 },
  externallink: {
    name: "permissions_name_externallink",
    description: "permissions_descriptions_externallink",
    level: 1,
  },
  zaddress: { name: "permissions_name_zaddress", description: "permissions_descriptions_zaddress", level: 4 },
  notifications: {
    name: "permissions_name_notifications",
    description: "permissions_descriptions_notifications",
    level: 9,
  },
};

/** By the names that manifests use. */
export const permissions: ReadonlyMap<string, PermissionEntry> = new Map(Object.entries(TABLE));

/** No stored word grants what is asked for with every use, whoever has written it. */
export function isDecided(data: AppData | undefined, permission: string, state: Decision = "granted"): boolean {
  const found = data?.permissions.find(({ id }) => id === permission);
  return found?.state === state && !(state === "granted" && permissions.get(permission)?.uniq);
}
