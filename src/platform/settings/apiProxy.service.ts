/** Asks the proxy that keeps the list of people's nodes for everybody. It takes signed forms, as no other proxy does. */
import { CodedError } from "../../base/coded-error";
import type { OnDemand } from "../../base/on-demand";
import type { Application } from "../../frame/application";
import { unathorizated } from "../../frame/unathorizated";
import { schemeOf } from "../../net/scheme";
import { parsed, record } from "../../payloads/reading";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly apiProxy: OnDemand<ApiProxy>;
  }
}

type App = Pick<Application, "errors" | "isonline" | "localization" | "meta" | "reload" | "user" | "widgets">;

/** Milliseconds. */
const PATIENCE = 30_000;

export default class ApiProxy {
  readonly #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Fails with the proxy's own word or code, and what it has answered as its cause. */
  async api(action: `nodes.${"create" | "update" | "revoke"}`, data: object): Promise<unknown> {
    const { errors, meta, user } = this.#app;
    const { apiproxy } = meta;
    // The code isn't "network": that works, and only this proxy is missing
    if (!apiproxy) throw new CodedError(this.#app.isonline() ? "proxy" : "offline");
    const address = `${schemeOf(apiproxy)}://${apiproxy.host}:${apiproxy.port}/${action}`;
    const body = formOf({ ...data, signature: await user.signature() });
    const { isFine, words } = await post(address, body);
    const answer = record(words["root"] ?? words);
    const status = statusOf(answer);
    if (isFine && (status === "success" || status === "ok")) {
      errors.successHandler({ api: true });
      return answer["data"];
    }
    if (isFine && status === "wrong token") await unathorizated(this.#app);
    const { code } = record(answer["data"]);
    if (typeof code === "string" || typeof code === "number") throw new CodedError(code, { cause: answer });
    const word = isFine && status === "" ? "noresult" : status;
    throw new CodedError(errors.errorHandler(word, { api: true }) || "network", { cause: answer });
  }
}

/** Never fails. An answer that can't be read counts as none. */
async function post(address: string, body: URLSearchParams) {
  try {
    const answer = await fetch(address, { method: "POST", body, signal: AbortSignal.timeout(PATIENCE) });
    const words = parsed(await answer.text());
    return { isFine: answer.ok && words !== undefined, words: record(words) };
  } catch {
    return { isFine: false, words: {} };
  }
}

function statusOf({ Result, status, result, error }: Readonly<Record<string, unknown>>): string {
  const word = Result ?? status;
  if (typeof word === "string") return word.toLowerCase();
  return result && !error ? "success" : "";
}

/** Members of records are fields of their own: "signature[nonce]". */
function formOf(data: object): URLSearchParams {
  const fields = Object.entries(data).flatMap(([name, value]): [string, string][] =>
    typeof value === "object" && value !== null
      ? Object.entries(value).map(([member, inner]) => [`${name}[${member}]`, String(inner)])
      : [[name, String(value ?? "")]],
  );
  return new URLSearchParams(fields);
}
