/** The stores for pieces of films within reach of `kept-films.test.ts`. */
import { IdbAssetsStorage, IdbSegmentsStorage, initIndexedDbVideo } from "../../src/player/segment-store-kept";

const page = { IdbAssetsStorage, IdbSegmentsStorage, initIndexedDbVideo };
export type KeptFilmsPage = typeof page;
Object.assign(window, page);
