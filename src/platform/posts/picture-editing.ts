/** Lets people edit the pictures of what they write: options for the picture fields of posts, comments and collections. */
import type { Application } from "../../frame/application";
import type { PictureFieldOptions } from "../../ui/picture-field";

export function pictureEditing({ map, nav }: Pick<Application, "map" | "nav">): Pick<PictureFieldOptions, "edit"> {
  if (map.imageGalleryEdit.missing) return {};
  return {
    async edit(original) {
      const edited = await nav.api.ask("imageGalleryEdit", { images: [{ original, index: 0 }] });
      return edited?.[0]?.original;
    },
  };
}
