/** The video player. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("fr");

export const texts = (): Catalogue => ({
  playerPlay: "Lecture",
  playerPause: "Pause",
  playerMute: "Couper le son",
  playerUnmute: "Remettre le son",
  playerVolume: "Volume",
  playerPosition: "Position",
  playerSettings: "Paramètres",
  playerSpeed: "Vitesse",
  playerNormal: "Normale",
  playerQuality: "Qualité",
  playerAuto: "Auto",
  playerAudioOnly: "Son seul",
  playerSubtitles: "Sous-titres",
  playerOff: "Désactivés",
  playerSmallWindow: "Petite fenêtre",
  playerFullScreen: "Plein écran",
  playerLeaveFullScreen: "Quitter le plein écran",
  playerBack: "Reculer de 10 secondes",
  playerOn: "Avancer de 10 secondes",
  playerLoading: "Chargement",
  playerLive: "En direct",
  playerLoop: "Lire en boucle",
  playerStats: "Statistiques techniques",
  playerCloseStats: "Fermer les statistiques",
  playerSorry: "Désolé",
  playerMissing: "Cette vidéo n'existe pas.",
  playerUnreachable: "Nous ne pouvons pas charger la vidéo. Réessayez plus tard.",
  playerBroken: "Cette vidéo ne peut pas être lue ici.",
  playerVideoProcessed: "La vidéo est en préparation. Vous pourrez la lire ici dès qu'elle sera prête.",
  playerAudioProcessed: "Le son est en préparation. Vous pourrez l'écouter ici dès qu'il sera prêt.",
  playerLiveWaits: "Le direct n'a pas encore commencé",
  playerUnavailable: "Vidéo indisponible",
  playerAgain: "Réessayer",
  playerClose: "Fermer",
  playerMenu: "Plus sur cette vidéo",
  playerSeconds: (seconds) => counted(seconds, { one: "seconde", other: "secondes" }),
});
