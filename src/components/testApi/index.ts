/**
 * For people who run servers: one request to any address, with any method and headers, and what comes back. No screen
 * leads here.
 */
import { bytesOf } from "../../apps/bytes";
import { syntaxHighlight } from "../../base/coloured-json";
import { latestOnly, type LatestOnly } from "../../base/latest";
import type { SafeHtml } from "../../base/safe-html";
import { nModule } from "../../frame/module";
import type { Screen, Started, TemplateData } from "../../frame/screen";
import { parsed } from "../../payloads/reading";
import { html, icon, nothing, type Template } from "../../ui/html";
import "../../ui/kit/fields.css";
import "./index.css";

const METHODS = ["GET", "POST", "PUT", "PATCH", "DELETE", "HEAD", "OPTIONS"] as const;
/** Bytes of an answer that are read. */
const LONGEST = 5_000_000;
/** Characters up to which an answer is coloured: more would hold the page up. */
const COLOURED = 500_000;

interface Header {
  name: string;
  value: string;
}
interface Answer {
  /** The status of an answer that isn't a success. */
  readonly status?: string;
  readonly body: SafeHtml | string;
}

interface Data {
  readonly headers: readonly Header[];
  readonly outcome: "new" | "sent" | "failed" | Answer;
  readonly add: () => void;
  readonly remove: (header: Header) => void;
  readonly send: (event: SubmitEvent) => void;
}

export default nModule("testApi", { create: (screen) => new RequestTester(screen), index });

class RequestTester {
  readonly #screen: Screen<"testApi">;
  #headers: readonly Header[] = [];
  #outcome: Data["outcome"] = "new";
  #latest: LatestOnly<Answer> | undefined;
  #show = () => {};

  constructor(screen: Screen<"testApi">) {
    this.#screen = screen;
  }

  getdata(): Data {
    this.#screen.platform.titleManager.page(this.#screen.e("request_title"));
    this.#headers = [];
    this.#outcome = "new";
    return this.#data;
  }

  init({ draw, scope }: Started<"testApi", Data>): void {
    this.#latest = latestOnly(scope);
    this.#show = () => draw(this.#data);
  }

  get #data(): Data {
    return {
      headers: this.#headers,
      outcome: this.#outcome,
      add: () => this.#change([...this.#headers, { name: "", value: "" }]),
      remove: (header) => this.#change(this.#headers.filter((one) => one !== header)),
      send: (event) => {
        event.preventDefault();
        void this.#send(event.currentTarget as HTMLFormElement);
      },
    };
  }

  #change(headers: readonly Header[]): void {
    this.#headers = headers;
    this.#show();
  }

  #tell(outcome: Data["outcome"]): void {
    this.#outcome = outcome;
    this.#show();
  }

  async #send(form: HTMLFormElement): Promise<void> {
    const address = form.querySelector<HTMLInputElement>(".testQueryInput");
    const method = form.querySelector<HTMLSelectElement>(".testMethodSelect")?.value ?? "GET";
    if (!address?.value) return address?.focus();
    this.#tell("sent");
    const ask = (signal: AbortSignal) => request(address.value, { method, headers: this.#headers, signal });
    await this.#latest?.(ask, (answer) => this.#tell(answer)).catch(() => this.#tell("failed"));
  }
}

/**
 * Sends the request, without cookies: somebody may have been given the address by a stranger, and shouldn't act there
 * in their own name.
 */
async function request(
  address: string,
  { headers, method, signal }: { method: string; headers: readonly Header[]; signal: AbortSignal },
): Promise<Answer> {
  const sent = new Headers();
  for (const { name, value } of headers) if (name) sent.set(name, value);
  const answer = await fetch(address, { method, headers: sent, signal, credentials: "omit" });
  const text = new TextDecoder().decode(await bytesOf(answer, LONGEST));
  const json = JSON.stringify(text === "" ? {} : (parsed(text) ?? text), undefined, 4);
  const body = json.length > COLOURED ? json : syntaxHighlight(json);
  if (answer.ok) return { body };
  return { body: text && body, status: `${answer.status} ${answer.statusText}`.trim() };
}

function index({ add, e, headers, remove, send, outcome }: TemplateData<Data, "testApi">): Template {
  const row = (header: Header) => html`
    <div class="row request-header">
      <input
        class="input headerInput"
        .value=${header.name}
        aria-label="${e("request_header")}"
        placeholder="${e("request_header")}"
        autocapitalize="none"
        spellcheck="false"
        @input=${({ currentTarget }: Event) => (header.name = (currentTarget as HTMLInputElement).value)}
      />
      <input
        class="input headerValueInput"
        .value=${header.value}
        aria-label="${e("request_value")}"
        placeholder="${e("request_value")}"
        autocapitalize="none"
        spellcheck="false"
        @input=${({ currentTarget }: Event) => (header.value = (currentTarget as HTMLInputElement).value)}
      />
      <button
        class="icon-button removeHeaderButton"
        type="button"
        aria-label="${e("remove")}"
        @click=${() => remove(header)}
      >
        ${icon("x")}
      </button>
    </div>
  `;
  return html`
    <div class="stack">
      <h1 class="page-title">${e("request_title")}</h1>
      <form class="card stack" novalidate @submit=${send}>
        <div class="request-line">
          <select class="input testMethodSelect" aria-label="${e("request_method")}">
            ${METHODS.map((method) => html`<option>${method}</option>`)}
          </select>
          <input
            class="input testQueryInput"
            type="url"
            aria-label="${e("address")}"
            placeholder="https://"
            autocapitalize="none"
            spellcheck="false"
          />
        </div>
        <div class="stack headersContainer" ?hidden=${headers.length === 0}>${headers.map(row)}</div>
        <div class="row">
          <button class="button addTestHeader" type="button" @click=${add}>
            ${icon("plus")}${e("request_addHeader")}
          </button>
          <button class="button button-strong push sendRequest" aria-busy=${outcome === "sent" ? "true" : nothing}>
            ${e("send")}
          </button>
        </div>
      </form>
      <div class="responseOutput" aria-live="polite">${answerOf(outcome, e)}</div>
    </div>
  `;
}

function answerOf(outcome: Data["outcome"], e: TemplateData<Data, "testApi">["e"]): Template | typeof nothing {
  if (outcome === "new" || outcome === "sent") return nothing;
  if (outcome === "failed")
    return html`<p class="notice notice-bad">${icon("plugs")}<span>${e("request_failed")}</span></p>`;
  const { body, status } = outcome;
  return html`
    <div class="card stack">
      ${status ? html`<strong class="request-status">${status}</strong>` : nothing}
      ${body ? html`<pre class="request-body" tabindex="0">${body}</pre>` : nothing}
    </div>
  `;
}
