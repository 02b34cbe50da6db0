/** What the console takes for an app. The first thing that is wrong is said, and only that. */
import type { LabelKey } from "../../localization/texts";

export interface AppForm {
  readonly id: string;
  readonly name: string;
  /** The domain where everybody reaches the app, and the one where its author works on it. */
  readonly scope: string;
  readonly tscope: string;
  readonly tags: readonly string[];
}

export interface Problem {
  readonly field: keyof AppForm;
  readonly label: LabelKey;
}

interface Place {
  /** Hosts of this computer that go without a certificate: see `localApps` of the configuration. */
  readonly localApps?: string | undefined;
  /** The chain has the app, so it needs a domain. */
  readonly isPublished?: boolean;
}

export const TAGS = 2;

const ID = /^[a-z\d]+(?:\.[a-z\d]+)+$/;
const HOST = /^(?!.*https)[a-z\d.-]*$/i;
const LOCALHOST = /^localhost:\d+$/;

export function problemWith(
  { id, name, scope, tscope, tags }: AppForm,
  { localApps, isPublished = false }: Place = {},
): Problem | undefined {
  const isHost = (host: string) => HOST.test(host) || isLocalApp(host, localApps);
  if (!name) return { field: "name", label: "miniApp_requiredMessage" };
  if (!isHost(scope) || (isPublished && !scope)) return { field: "scope", label: "miniApp_scopeInvalidMessage" };
  if (tags.length !== TAGS) return { field: "tags", label: "miniApp_tagsRequiredMessage" };
  if (!ID.test(id)) return { field: "id", label: "miniApp_idInvalidMessage" };
  if (!isHost(tscope) && !LOCALHOST.test(tscope)) return { field: "tscope", label: "miniApp_tScopeInvalidMessage" };
  return undefined;
}

/** Whether others than its author can reach an app there. */
export function isPublic(scope: string, localApps?: string): boolean {
  return scope !== "" && (!scope.includes("localhost") || isLocalApp(scope, localApps));
}

/** The address of a file on that host; nothing if it isn't one. */
export function addressOf(file: string, host: string, localApps?: string): string | undefined {
  const isLocal = isLocalApp(host, localApps);
  if (!host || !(isLocal || HOST.test(host) || LOCALHOST.test(host))) return undefined;
  return `${isLocal ? "http" : "https"}://${host}/${file}`;
}

function isLocalApp(host: string, localApps?: string): boolean {
  return localApps !== undefined && /^[a-z\d-]+\./.test(host) && host.slice(host.indexOf(".") + 1) === localApps;
}
