/** The video player. */
import { counting } from "../../plural";

const count = counting("en");

export const texts = (_name: string) => ({
  playerName: "Video player",
  playerPlay: "Play",
  playerPause: "Pause",
  playerMute: "Mute",
  playerUnmute: "Unmute",
  playerVolume: "Volume",
  playerPosition: "Position",
  playerSettings: "Settings",
  playerSpeed: "Speed",
  playerNormal: "Normal",
  playerQuality: "Quality",
  playerAuto: "Auto",
  playerAudioOnly: "Audio-only",
  playerSubtitles: "Subtitles",
  playerOff: "Off",
  playerSmallWindow: "Small window",
  playerFullScreen: "Full screen",
  playerLeaveFullScreen: "Leave full screen",
  playerBack: "10 seconds back",
  playerOn: "10 seconds forward",
  playerLoading: "Loading",
  playerLive: "Live",
  playerLoop: "Play in loop",
  playerStats: "Stats for nerds",
  playerCloseStats: "Close stats",
  playerSorry: "Sorry",
  playerMissing: "This video does not exist.",
  playerUnreachable: "We cannot fetch the video. Please try again later.",
  playerBroken: "This video can't be played here.",
  playerVideoProcessed: "The video is being prepared. It plays here as soon as it is ready.",
  playerAudioProcessed: "The audio is being prepared. It plays here as soon as it is ready.",
  playerLiveWaits: "Live stream is yet to start",
  playerUnavailable: "Unavailable video",
  playerAgain: "Try again",
  playerClose: "Close",
  playerMenu: "More about this video",
  playerSeconds: (seconds: number) => count(seconds, { one: "second", other: "seconds" }),
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
