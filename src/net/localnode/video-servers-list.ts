/** How the public list of video servers is read. It names the servers of both networks, and those that keep what others had. */

export interface ServerList {
  readonly swarms?: Readonly<Record<string, ListedGroup | null>>;
  readonly archive?: Readonly<Record<string, ArchiveServer>>;
}

interface ListedGroup {
  readonly testnet?: boolean;
  readonly list?: readonly (string | ListedServer | null)[];
  /** Names archive servers that hold the group's videos. */
  readonly archived?: true | readonly string[];
}

interface ListedServer {
  readonly host?: string;
  readonly ip?: string;
  readonly online?: boolean;
  readonly upload?: boolean;
  readonly special?: boolean;
  readonly old?: boolean;
}

interface ArchiveServer {
  readonly host?: string;
  readonly ip?: string;
  readonly upload?: boolean;
  /** Asked before the others. */
  readonly archiveDouble?: boolean;
}

export interface VideoServer {
  readonly host: string;
  readonly ip?: string | undefined;
  readonly offline: boolean;
  readonly cantuploading: boolean;
  /** With it the whole group is kept for people with special rights. */
  readonly special?: boolean;
  /** Retired. */
  readonly old?: boolean;
  readonly archived: boolean;
}

/** The groups of one network, in the list's order. */
export function groupsOf(
  { swarms = {}, archive = {} }: ServerList,
  test: boolean,
): readonly (readonly VideoServer[])[] {
  const groups = Object.values(swarms).map((group) => {
    if (!group || Boolean(group.testnet) !== test) return [];
    const archived = Boolean(group.archived);
    const servers = membersOf(group).map((server): VideoServer => {
      if (typeof server === "string") return { host: server, offline: false, cantuploading: false, archived };
      const { host = "", ip, online, upload, special, old } = server;
      const offline = online !== true;
      return {
        host,
        ip,
        offline,
        cantuploading: upload !== true,
        special: special === true,
        old: old === true,
        archived,
      };
    });
    return [...servers, ...keepersOf(group, archive)].filter(({ host }) => host !== "");
  });
  return groups.filter((group) => group.length > 0);
}

/** Of two servers that keep a group's videos the first takes uploads in any case; of any other number there is only the first, which takes none. */
function keepersOf({ archived }: ListedGroup, archive: NonNullable<ServerList["archive"]>): readonly VideoServer[] {
  const keys = Array.isArray(archived) ? (archived as readonly string[]) : [];
  return keys.slice(0, keys.length === 2 ? 2 : 1).map((key, place) => {
    const { host = "", ip, upload } = archive[key] ?? {};
    const cantuploading = keys.length !== 2 || (place === 1 && upload !== true);
    return { host, ip, offline: false, cantuploading, archived: true };
  });
}

/** Of either network, each once: posts link to them for ever. */
export function archivedHosts({ swarms = {}, archive = {} }: ServerList): readonly string[] {
  const hosts = Object.values(swarms).flatMap((group) => {
    if (!group?.archived) return [];
    const servers = membersOf(group).map((server) => (typeof server === "string" ? server : server.host));
    return [
      ...servers,
      ...(Array.isArray(group.archived) ? group.archived : []).map((key: string) => archive[key]?.host),
    ];
  });
  return [...new Set(hosts.filter((host) => host !== undefined && host !== ""))] as string[];
}

function membersOf({ list }: ListedGroup): readonly (string | ListedServer)[] {
  return Array.isArray(list) ? (list as ListedGroup["list"] & object).flatMap((server) => server || []) : [];
}
