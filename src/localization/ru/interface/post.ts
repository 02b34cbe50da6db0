/** A post's menu, its ratings, and posts that are kept on the device. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  moreFrom: (author) => `Еще публикации: ${author}`,

  // Ratings of posts
  e13149: "Оценки пользователей",
  e13150: "Оценка публикации",
  e13151: "Эту публикацию еще никто не оценил",
  e13152: "Оценки пользователей",
  starssendcomments: "Оставьте комментарий автору",
  starssendcommentn: "Расскажите автору, что вам не понравилось",
  starssendcommentp: "Расскажите автору, что вам понравилось",
  totalLikes: "Всего лайков",

  // Saved posts and videos
  savePost: "Сохранить публикацию",
  postsaved: "Публикация сохранена",
  deleteSavedPost: "Удалить сохраненную публикацию",
  doYouDownloadVideo: "Скачать и саму запись, чтобы она играла без связи?",
  gotosaved2: "К сохраненным публикациям",
  downloaded: "Скачано",
  downloadedEmpty: "Здесь будет то, что вы скачаете",
  downloadVideo: "Скачать",
  downloadingVideo: "Скачивается",
  deleteSavedVideo: "Удалить скачанное",
  downloadShare: "Сохранить публикацию",
  deleteSavedShare: "Удалить сохраненную публикацию",
  saveshare: "Сохранить видео на этом устройстве",
  gotosaved: "К скачанному",
  successdownloaded: "Сохранено на этом устройстве",
  selectQuality: "Выберите качество",
  noRoomToSave: "На вашем устройстве не осталось места для этой публикации. Удалите другие сохраненные",
  filesUnreachable:
    "Сейчас файлы на этом устройстве недоступны. Сохраненное, возможно, на месте. Перезапустите приложение и попробуйте еще раз",
  downloadAfterStream: "Видео можно будет скачать, когда трансляция закончится",
  downloadedVideos: "Скачанные видео",
  deleteAllDownloadedVideos: "Удалить все",
  deleteVideoDialog: "Удалить это видео?",
  deleteAllVideoDialog: "Удалить все скачанные видео?",
  videosDeleted: "Видео удалены",
  noDownloadedVideos: "Скачанных видео нет",
  savevideo: "Скачать видео",
  opennew: "Открыть публикацию",
  pinning: "Закрепляем",
  e13129: "Прикрепленные изображения",
  e13132: "ставит оценку",
  postInRelay: "Публикация готовится к отправке в блокчейн",
  postby: "Публикация:",

  // A post's menu
  editpost: "Изменить публикацию",
  removepost: "Удалить публикацию",
  removePostDialog: "Удалить эту публикацию?",
  opennewwindow: "Открыть в новом окне",
  pin: "Закрепить публикацию",
  pinPostDialog: "Закрепить эту публикацию на вашей странице?",
  unpin: "Открепить публикацию",
  unpinPostDialog: "Открепить эту публикацию?",
  reportpost: "Пожаловаться на публикацию",
});
