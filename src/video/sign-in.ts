/** What video servers want before they let anybody in. */
import { CodedError, codeOf } from "../base/coded-error";
import { urlextended } from "../base/server-address";

/** How a server names this application; it goes with every sign-in. */
export interface ServerClient {
  readonly client_id: string;
  readonly client_secret: string;
}

const PATIENCE = 40_000;

export async function getClientId(host: string): Promise<ServerClient> {
  try {
    const answer = await fetch(`${urlextended(host).current}/api/v1/oauth-clients/local`, {
      headers: { accept: "application/json" },
      signal: AbortSignal.timeout(PATIENCE),
    });
    if (!answer.ok) throw new CodedError(answer.status);
    const { client_id, client_secret } = (await answer.json()) as Partial<ServerClient>;
    if (!client_id || !client_secret) throw new CodedError("oauthClientsLocal");
    return { client_id, client_secret };
  } catch (cause) {
    throw new CodedError(codeOf(cause), { cause });
  }
}
