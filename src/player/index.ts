/**
 * The video player's only door. Screens know this interface and nothing of what plays behind it; its heavy part comes when a video is about
 * to play.
 *
 *     const { openPlayer } = await import("../player");
 *     const player = await openPlayer(place, { id, host }, playerHost, { start: 12 }, { play: () => … });
 *     await player.play();
 */
import { PeerTubeEmbeding } from "./embed";
import "./player.css";

export const openPlayer = PeerTubeEmbeding.main;

export type { EmbedParameters, MakeSegmentLoading } from "./content";
export type { EmbedApi, PlaybackStatus, PlayerCallbacks } from "./embed-api";
export type { PlayerHost, VideoAddress } from "./embed";
export type { SegmentLoading } from "./engine";
export type { PlayerIcon, PlayerLook, PlayerTexts } from "./look";
export type { StageError } from "./stage";
export { clockMinute } from "./stored";
export { peertubeglobalcache, type PlayableVideo } from "./video-records";
