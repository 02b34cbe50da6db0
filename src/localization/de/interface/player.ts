/** The video player. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for the video player: controls, settings, loading states and errors.
 * Everything is fixed except the seconds, which go through counted, set up once for German and
 * shared by all catalogues made here. Unavailable videos have several messages, so the caller has
 * to tell apart a missing, an unreachable, an unplayable and a still processing one.
 */
const counted = counting("de");

/**
 * The labels for jumping name 10 seconds outright, so they have to match the step the player
 * really takes.
 */
export const texts = (): Catalogue => ({
  playerPlay: "Abspielen",
  playerPause: "Pause",
  playerMute: "Ton aus",
  playerUnmute: "Ton an",
  playerVolume: "Lautstärke",
  playerPosition: "Position",
  playerSettings: "Einstellungen",
  playerSpeed: "Tempo",
  playerNormal: "Normal",
  playerQuality: "Qualität",
  playerAuto: "Automatisch",
  playerAudioOnly: "Nur Ton",
  playerSubtitles: "Untertitel",
  playerOff: "Aus",
  playerSmallWindow: "Kleines Fenster",
  playerFullScreen: "Vollbild",
  playerLeaveFullScreen: "Vollbild beenden",
  playerBack: "10 Sekunden zurück",
  playerOn: "10 Sekunden vor",
  playerLoading: "Wird geladen",
  playerLive: "Live",
  playerLoop: "Wiederholen",
  playerStats: "Statistik für Neugierige",
  playerCloseStats: "Statistik schließen",
  playerSorry: "Das tut uns leid",
  playerMissing: "Dieses Video gibt es nicht.",
  playerUnreachable: "Das Video lässt sich nicht laden. Bitte versuchen Sie es später erneut.",
  playerBroken: "Dieses Video lässt sich hier nicht abspielen.",
  playerVideoProcessed: "Das Video wird vorbereitet. Sie können es hier ansehen, sobald es fertig ist.",
  playerAudioProcessed: "Die Aufnahme wird vorbereitet. Sie können sie hier anhören, sobald sie fertig ist.",
  playerLiveWaits: "Der Livestream hat noch nicht begonnen",
  playerUnavailable: "Video nicht verfügbar",
  playerAgain: "Erneut versuchen",
  playerClose: "Schließen",
  playerMenu: "Mehr zu diesem Video",
  // Gives counted both forms: 1 calls for "Sekunde", 0 and 5 for "Sekunden".
  playerSeconds: (seconds) => counted(seconds, { one: "Sekunde", other: "Sekunden" }),
});
