/** Choosing, taking and uploading pictures. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

/**
 * Supplies the Russian texts for the whole path of a picture: choosing or taking it, uploading it,
 * and changing it in the editor. Messages about one picture among several identify it by its
 * place, pictureUnreadable does so by a name, and picturesFailed sums up the failures as a count.
 */
const counted = counting("ru");

export const texts = (): Catalogue => ({
  saveimage: "Сохранить изображение",
  e13177: "Загрузить фото",
  // The limit occurs twice but comes from one argument, so both halves of the message agree: with
  // 10 the photo is over 10 МБ and the next one may have up to 10 МБ.
  photohassizegreater: (megabytes) => `Это фото больше ${megabytes} МБ. Загрузите фото размером до ${megabytes} МБ.`,
  invalidformat: "Неверный формат изображения. Подойдут только png и jpeg",
  imagegallery: "Галерея",
  useselected: "Использовать выбранное",
  addAccessToLibrary: "Открыть доступ к галерее",
  cameranotavailable: "Камера недоступна",
  photolibrarylimited: "Вы открыли доступ только к некоторым фото.",
  photolibrarymanage: "Выбрать другие фото",
  photolibrarylimitedempty: "Вы еще не выбрали ни одного фото",
  photolibraryempty: "В галерее нет фото",
  cameraOpen: "Камера",
  cameraFiles: "Выбрать файлы",
  cameraTake: "Сделать снимок",
  cameraTurn: "Переключить камеру",
  cameraAgain: "Переснять",
  cameraUse: "Использовать этот снимок",
  image: "Изображение",
  file: "Файл",
  e13121: "Изображения не найдены",
  previousPicture: "Предыдущее изображение",
  nextPicture: "Следующее изображение",
  // Gives the second half of a phrase, so the number of the current picture has to stand before
  // it, as in "2 из 5".
  ofPictures: (count) => `из ${count}`,
  pictureMissing: "Это изображение не загружается",

  // The field where people put pictures
  picturesDrop: "Перетащите сюда изображения или выберите их",
  pictureDrop: "Перетащите сюда изображение или выберите его",
  picturesAdd: "Добавить изображения",
  pictureReplace: "Выбрать другое изображение",
  // The place is printed unchanged, so it has to count from 1. The four entries below take the
  // same number, which keeps the labels of several pictures apart.
  pictureNumber: (place) => `Изображение ${place}`,
  pictureRemove: (place) => `Убрать изображение ${place}`,
  pictureEdit: (place) => `Изменить изображение ${place}`,
  pictureAgain: (place) => `Загрузить изображение ${place} еще раз`,
  pictureProgress: (place) => `Загрузка изображения ${place}`,
  pictureUnreadable: (name) => `Не удалось прочитать изображение ${name}`,
  // The noun is in the accusative, which for изображение equals the nominative: 1 and 21 need
  // изображение, 3 needs изображения, 5 needs изображений. With no failures picturesUploaded is
  // the fitting text, as this one would still speak of a failure at 0.
  picturesFailed: (count) =>
    `Не удалось загрузить ${counted(count, { one: "изображение", few: "изображения", many: "изображений", other: "изображения" })}`,
  picturesUploaded: "Все изображения загружены",

  // The editor, with the names of its filters
  pictureEditor: "Редактор изображений",
  pictureDone: "Готово",
  pictureCrop: "Обрезать",
  pictureCropDone: "Обрезать по рамке",
  pictureCropBox: "Часть, которая останется. Стрелки двигают рамку, а вместе с Shift меняют ее размер",
  pictureNotSaved: "Не удалось сохранить изменения. Попробуйте еще раз",
  filter_normal: "Обычный",
  filter_vintage: "Винтаж",
  filter_oldBoot: "Старый ботинок",
  filter_clarity: "Четкость",
  filter_sunrise: "Рассвет",
  filter_crossProcess: "Кросс-процесс",
  filter_orangePeel: "Апельсиновая корка",
  filter_love: "Любовь",
  filter_jarques: "Жарк",
  filter_pinhole: "Пинхол",
});
