/** The way to other viewers of a film within reach of `peers.test.ts`. */
import { PAGE_WORLD } from "../../src/player/loader/page-world";
import { P2PMediaManager } from "../../src/player/loader/peer-manager";
import { SegmentsMemoryStorage } from "../../src/player/segment-store";

const page = { PAGE_WORLD, P2PMediaManager, SegmentsMemoryStorage };
export type PeersPage = typeof page;
Object.assign(window, page);
