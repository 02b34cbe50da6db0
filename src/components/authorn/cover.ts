/** A new picture for the top of one's own page: chosen, cropped, made small. */
import type { Screen } from "../../frame/screen";
import { resize } from "../../ui/picture-conversion";

const BOX = { width: 1920, height: 640 };
const QUALITY = 0.85;
const LARGEST = 1920;
/** Millions of points of a picture that was just taken. */
const MOST = 6;

/** Answers the picture as a data URL; nothing if the person has given up. */
export async function chooseCover({
  e,
  mobile,
  nav,
  platform,
  widgets,
}: Screen<"authorn">): Promise<string | undefined> {
  const ext = ["png", "jpeg", "jpg", "avif"];
  const size = { maxw: LARGEST, maxh: LARGEST, quality: 1 };
  const asked = mobile.supportimagegallery()
    ? platform.ui.uploadImage({ ext, mp: MOST })
    : nav.api.ask("embeding", { type: "images", multiple: false, ext, ...size });
  const [chosen] = (await asked) ?? [];
  if (!chosen) return undefined;
  // A phone's own pictures can be anything
  if (chosen.startsWith("data:image/gif")) {
    widgets.sitemessage(e("uploadwallpapperGiferror"));
    return undefined;
  }
  const crop = { aspectRatio: BOX.width / BOX.height, autoCropArea: 1, style: "apply" } as const;
  const images = [{ original: chosen, index: 0 }];
  const [edited] = (await nav.api.ask("imageGalleryEdit", { images, initialValue: 0, apply: true, crop })) ?? [];
  return edited && resize(edited.original, BOX.width, BOX.height, "jpeg", QUALITY);
}
