/** The video player. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (): Catalogue => ({
  playerPlay: "Пусти",
  playerPause: "Паузирај",
  playerMute: "Искључи звук",
  playerUnmute: "Укључи звук",
  playerVolume: "Јачина звука",
  playerPosition: "Место у снимку",
  playerSettings: "Подешавања",
  playerSpeed: "Брзина",
  playerNormal: "Нормална",
  playerQuality: "Квалитет",
  playerAuto: "Аутоматски",
  playerAudioOnly: "Само звук",
  playerSubtitles: "Титлови",
  playerOff: "Искључено",
  playerSmallWindow: "Мали прозор",
  playerFullScreen: "Цео екран",
  playerLeaveFullScreen: "Изађи из целог екрана",
  playerBack: "10 секунди назад",
  playerOn: "10 секунди напред",
  playerLoading: "Учитавање",
  playerLive: "Уживо",
  playerLoop: "Понављај",
  playerStats: "Статистика за зналце",
  playerCloseStats: "Затвори статистику",
  playerSorry: "Жао нам је",
  playerMissing: "Овај видео не постоји.",
  playerUnreachable: "Видео тренутно не може да се учита. Покушајте поново касније.",
  playerBroken: "Овај видео не може да се пусти овде.",
  playerVideoProcessed: "Видео се припрема. Моћи ћете да га пустите чим буде спреман.",
  playerAudioProcessed: "Аудио се припрема. Моћи ћете да га пустите чим буде спреман.",
  playerLiveWaits: "Пренос уживо још није почео",
  playerUnavailable: "Видео није доступан",
  playerAgain: "Покушај поново",
  playerClose: "Затвори",
  playerMenu: "Више о овом видеу",
  playerSeconds: (seconds) => counted(seconds, { one: "секунда", few: "секунде", other: "секунди" }),
});
