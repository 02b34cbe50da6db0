/** Gives a film on the network's video servers another preview: somebody chooses a picture and cuts it to the film's shape. */
import type { Scope } from "../../base/scope";
import { parselink } from "../../base/peertube-link";
import type { Application } from "../../frame/application";
import { resize } from "../../ui/picture-conversion";
import { PictureField } from "../../ui/picture-field";
import { phonePictures } from "./picture-editing";

type App = Pick<Application, "localization" | "mobile" | "nav" | "platform" | "sdk" | "widgets">;

const BOX = { width: 1920, height: 1080 };
const ENDINGS = ["png", "jpeg", "jpg", "jfif", "avif"];
const QUALITY = 0.95;
/** Which part of the picture is chosen at first. */
const PART = 0.95;
const USUAL_SHAPE = 16 / 9;

/** `changing` is told when the server gets the picture, and when it has answered. Who has `dropped` a file needn't choose one. */
export function changeFilmCover(
  app: App,
  link: string,
  scope: Scope,
  changing: (isOn: boolean) => void,
  dropped?: readonly File[],
): void {
  const { localization, widgets } = app;
  const { e } = localization;
  // Why a file isn't taken; everything else shows where the film does
  const draw = () => {
    if (field.problem) widgets.sitemessage(field.problem);
    field.problem = "";
  };
  const upload = async (image: Blob) => {
    changing(true);
    await send(app, image, link);
    changing(false);
    return link;
  };
  const options = { label: e("art_changecover"), single: true, isQuiet: true, box: BOX, endings: ENDINGS };
  const edit = (picture: string) => cut(app, picture, link);
  const field: PictureField = new PictureField(
    { ...options, editFirst: true, edit, upload, ...phonePictures(app, true) },
    { e, draw },
    scope,
  );
  if (dropped) field.add(dropped);
  else void field.choose();
}

async function cut(app: App, original: string, link: string): Promise<string | undefined> {
  const aspectRatio = (await shapeOf(app, link).catch(() => 0)) || USUAL_SHAPE;
  const crop = { aspectRatio, autoCropArea: PART, style: "apply" } as const;
  const question = { images: [{ original, index: 0 }], apply: true, crop };
  const [edited] = (await app.nav.api.ask("imageGalleryEdit", question)) ?? [];
  return edited && resize(edited.original, BOX.width, BOX.height, "jpeg", QUALITY);
}

async function shapeOf({ sdk: { peertubeHandler, videos } }: App, link: string): Promise<number> {
  await videos.info([link]).catch(() => {});
  const known = videos.storage.get(link)?.data?.aspectRatio;
  if (known) return known;
  const { id, host } = parselink(link);
  return Number((await peertubeHandler.getDirectVideoInfo(id, { host }))["aspectRatio"]);
}

async function send(app: App, image: Blob, link: string): Promise<void> {
  const { localization, sdk, widgets } = app;
  try {
    const { whereItIs } = await import("../../video/film-place");
    await whereItIs(app, link, (place) => sdk.peertubeHandler.update(place, { image }));
  } catch (error) {
    const { failureText } = await import("../../video/failure-text");
    widgets.sitemessage(failureText(error, localization.e, "errorChangingDescription"));
  }
  await sdk.videos.clearstorage(link);
  await sdk.videos.info([link], true, true).catch(() => {});
}
