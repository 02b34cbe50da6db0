/** What the menu of a film offers, and what its button does. Each film has one thing going on at a time. */
import type { Scope } from "../../base/scope";
import { checklink, parselink } from "../../base/peertube-link";
import type { Screen } from "../../frame/screen";
import type { LabelKey } from "../../localization/texts";
import { text, texts } from "../../payloads/reading";
import type { pShare } from "../../payloads/shown-post";
import { changeFilmCover } from "../../platform/posts/film-cover";
import { editPost } from "../../platform/posts/post-menu";
import type { IconName } from "../../ui/icon-names";
import { isWorking, working } from "../../ui/working";
import { failureNote, failureText } from "../../video/failure-text";
import { forgetFilm, isOutOfReach, removeFilm } from "../../video/film-place";
import { isSettled } from "./posted";
import { withoutPromotion } from "./words";

export interface Film {
  readonly link: string;
  readonly name: string;
  /** The film's post, if it has one. */
  readonly post?: pShare;
  /** The film's server doesn't have it any more. */
  readonly isGone?: boolean;
}

interface Host {
  /** Called when something begins or ends with a film, such as its removal. */
  changed(id: string): void;
  removed(link: string): void;
  /** Called when a film has other words or another picture. */
  renewed(link: string): void;
}

/** Words of a post can be changed for a day. */
const DAY = 86_400_000;

export class FilmDeeds {
  readonly #screen: Screen<"videoCabinet">;
  readonly #scope: Scope;
  readonly #host: Host;
  /** What is being done with films, by their ids. */
  readonly #busy = new Map<string, LabelKey>();

  constructor(screen: Screen<"videoCabinet">, scope: Scope, host: Host) {
    this.#screen = screen;
    this.#scope = scope;
    this.#host = host;
  }

  /** What is being done with a film; nothing if nothing is. */
  busy(link: string): LabelKey | undefined {
    return this.#busy.get(parselink(link).id);
  }

  #mark(link: string, doing?: LabelKey): void {
    const { id } = parselink(link);
    if (doing) this.#busy.set(id, doing);
    else this.#busy.delete(id);
    this.#host.changed(id);
  }

  /** Whether its menu has anything: a post can't be changed until the chain has it as it is. */
  hasMenu({ link, post, isGone = false }: Film): boolean {
    return (checklink(link) && !isGone) || (post !== undefined && isSettled(post));
  }

  openMenu(film: Film, anchor: HTMLElement): void {
    const { e, widgets } = this.#screen;
    const { link, isGone = false } = film;
    const isOurs = checklink(link) && !isGone;
    const post = film.post && isSettled(film.post) ? film.post : undefined;
    const item = (label: LabelKey, sign: IconName, act: () => unknown, isDanger = false) => ({
      text: e(label),
      icon: sign,
      ...(isDanger && { class: "menu-danger" }),
      action: (done: () => void) => {
        done();
        void act();
      },
    });
    const canEdit = film.post ? post && this.#isFresh(post) : isOurs;
    const words = post ? "editpost" : "editVideoDescription";
    const changePicture = (dropped?: readonly File[]) => this.#changePicture(link, dropped);
    widgets.menuDialog({
      anchor,
      items: [
        ...(canEdit ? [item(words, "pencil-simple", () => this.#editWords(film))] : []),
        ...(isOurs ? [{ ...item("editWallpaper", "image", changePicture), drop: changePicture }] : []),
        ...(isOurs ? [item("removeVideo", "trash", () => this.#remove(film), true)] : []),
        ...(post ? [item("removepost", "trash", () => this.#removePost(post), true)] : []),
      ],
    });
  }

  #isFresh({ time }: pShare): boolean {
    return Date.now() + this.#screen.platform.timeDifference * 1000 - time.getTime() < DAY;
  }

  /** Opens the composer with a film, and with all that its server says of it. */
  async publish(link: string, button: HTMLElement): Promise<void> {
    if (isWorking(button)) return;
    const { nav, sdk } = this.#screen;
    const { id, host } = parselink(link);
    const open = async () => {
      const look = Promise.all([
        sdk.peertubeHandler.getDirectVideoInfo(id, { host }),
        sdk.peertubeHandler.getDirectVideoDescription(id, { host }),
      ]);
      const [video, description] = await this.#scope.wait(look);
      const composer = nav.api.load({
        id: "share",
        inWnd: true,
        essenseData: {
          videoLink: link,
          name: text(video["name"]),
          description: withoutPromotion(description, nav.ownLinks),
          tags: texts(video["tags"]),
          post: () => void composer.then(({ close }) => close()),
        },
      });
      await composer;
    };
    try {
      // The button is busy until the composer stands: another press would open a second one
      await working(button, open());
    } catch (error) {
      if (!this.#scope.closed) this.#tell(error);
    }
  }

  async #remove({ link, name, post }: Film): Promise<void> {
    const { e, widgets } = this.#screen;
    const isSure = await widgets.ask(e(post ? "cabinet_removePostedQuestion" : "cabinet_removeQuestion"), {
      header: e("cabinet_removeTitle", name),
      btn1text: e("removeVideo"),
      btn2text: e("cabinet_keep"),
      btn1kind: "danger",
    });
    if (!isSure || this.busy(link)) return;
    this.#mark(link, "cabinet_removing");
    try {
      await removeFilm(this.#screen.app, link);
      this.#host.removed(link);
    } catch (error) {
      if (!(await isOutOfReach(this.#screen.app, link))) this.#tell(error);
      else if (post) widgets.sitemessage(e("cabinet_leftPosted"));
      else await this.#takeOff(link, name);
    } finally {
      this.#mark(link);
    }
  }

  /** For a film whose server is out of reach: only this device still knows of it, and can take it off the list. */
  async #takeOff(link: string, name: string): Promise<void> {
    const { app, e, widgets } = this.#screen;
    const isSure = await widgets.ask(e("cabinet_leftQuestion"), {
      header: e("cabinet_removeTitle", name),
      btn1text: e("cabinet_takeOff"),
      btn2text: e("cabinet_keep"),
    });
    if (!isSure) return;
    await forgetFilm(app, link);
    this.#host.removed(link);
  }

  /** Deletes a film's post. Should the network refuse that, the post stands again. */
  async #removePost({ txid }: pShare): Promise<void> {
    const { Logger, e, platform, sdk, widgets } = this.#screen;
    if (!(await widgets.ask(e("removePostDialog"), { btn1text: e("dyes"), btn2text: e("dno") }))) return;
    try {
      await sdk.node.shares.delete(txid);
    } catch (error) {
      platform.errorHandler(error);
      Logger.error({ err: "ERROR_DELETING_VIDEO_FROMCABINET", code: 444, payload: failureNote(error) });
    }
  }

  #changePicture(link: string, dropped?: readonly File[]): void {
    const changing = (isChanging: boolean) => {
      this.#mark(link, isChanging ? "cabinet_changing" : undefined);
      if (!isChanging) this.#host.renewed(link);
    };
    changeFilmCover(this.#screen.app, link, this.#scope, changing, dropped);
  }

  async #editWords({ link, post }: Film): Promise<void> {
    const { app, e, nav, platform, widgets } = this.#screen;
    if (post) return editPost(app, post).catch((error: unknown) => platform.errorHandler(error));
    try {
      const taken = () => this.#host.renewed(link);
      await nav.api.ask("editVideoDescription", { link, taken });
      // The film's picture may have changed as well
      this.#host.renewed(link);
    } catch (error) {
      widgets.sitemessage([e("errorChangingDescription"), failureText(error, e, "")].filter(Boolean).join(": "));
    }
  }

  #tell(error: unknown): void {
    const { Logger, e, widgets } = this.#screen;
    widgets.sitemessage(failureText(error, e, "unableToAuthorizeConnection"));
    Logger.error({ err: "videoCabinetError", code: 502, payload: failureNote(error) });
  }
}
