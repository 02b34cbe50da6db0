/** The list of films that wait for their post, each with the button that writes it. */
import type { Scope } from "../../base/scope";
import { parselink } from "../../base/peertube-link";
import type { Screen } from "../../frame/screen";
import { html, nothing, type Template } from "../../ui/html";
import { LongList } from "../../ui/long-list";
import type { FilmDeeds } from "./deeds";
import { filmRow, type FilmRow } from "./row";
import { KEPT, UnpostedFilms, type UnpostedFilm } from "./unposted";
import { withoutPromotion } from "./words";

const ROW = 122;
const FEW = 5;
/** Longer words are cut, here or by their server. */
const SHORT = 90;
/** Milliseconds between two looks at what servers still prepare. */
const LOOK = 20_000;

export class UnpostedList {
  readonly films: UnpostedFilms;
  readonly #screen: Screen<"videoCabinet">;
  readonly #scope: Scope;
  readonly #deeds: FilmDeeds;
  readonly #changed: () => void;
  #list: LongList<UnpostedFilm> | undefined;
  /** Ids of films whose whole description somebody reads, and these descriptions. */
  readonly #open = new Set<string>();
  readonly #whole = new Map<string, string>();
  #isWhole = false;
  isLoading = true;

  constructor(
    screen: Screen<"videoCabinet">,
    scope: Scope,
    { deeds, changed }: { readonly deeds: FilmDeeds; readonly changed: () => void },
  ) {
    this.#screen = screen;
    this.#scope = scope;
    this.#deeds = deeds;
    this.#changed = changed;
    this.films = new UnpostedFilms(screen.app);
  }

  begin(place: HTMLElement): void {
    this.#list = new LongList({
      el: place,
      scope: this.#scope,
      key: ({ id }) => id,
      draw: (film) => this.#draw(film),
      guess: ROW,
      scroller: place.closest(".customscroll") ?? undefined,
    });
    this.#scope.interval(() => void this.#look(), LOOK);
  }

  async load(host: string | undefined): Promise<void> {
    this.isLoading = true;
    this.#changed();
    const isLast = await this.films
      .load(host, () => this.show())
      .catch((error: unknown) => {
        reportError(error);
        return true;
      });
    if (!isLast) return;
    this.isLoading = false;
    this.show();
  }

  /** Films that this device remembers, while the account's own server lets people wait. */
  async loadRemembered(): Promise<void> {
    if (await this.films.load(undefined)) this.show();
  }

  /** The list as it is now. */
  show(): void {
    if (this.#scope.closed) return;
    this.#list?.renew(this.#isWhole ? this.films.films : this.films.films.slice(0, FEW));
    this.#changed();
  }

  async renew(link: string): Promise<void> {
    this.#whole.delete(parselink(link).id);
    await this.films.refresh(link);
    this.show();
  }

  /** Only the first few films are shown until somebody wants all, so that the list below isn't far away. */
  get hasMore(): boolean {
    return !this.#isWhole && this.films.films.length > FEW;
  }

  showAll(): void {
    this.#isWhole = true;
    this.show();
  }

  has(link: string): boolean {
    const { id } = parselink(link);
    return this.films.films.some((film) => film.id === id);
  }

  /** Servers that didn't answer. */
  get silent(): readonly string[] {
    return this.films.films.filter(({ state }) => state === "silent").map(({ host }) => host);
  }

  removed(link: string): void {
    this.films.removed(parselink(link).id);
    this.show();
  }

  redraw(id: string): void {
    this.#list?.redraw([id]);
  }

  async #look(): Promise<void> {
    if (!this.films.films.some(({ state }) => state === "processed")) return;
    await this.films.lookAtProcessed();
    this.show();
  }

  async #read({ description, host, id }: UnpostedFilm): Promise<void> {
    if (this.#open.delete(id)) return this.redraw(id);
    this.#open.add(id);
    this.redraw(id);
    if (this.#whole.has(id)) return;
    const whole = await this.#screen.sdk.peertubeHandler.getFullDescription(id, { host });
    this.#whole.set(id, whole || description);
    this.redraw(id);
  }

  #draw(film: UnpostedFilm): Template {
    const { app, e, nav } = this.#screen;
    const { description, duration, id, link, picture, state } = film;
    const name = film.name || e("cabinet_unnamed");
    const isOpen = this.#open.has(id);
    const words = withoutPromotion((isOpen && this.#whole.get(id)) || description, nav.ownLinks);
    const publish = ({ currentTarget }: Event) => void this.#deeds.publish(link, currentTarget as HTMLElement);
    const doing = this.#deeds.busy(link);
    return filmRow(
      {
        name,
        picture,
        duration,
        isBusy: state === "processed" || doing !== undefined,
        ...this.#state(film),
        words,
        reading: description.length <= SHORT ? "short" : isOpen ? "whole" : "cut",
        action:
          state === "ready" && !doing
            ? html`<button class="button button-small film-action" @click=${publish}>${e("attachVideoLenta")}</button>`
            : nothing,
        read: () => void this.#read(film),
        more: doing ? undefined : (anchor) => this.#deeds.openMenu({ link, name }, anchor),
      },
      e,
      app.localization.tag,
    );
  }

  #state({ link, published, state }: UnpostedFilm): Pick<FilmRow, "label" | "note"> {
    const { app, e } = this.#screen;
    const doing = this.#deeds.busy(link);
    if (doing) return { label: { sign: "hourglass-medium", words: e(doing) } };
    if (state === "silent") return { label: { sign: "plugs", words: e("cabinet_silent") } };
    if (state === "processed")
      return { label: { sign: "hourglass-medium", words: e("transcodingShort") }, note: e("cabinet_processed") };
    const end = new Date((published?.getTime() ?? this.films.now) + KEPT);
    const date = end.toLocaleDateString(app.localization.tag, { day: "numeric", month: "long" });
    return { note: e("cabinet_kept", date) };
  }
}
