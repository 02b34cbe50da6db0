import { expect, test } from "vitest";
import { SegmentsMemoryStorage, type Segment } from "./segment-store";

const FILM = "https://film.example/master.m3u8";

function piece(sequence: number, masterSwarmId = FILM): Segment {
  const id = `${masterSwarmId}+V0+${sequence}`;
  return {
    id,
    url: `${id}.mp4`,
    masterSwarmId,
    masterManifestUri: masterSwarmId,
    sequence: `${sequence}`,
    priority: 0,
  };
}

test("pieces go when they are old or too many, those in use stay, and each film has its own", async () => {
  let time = 0;
  const store = new SegmentsMemoryStorage({ cachedSegmentExpiration: 100, cachedSegmentsCount: 3 }, () => time);
  const kept = async () => [...(await store.getSegmentsMap(FILM)).values()].map(({ segment }) => segment.sequence);
  for (const sequence of [1, 2, 3, 4]) await store.storeSegment(piece(sequence));
  await store.storeSegment(piece(9, "another film"));
  await store.getSegment(piece(1).id);
  expect(await store.clean(FILM, (id) => id === piece(2).id)).toBe(true);
  expect(await kept()).toEqual(["2", "1"]);

  expect(await store.clean(FILM, () => false)).toBe(false);
  const large = { ...piece(6), data: new ArrayBuffer(49 * 1024 * 1024) };
  await store.storeSegment(large);
  expect(await store.clean(FILM, (id) => id === large.id)).toBe(true);
  expect(await kept()).toEqual(["6"]);
  await store.clean(FILM, () => false);
  expect(await kept()).toEqual([]);

  for (const sequence of [2, 1]) await store.storeSegment(piece(sequence));
  time = 101;
  await store.storeSegment(piece(5));
  expect(await store.clean(FILM, (id) => id === piece(2).id)).toBe(true);
  expect(await kept()).toEqual(["2", "5"]);
  await store.destroy();
  expect(await kept()).toEqual([]);
});
