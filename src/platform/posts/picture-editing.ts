/** What the picture fields of posts, comments and collections offer: the editor, and on phones the camera with the pictures that lie there. */
import type { Application } from "../../frame/application";
import type { PictureFieldOptions } from "../../ui/picture-field";

type App = Pick<Application, "map" | "mobile" | "nav" | "platform">;

export function pictureEditing(app: App, isSingle = false): Pick<PictureFieldOptions, "editAll" | "library"> {
  return {
    async editAll(pictures, initialValue) {
      const images = pictures.map((original, index) => ({ original, index }));
      const edited = await app.nav.api.ask("imageGalleryEdit", { images, initialValue });
      return edited?.map(({ original }) => original);
    },
    ...phonePictures(app, isSingle),
  };
}

/** Alone, for fields with an editor of their own. `mp` is the most that a picture of the camera may have, in millions of points. */
export function phonePictures(
  { mobile, platform }: Pick<App, "mobile" | "platform">,
  isSingle = false,
  mp?: number,
): Pick<PictureFieldOptions, "library"> {
  if (!mobile.supportimagegallery()) return {};
  const options = { multiple: !isSingle, ...(mp && { mp }) };
  return { library: async () => (await platform.ui.uploadImage(options)) ?? [] };
}
