/**
 * Everybody's page: who they are, and what they have written. The older page (`author`) shows this one in a frame of
 * its own.
 */
import type { Parameters } from "../../frame/href";
import { nModule } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import { OpenAuthor } from "./open-author";
import type { AuthorHandle } from "./options";
import { index, type Data } from "./templates";
import "../../cards/relation.css";
import "../../ui/kit/tabs.css";
import "./index.css";

export default nModule("authorn", { create: (screen) => new AuthorPage(screen), index });

class AuthorPage {
  readonly #screen: Screen<"authorn">;
  readonly keepsPlace = true;
  #opening: OpeningOf<"authorn"> | undefined;
  #started: Started<"authorn", Data> | undefined;
  /** Each author has their own, so that answers about an earlier one never reach the next. */
  #open: { readonly author: OpenAuthor; readonly end: () => void } | undefined;
  readonly handle: AuthorHandle = { follow: (parameters, returns) => this.#follow(parameters, returns) };

  constructor(screen: Screen<"authorn">) {
    this.#screen = screen;
  }

  getdata(opening: OpeningOf<"authorn">): Data {
    this.#opening = opening;
    this.#started = undefined;
    const { parameters, returns, essenseData } = opening;
    return this.#begin(opening, parameters, essenseData.returns ?? returns).data;
  }

  async init(started: Started<"authorn", Data>): Promise<void> {
    this.#started = started;
    await this.#open?.author.start(started);
  }

  async parametersHandler(parameters: Parameters, returns: boolean): Promise<void> {
    // Inside another screen it is that screen which calls `follow`
    if (this.#opening?.stands === "page") await this.#follow(parameters, returns);
  }

  async #follow(parameters: Parameters, returns: boolean): Promise<void> {
    const { author } = this.#open ?? {};
    if (!author || !this.#opening || !this.#started) return;
    if (this.#asked(this.#opening, parameters) === author.asked) return author.follow(parameters, returns);
    const next = this.#begin(this.#opening, parameters, returns);
    this.#started.draw(next.data);
    await next.start(this.#started);
  }

  #begin(opening: OpeningOf<"authorn">, address: Parameters, returns: boolean): OpenAuthor {
    const { scope: whole, essenseData, stands } = opening;
    const { frame = "kinds", inWindow = false } = essenseData;
    this.#open?.end();
    const scope = whole.child();
    const isPage = stands === "page" || (stands === "part" && frame === "reports" && !inWindow);
    const asked = this.#asked(opening, address);
    // A window that was opened for somebody takes nothing from the address of the page under it
    const own = inWindow && essenseData.address ? {} : address;
    const author = new OpenAuthor(this.#screen, { asked, frame, address: own, isPage, returns, scope });
    this.#open = { author, end: () => scope.close() };
    return author;
  }

  /** Whose page is asked for. Under a window the page's address may be about somebody else. */
  #asked({ essenseData, stands }: OpeningOf<"authorn">, { address = "" }: Parameters): string {
    const { address: given = "", inWindow } = essenseData;
    const asked = stands === "window" || inWindow ? given || address : address || given;
    return asked || this.#screen.user.address.value;
  }
}
