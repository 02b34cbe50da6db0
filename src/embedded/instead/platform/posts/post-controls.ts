/** Posts in the frame have no controls: links lead to the site, and pictures open over them. */
import type * as whole from "../../../../platform/posts/post-controls";

export const postControls: typeof whole.postControls = (app) => {
  const show = (txid: string, images: readonly string[], pressed: string) => {
    const essenseData = { images: images.map((src) => ({ src })), idName: "src", initialValue: pressed } as const;
    const href = `post?s=${txid}`;
    void app.nav.api.load({ id: "imagegallery", href, inWnd: true, essenseData }).catch(() => {});
  };
  return {
    pictures: ({ txid, images }, pressed) => show(txid, images, pressed),
    linkPicture: ({ txid }, address) => show(txid, [address], address),
  };
};
