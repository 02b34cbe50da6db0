/** The editor of pictures, over the whole page: before a picture is posted, or becomes a cover or somebody's face. */
import { nModule, notShown } from "../../frame/module";
import type { OpeningOf, Screen, Started } from "../../frame/screen";
import type { WindowDescriptor } from "../../ui/widgets";
import { PictureEditor } from "./editor";
import { index, type Data } from "./templates";
import "../../ui/kit/gallery.css";
import "./index.css";

/** Names the phone's bars as they are here, as dark as the window. */
const LAYER = "imagegallery:edit";

export default nModule("imageGalleryEdit", { create: (screen) => new EditPictures(screen), index });

class EditPictures {
  readonly #screen: Screen<"imageGalleryEdit">;
  #editor: PictureEditor | undefined;
  #draw = () => {};

  constructor(screen: Screen<"imageGalleryEdit">) {
    this.#screen = screen;
  }

  get wnd(): WindowDescriptor {
    const { answer, e } = this.#screen;
    return {
      class: "wnd-full ink picture-editor-window",
      label: e("pictureEditor"),
      noButtons: true,
      // What was saved stays so, also for whoever closes the window in place of pressing "Done"
      closecross: () => {
        const editor = this.#editor;
        if (editor && editor.pictures !== editor.options.images) answer(editor.pictures);
      },
    };
  }

  getdata({ essenseData, scope }: OpeningOf<"imageGalleryEdit">): Data {
    if (!essenseData.images?.length) throw notShown();
    const editor = new PictureEditor(this.#screen, essenseData, { scope, draw: () => this.#draw() });
    this.#editor = editor;
    return { editor };
  }

  init({ draw, scope }: Started<"imageGalleryEdit", Data>): void {
    const editor = this.#editor;
    if (!editor) return;
    this.#draw = () => draw({ editor });
    const { statusbar } = this.#screen.mobile;
    statusbar.push(LAYER, "gallery");
    scope.own(() => statusbar.pop(LAYER));
    void editor.show();
  }
}
