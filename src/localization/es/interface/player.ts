/** The video player. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const count = counting("es");

export const texts = (): Catalogue => ({
  playerPlay: "Reproducir",
  playerPause: "Pausar",
  playerMute: "Silenciar",
  playerUnmute: "Activar el sonido",
  playerVolume: "Volumen",
  playerPosition: "Posición",
  playerSettings: "Ajustes",
  playerSpeed: "Velocidad",
  playerNormal: "Normal",
  playerQuality: "Calidad",
  playerAuto: "Automática",
  playerAudioOnly: "Solo audio",
  playerSubtitles: "Subtítulos",
  playerOff: "Desactivados",
  playerSmallWindow: "Ventana pequeña",
  playerFullScreen: "Pantalla completa",
  playerLeaveFullScreen: "Salir de la pantalla completa",
  playerBack: "10 segundos atrás",
  playerOn: "10 segundos adelante",
  playerLoading: "Cargando",
  playerLive: "En directo",
  playerLoop: "Reproducir en bucle",
  playerStats: "Estadísticas técnicas",
  playerCloseStats: "Cerrar las estadísticas",
  playerSorry: "Lo sentimos",
  playerMissing: "Este video no existe.",
  playerUnreachable: "No podemos cargar el video. Inténtalo más tarde.",
  playerBroken: "Este video no se puede reproducir aquí.",
  playerVideoProcessed: "El video se está preparando. Se reproducirá aquí en cuanto esté listo.",
  playerAudioProcessed: "El audio se está preparando. Se reproducirá aquí en cuanto esté listo.",
  playerLiveWaits: "El directo aún no ha empezado",
  playerUnavailable: "Video no disponible",
  playerAgain: "Reintentar",
  playerClose: "Cerrar",
  playerMenu: "Más sobre este video",
  playerSeconds: (seconds) => count(seconds, { one: "segundo", other: "segundos" }),
});
