/** The video player. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Italian words for a video player: its controls, its settings and the messages shown
 * when a video or stream can't play. Calling texts builds a new object of fixed strings plus
 * playerSeconds, which passes its number to the helper made once here, when the module loads. The
 * messages keep causes apart: a video that doesn't exist, one that can't be received for now, and
 * one that can't play here.
 */
const counted = counting("it");

export const texts = (): Catalogue => ({
  playerPlay: "Riproduci",
  playerPause: "Pausa",
  playerMute: "Togli l'audio",
  playerUnmute: "Riattiva l'audio",
  playerVolume: "Volume",
  playerPosition: "Posizione",
  playerSettings: "Impostazioni",
  playerSpeed: "Velocità",
  playerNormal: "Normale",
  playerQuality: "Qualità",
  playerAuto: "Automatica",
  playerAudioOnly: "Solo audio",
  playerSubtitles: "Sottotitoli",
  playerOff: "Disattivati",
  playerSmallWindow: "Finestra piccola",
  playerFullScreen: "Schermo intero",
  playerLeaveFullScreen: "Esci da schermo intero",
  playerBack: "10 secondi indietro",
  playerOn: "10 secondi avanti",
  playerLoading: "Caricamento",
  playerLive: "In diretta",
  playerLoop: "Ripeti",
  playerStats: "Dati tecnici",
  playerCloseStats: "Chiudi i dati tecnici",
  playerSorry: "Ci dispiace",
  playerMissing: "Questo video non esiste.",
  playerUnreachable: "Non riusciamo a ricevere il video. Riprova più tardi.",
  playerBroken: "Questo video non si può riprodurre qui.",
  playerVideoProcessed: "Il video è in preparazione. Parte qui appena è pronto.",
  playerAudioProcessed: "L'audio è in preparazione. Parte qui appena è pronto.",
  playerLiveWaits: "La diretta deve ancora iniziare",
  playerUnavailable: "Video non disponibile",
  playerAgain: "Riprova",
  playerClose: "Chiudi",
  playerMenu: "Altro su questo video",
  // The number goes in with both Italian forms, so 1 calls for "secondo" and 10 for "secondi". The
  // parameter needs no annotation because its type comes from Catalogue.
  playerSeconds: (seconds) => counted(seconds, { one: "secondo", other: "secondi" }),
});
