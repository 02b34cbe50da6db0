import { expect, onTestFinished, test } from "vitest";
import { Tracker } from "../localnet/hosts/tracker";
import { openPage } from "./browser";
import type { PeersPage } from "./pages/peers";

const FILM = "https://video.example/hls/a/master.m3u8";
/** More than a browser lets wait on a line. */
const SIZE = 20 * 1024 * 1024;

test("two pages find each other by the tracker, and a large segment goes from one to the other", async () => {
  const tracker = new Tracker();
  await tracker.listen(0);
  onTestFinished(() => tracker.close());
  /** Watches the film, with or without a segment of it, and answers what the sum of a segment's bytes is that it gets. */
  const watch = async (size: number) => {
    const page = await openPage("peers");
    await page.waitForFunction(() => "P2PMediaManager" in window);
    const got = page.evaluate(
      async ([address, film, has, whole]) => {
        const { PAGE_WORLD, P2PMediaManager, SegmentsMemoryStorage } = window as unknown as PeersPage;
        const store = new SegmentsMemoryStorage({ cachedSegmentExpiration: Infinity, cachedSegmentsCount: 9 });
        const about = { url: film, masterManifestUri: film, masterSwarmId: film, streamId: "V0", sequence: "7" };
        const segment = { ...about, id: `${film}+V0+7`, priority: 2, range: `bytes=0-${whole - 1}` };
        if (has > 0) await store.storeSegment({ ...segment, data: new Uint8Array(has).fill(3).buffer });
        const manager = new P2PMediaManager(PAGE_WORLD, store, {
          useP2P: true,
          trackerAnnounce: [address],
          // As one that never answers
          rtcConfig: { iceServers: [{ urls: "stun:127.0.0.1:9" }] },
          peerRequestsPerAnnounce: 10,
          p2pSegmentDownloadTimeout: 300_000,
          webRtcMaxMessageSize: 65_535,
        });
        manager.on("peer-connected", ({ id }) =>
          manager.sendSegmentsMap(id, has > 0 ? { [`${film}+V0`]: ["7", [0]] } : {}),
        );
        const sum = new Promise<number>((resolve, reject) => {
          manager.on("segment-loaded", (_, data) => resolve(new Uint8Array(data).reduce((all, one) => all + one, 0)));
          manager.on("bytes-uploaded", (_, bytes) => resolve(bytes));
          manager.on("segment-error", (_, error) => reject(error as Error));
        });
        manager.on("peer-data-updated", () => void manager.download(segment));
        manager.setStreamSwarmId(`${film}+V0`, film);
        return sum;
      },
      [tracker.address, FILM, size, SIZE] as const,
    );
    return got;
  };
  expect(await Promise.all([watch(SIZE), watch(0)])).toEqual([SIZE, 3 * SIZE]);
});
