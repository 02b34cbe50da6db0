/**
 * To which devices the chat's server sends push messages. The makers find out with it why somebody gets none of them, or each one twice.
 * Of a device's address only the ends are told.
 */
import { codeOf } from "../base/coded-error";
import type { Logger } from "../page/logger";

/** What the chat's own client knows of it. */
export interface PushingServer {
  readonly baseUrl?: string;
  /** Settles when the person is signed in there. */
  wait?(): Promise<unknown>;
  readonly client?: {
    readonly credentials?: { readonly userId?: string };
    getPushers(): Promise<{ readonly pushers?: readonly Pusher[] }>;
  };
}

interface Pusher {
  readonly app_id?: string;
  readonly kind?: string;
  readonly pushkey?: string;
  readonly device_display_name?: string;
  readonly data?: { readonly url?: string };
}

export async function reportPushers(server: PushingServer, token: string, logger: Logger): Promise<void> {
  const report = (payload: object) => logger.error({ err: "PUSHERS", level: "diagnostics", payload });
  try {
    await server.wait?.();
    const { client } = server;
    if (!client) return;
    const { pushers = [] } = await client.getPushers();
    report({
      person: client.credentials?.userId,
      server: server.baseUrl,
      device: masked(token),
      // As texts: of records inside others only some members arrive
      pushers: pushers.map(({ app_id, kind, pushkey = "", data, device_display_name }) =>
        JSON.stringify({
          application: app_id,
          kind,
          device: masked(pushkey),
          isThisOne: pushkey !== "" && pushkey === token,
          server: data?.url,
          name: device_display_name,
        }),
      ),
    });
  } catch (error) {
    report({ code: codeOf(error) });
  }
}

function masked(token: string): string {
  return token ? `${token.slice(0, 8)}...${token.slice(-6)} (len ${token.length})` : "none";
}
