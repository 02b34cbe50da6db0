/** Choosing, taking and uploading pictures. */
import { counting } from "../../plural";
import type { Catalogue } from "../../texts";

const counted = counting("sr");

export const texts = (): Catalogue => ({
  saveimage: "Сачувај слику",
  e13177: "Отпреми слику",
  photohassizegreater: (megabytes) => `Слика је већа од ${megabytes} MB. Отпремите мању.`,
  invalidformat: "Овај формат слике не подржавамо. Могу само PNG и JPEG",
  imagegallery: "Галерија слика",
  useselected: "Користи изабрано",
  addAccessToLibrary: "Дозволи приступ галерији",
  cameranotavailable: "Камера није доступна",
  photolibrarylimited: "Дозволили сте приступ само неким сликама.",
  photolibrarymanage: "Изабери још слика",
  photolibrarylimitedempty: "Још нисте изабрали ниједну слику",
  photolibraryempty: "У вашој галерији нема слика",
  image: "Слика",
  file: "Фајл",
  e13121: "Нема слика",
  previousPicture: "Претходна слика",
  nextPicture: "Следећа слика",
  ofPictures: (count) => `од ${count}`,
  pictureMissing: "Ова слика не може да се учита",

  // The field where people put pictures
  picturesDrop: "Превуците слике овде или их изаберите",
  pictureDrop: "Превуците слику овде или је изаберите",
  picturesAdd: "Додај слике",
  pictureReplace: "Изабери другу слику",
  pictureNumber: (place) => `Слика ${place}`,
  pictureRemove: (place) => `Уклони слику ${place}`,
  pictureEdit: (place) => `Измени слику ${place}`,
  pictureAgain: (place) => `Поново отпреми слику ${place}`,
  pictureProgress: (place) => `Отпремање слике ${place}`,
  pictureUnreadable: (name) => `Не можемо да прочитамо слику ${name}`,
  picturesFailed: (count) => `Није отпремљено: ${counted(count, { one: "слика", few: "слике", other: "слика" })}`,
  picturesUploaded: "Све слике су отпремљене",

  // The editor, with the names of its filters
  pictureEditor: "Уређивање слике",
  pictureDone: "Готово",
  pictureCrop: "Исеци",
  pictureCropDone: "Исеци на ово",
  pictureCropBox: "Део који остаје. Померате га стрелицама, а уз Shift му мењате величину",
  pictureNotSaved: "Измене нису сачуване. Покушајте поново",
  filter_normal: "Без филтера",
  filter_vintage: "Ретро",
  filter_oldBoot: "Стара чизма",
  filter_clarity: "Јасноћа",
  filter_sunrise: "Излазак сунца",
  filter_crossProcess: "Крос-процес",
  filter_orangePeel: "Кора поморанџе",
  filter_love: "Љубав",
  filter_jarques: "Жарк",
  filter_pinhole: "Пинхол",
});
