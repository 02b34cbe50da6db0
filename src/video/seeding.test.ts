import { afterEach, expect, test, vi } from "vitest";
import type { Segment } from "../player/segment-store";
import type { SavedPieces } from "./saved-place";
import type { PeerManager } from "../player/loader/contract";
import type { PeerSettings } from "../player/loader/peer-manager";
import { P2Pvideo } from "./seeding";

const FILM = "https://film.example/hls/a/master.m3u8";

afterEach(() => void vi.useRealTimers());

function piece(sequence: string): readonly [string, { readonly segment: Segment }] {
  const id = `${FILM}+V1+${sequence}`;
  const about = { url: "", masterSwarmId: FILM, masterManifestUri: FILM, priority: 1 };
  return [id, { segment: { ...about, id, sequence, streamId: "V1" } }];
}

test("other viewers of a saved film are told once of each of its pieces, and again when somebody comes", async () => {
  vi.stubGlobal("reportError", expect.unreachable);
  const pieces = Object.fromEntries(["-1", "0", "1"].map(piece));
  const film: SavedPieces = {
    segments: pieces,
    masterSwarmId: FILM,
    streamSwarmId: `${FILM}+V1`,
    dir: "",
    // Others aren't asked: any server may have written them
    trackerUrls: ["wss://tracker.example", "ws://192.168.0.1"],
  };
  const listeners = new Map<string, (news: { id?: string; incomplete?: unknown }) => void>();
  const manager = {
    on: (event: string, listener: never) => listeners.set(event, listener),
    setStreamSwarmId: vi.fn(),
    sendSegmentsMap: vi.fn(),
    sendSegmentsMapToAll: vi.fn(),
    destroy: vi.fn(),
  };
  const connect = vi.fn((_: unknown, __: PeerSettings) => manager as unknown as PeerManager);
  const internal = { getSegmentsMap: async () => new Map(Object.entries(pieces)) };
  const app = {
    meta: { relays: [{ urls: "stun:relay.example" }, { urls: "turn:relay.example", username: "a", credential: "b" }] },
    sdk: {
      localshares: { getAllVideos: async () => [film, film] },
      videotransport: { stores: async () => ({ internal }) },
    },
  };
  let mayMeet = false;
  vi.useFakeTimers();
  const seeding = new P2Pvideo(app as never, { connect, mayMeet: () => mayMeet });
  await seeding.initlocalsvideo();
  vi.advanceTimersByTime(10_000);
  expect(connect).not.toHaveBeenCalled();
  mayMeet = true;
  vi.advanceTimersByTime(1000);
  expect(connect.mock.calls.map(([, settings]) => settings)).toEqual([
    expect.objectContaining({ trackerAnnounce: ["wss://tracker.example"], rtcConfig: { iceServers: app.meta.relays } }),
  ]);
  expect(manager.setStreamSwarmId).toHaveBeenCalledWith(film.streamSwarmId, FILM);

  const map = { [film.streamSwarmId]: ["-1|0|1", [0, 0, 0]] };
  listeners.get("peer-connected")?.({ id: "somebody" });
  listeners.get("tracker-update")?.({ incomplete: 7 });
  listeners.get("tracker-update")?.({});
  await vi.waitFor(() => expect(manager.sendSegmentsMap).toHaveBeenCalledWith("somebody", map), 30_000);
  expect(manager.sendSegmentsMapToAll).not.toHaveBeenCalled();
  listeners.get("tracker-update")?.({ incomplete: 1 });
  await vi.waitFor(() => expect(manager.sendSegmentsMapToAll).toHaveBeenCalledWith(map), 30_000);

  mayMeet = false;
  vi.advanceTimersByTime(1000);
  expect(manager.destroy).toHaveBeenCalledOnce();
});
