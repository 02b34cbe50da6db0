/** The video player. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const count = counting("ru");

export const texts = (): Catalogue => ({
  playerPlay: "Включить",
  playerPause: "Пауза",
  playerMute: "Выключить звук",
  playerUnmute: "Включить звук",
  playerVolume: "Громкость",
  playerPosition: "Перемотка",
  playerSettings: "Настройки",
  playerSpeed: "Скорость",
  playerNormal: "Обычная",
  playerQuality: "Качество",
  playerAuto: "Авто",
  playerAudioOnly: "Только звук",
  playerSubtitles: "Субтитры",
  playerOff: "Выкл.",
  playerSmallWindow: "Маленькое окно",
  playerFullScreen: "Во весь экран",
  playerLeaveFullScreen: "Выйти из полноэкранного режима",
  playerBack: "10 секунд назад",
  playerOn: "10 секунд вперед",
  playerLoading: "Загрузка",
  playerLive: "Прямой эфир",
  playerLoop: "Повторять",
  playerStats: "Техническая статистика",
  playerCloseStats: "Закрыть статистику",
  playerSorry: "Увы",
  playerMissing: "Такого видео нет.",
  playerUnreachable: "Не удалось получить видео. Попробуйте позже.",
  playerBroken: "Это видео нельзя воспроизвести здесь.",
  playerVideoProcessed: "Видео готовится. Оно включится здесь, как только будет готово.",
  playerAudioProcessed: "Аудио готовится. Оно включится здесь, как только будет готово.",
  playerLiveWaits: "Трансляция еще не началась",
  playerUnavailable: "Видео недоступно",
  playerAgain: "Попробовать еще раз",
  playerClose: "Закрыть",
  playerMenu: "Подробнее об этом видео",
  playerSeconds: (seconds) => count(seconds, { one: "секунда", few: "секунды", many: "секунд", other: "секунды" }),
});
