/**
 * Which film of this page has other viewers around it: the one that plays or has played last. Strangers learn of no film that somebody only
 * scrolls past, and of none at all where the person doesn't want it or has to stay hidden.
 */
import type { Scope } from "../base/scope";
import type { PlayingVideo } from "../page/playing-video";
import type { Company, Member } from "../player/loader";

export interface CompanyHost {
  readonly playing: Pick<PlayingVideo, "changed" | "player">;
  readonly now: () => number;
  /** Whether other viewers may see this device's address right now. */
  readonly mayMeet: () => boolean;
}

/** Milliseconds that a film which nobody has pressed plays before others hear of it. */
const SURE = 5000;
const PACE = 500;

export class FilmCompany {
  readonly #host: CompanyHost;
  /** The films of this page that may have company, the newest last. `bySelf`: it has started without a press. */
  readonly #members = new Map<Member, { readonly bySelf: boolean }>();
  #film: string | undefined;
  #joinsAt = 0;
  #timer: ReturnType<typeof setInterval> | undefined;

  constructor(host: CompanyHost) {
    this.#host = host;
    host.playing.changed.set("film company", () => this.#follow());
  }

  /** `bySelf`: the film has started without a press. */
  for(bySelf: boolean): Company {
    return { join: (member, scope) => this.#join(member, bySelf, scope) };
  }

  /** Leaves all other viewers until the next `#review`. */
  leave(): void {
    for (const member of this.#members.keys()) member.usePeers(false);
  }

  #join(member: Member, bySelf: boolean, scope: Scope): void {
    this.#members.set(member, { bySelf });
    this.#timer ??= setInterval(() => this.#review(), PACE);
    scope.own(() => {
      this.#members.delete(member);
      member.usePeers(false);
      if (this.#members.size > 0) return;
      clearInterval(this.#timer);
      this.#timer = undefined;
    });
    this.#review();
  }

  /** Called when another film plays, or none any more. */
  #follow(): void {
    const { playing, now } = this.#host;
    const { player } = playing;
    if (!player) {
      // Whoever has gone on so soon has only looked. If they come back, the film's time begins anew
      if (now() < this.#joinsAt) this.#film = undefined;
    } else if (player.film !== this.#film) {
      this.#film = player.film;
      const newest = this.#newest();
      this.#joinsAt = now() + (newest && this.#members.get(newest)?.bySelf ? SURE : 0);
    }
    this.#review();
  }

  #newest(): Member | undefined {
    return [...this.#members.keys()].findLast(({ film }) => film === this.#film);
  }

  #review(): void {
    const { now, mayMeet } = this.#host;
    const chosen = now() >= this.#joinsAt && mayMeet() ? this.#newest() : undefined;
    // The group of one film is left before that of another is joined
    for (const member of this.#members.keys()) if (member !== chosen) member.usePeers(false);
    if (chosen) chosen.usePeers(!chosen.isResting);
  }
}
