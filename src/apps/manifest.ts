/** What an app says of itself in "b_manifest.json", written by somebody whom nobody knows. */
import { CodedError } from "../base/coded-error";
import { numfromreleasestring } from "../base/release";
import { base58check } from "../chain/crypto";
import { parsed, record } from "../payloads/reading";
import type { Manifest } from "./host-contract";
import { nameIn } from "./records";

const LONGEST = 2000;

/** Fails with the code of the first thing that is wrong. */
export function readManifest(file: string, scope: string): Manifest {
  const fields = parsed(file);
  if (typeof fields !== "object" || fields === null || Array.isArray(fields)) throw new CodedError("broken:manifest");
  return manifestOf(fields as Readonly<Record<string, unknown>>, scope);
}

/** The form in which it is kept on the device; `keptManifest` reads it. */
export function manifestToKeep(manifest: Manifest): object {
  return { ...manifest, descriptions: Object.fromEntries(manifest.descriptions) };
}

export function keptManifest(kept: unknown): Manifest | undefined {
  const { versiontxt, scope, ...fields } = record(kept);
  try {
    return typeof scope === "string" ? manifestOf({ ...fields, version: versiontxt || undefined }, scope) : undefined;
  } catch {
    return undefined;
  }
}

function manifestOf(fields: Readonly<Record<string, unknown>>, scope: string): Manifest {
  const permissions = permissionsOf(fields["permissions"] ?? []);
  const id = words(fields["id"]).replace(/[^a-z\d.]/g, "");
  if (!id) throw new CodedError("missing:id");
  const name = nameIn(words(fields["name"]).replace(/[^\p{L}\p{Nd}\p{Zs}]/gu, ""));
  if (!name) throw new CodedError("missing:name");
  const versiontxt = nameIn(words(fields["version"]));
  const version = numfromreleasestring(versiontxt || "1.0.0");
  if (!version) throw new CodedError("missing:version");
  const description = words(fields["description"]);
  const translated = Object.entries(record(fields["descriptions"])).filter(([, text]) => typeof text === "string");
  const descriptions = new Map(translated.map(([language, text]) => [language, words(text).slice(0, LONGEST)]));
  if (!description && !descriptions.get("en")) throw new CodedError("missing:description");
  const author = words(fields["author"]);
  if (!isAddress(author)) throw new CodedError("broken:author");
  const develop = fields["develop"] !== false;
  return { id, name, version, versiontxt, description, descriptions, author, develop, permissions, scope };
}

/** Each once, since people go through them in the app's settings. Capital letters stay: "authFetch" has one. */
function permissionsOf(list: unknown): readonly string[] {
  const names = Array.isArray(list) ? list.map((name) => words(name).replace(/[^a-zA-Z\d.]/g, "")) : [""];
  if (names.includes("")) throw new CodedError("broken:permissions");
  return [...new Set(names)];
}

function isAddress(text: string): boolean {
  try {
    return base58check.decode(text).length === 21;
  } catch {
    return false;
  }
}

function words(value: unknown): string {
  return typeof value === "string" ? value : "";
}
