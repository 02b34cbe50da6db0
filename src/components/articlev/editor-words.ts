/** What the editor's own menus say, for the article screen. The editor asks by its English words. */
import type { I18nConfig } from "@editorjs/editorjs";
import type { Translate } from "../../localization/texts";

export function editorWords(e: Translate): I18nConfig {
  const turnInto = { "Convert to": e("articleTurnInto") };
  return {
    messages: {
      ui: {
        blockTunes: { toggler: { "Click to tune": e("articleTune"), "or drag to move": e("articleDrag") } },
        inlineToolbar: { converter: turnInto },
        toolbar: { toolbox: { Add: e("add") } },
        popover: { Filter: e("articleFilter"), "Nothing found": e("articleNothingFound"), ...turnInto },
      },
      toolNames: {
        Text: e("partText"),
        Heading: e("articleHeading"),
        "Unordered List": e("articleListPlain"),
        "Ordered List": e("articleListNumbered"),
        Image: e("image"),
        "Row of pictures": e("articlePictures"),
        Link: e("partLink"),
        Delimiter: e("articleDivider"),
        Quote: e("articleQuote"),
        Video: e("video"),
        Bold: e("articleBold"),
        Italic: e("articleItalic"),
      },
      tools: {
        header: Object.fromEntries([2, 3, 4].map((level) => [`Heading ${level}`, e("articleHeadingOf", level)])),
        image: {
          Caption: e("articlePictureCaption"),
          "Select an Image": e("profilePictureChoose"),
          "With border": e("articleBorder"),
          "Stretch image": e("articleStretch"),
          "With background": e("articleBackground"),
          "With caption": e("articleWithCaption"),
          "Couldn’t upload image. Please try another.": e("e14111"),
        },
        list: {
          Unordered: e("articleListPlain"),
          Ordered: e("articleListNumbered"),
        },
        link: { "Add a link": e("e13102") },
        convertTo: turnInto,
        stub: { "The block can not be displayed correctly.": e("articlePartUnknown") },
      },
      blockTunes: {
        delete: { Delete: e("delete"), "Click to delete": e("articleDeleteSure") },
        moveUp: { "Move up": e("collectionMoveUp") },
        moveDown: { "Move down": e("collectionMoveDown") },
      },
    },
  };
}
