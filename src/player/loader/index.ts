/** The film loader as the player plugs it in. It takes the place of the loading that an engine (hls.js) does itself. */
import { ErrorDetails, Events as Told, type default as HlsEngine, type ErrorData, type HlsConfig } from "hls.js";
import type { Scope } from "../../base/scope";
import type { SegmentLoading } from "../engine";
import type { NetworkInfo } from "../network-info";
import type { AssetsStorage } from "../segment-store";
import { PlayerAbrController } from "./abr-controller";
import { PlayerCapLevelController } from "./cap-level";
import { Events } from "./contract";
import { Engine } from "./engine";
import { HlsOptionsBuilder, type LoaderPage, type StreamedFilm } from "./options";
import { P2PMediaManager } from "./peer-manager";
import { countSegments } from "./statistics";

export { PAGE_WORLD } from "./page-world";
export type { LoaderPage } from "./options";

/** Decides which of the page's films may meet other viewers. `FilmCompany` in src/cards is it. */
export interface Company {
  /** The film begins or goes on; all ends with the scope. */
  join(member: Member, scope: Scope): void;
}

export interface Member {
  /** The film's master playlist. */
  readonly film: string;
  /** Paused and out of sight. */
  readonly isResting: boolean;
  usePeers(isWanted: boolean): void;
}

export class P2pHlsPlugin implements SegmentLoading, Member {
  readonly config: Partial<HlsConfig>;
  readonly film: string;
  isResting = false;
  readonly #engine: Engine;
  /** Missing where a film may never meet other viewers. */
  readonly #company: Company | undefined;
  readonly #servers: number;
  #usesPeers = false;

  constructor(film: StreamedFilm, page: LoaderPage, company: Company) {
    this.film = film.playlistUrl ?? "";
    const assetsStorage = page.assetsStorage && asFarAsGood(page.assetsStorage, this.film);
    const options = new HlsOptionsBuilder(film, { ...page, assetsStorage }).getPluginOptions();
    const { loader, segments, redundancyUrlManager } = options;
    this.#company = loader.useP2P ? company : undefined;
    this.#servers = 1 + redundancyUrlManager.countBaseUrls();
    this.#engine = new Engine(
      page.world,
      { loader: { ...loader, useP2P: false }, segments },
      (storage, settings) => new P2PMediaManager(page.world, storage, settings),
    );
    this.#engine.on(Events.SegmentError, ({ requestUrl }, _, peer) => {
      if (peer === undefined && requestUrl) redundancyUrlManager.removeBySegmentUrl(requestUrl);
    });
    this.config = {
      loader: this.#engine.createLoaderClass(),
      abrController: PlayerAbrController.forEngine,
      capLevelController: PlayerCapLevelController.forEngine,
    };
  }

  follow(hls: HlsEngine, scope: Scope): void {
    this.#engine.follow(hls, scope);
    hls.on(Told.ERROR, (_, error) => {
      if (isDamage(error)) damaged.add(this.film);
    });
    this.#company?.join(this, scope);
  }

  readonly countTraffic = (hls: HlsEngine, scope: Scope, tell: (info: NetworkInfo) => void): void => {
    const usesPeers = () => this.#usesPeers;
    countSegments({ loader: this.#engine, hls, servers: this.#servers, usesPeers }, scope, tell);
  };

  rest(isResting: boolean): void {
    this.isResting = isResting;
  }

  usePeers(isWanted: boolean): void {
    if (this.#usesPeers === isWanted) return;
    this.#usesPeers = isWanted;
    this.#engine.usePeers(isWanted);
  }
}

/** Films that couldn't be played as they came. The files that are stored of them may be the reason. */
const damaged = new Set<string>();
const DAMAGE: readonly ErrorDetails[] = [ErrorDetails.FRAG_PARSING_ERROR, ErrorDetails.BUFFER_APPEND_ERROR];

/** Whether stored files may be the reason. A stored playlist may also name pieces that the server no longer has. */
function isDamage({ details, response }: ErrorData): boolean {
  return DAMAGE.includes(details) || (response?.code ?? 0) >= 400;
}

/** Damaged films aren't read from the store. They are fetched anew, and then take the place of what was there. */
function asFarAsGood(assets: AssetsStorage, film: string): AssetsStorage {
  return {
    storeAsset: (asset) => assets.storeAsset(asset),
    getAsset: async (...asked) => (damaged.has(film) ? undefined : assets.getAsset(...asked)),
  };
}
