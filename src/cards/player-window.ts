/** A post's video in the small window, where it goes on while the person reads elsewhere. */
import { openPost } from "./post-opening";
import type { Application } from "../frame/application";

/** Milliseconds that the small window needs to close. */
const CLOSING = 100;

export function pipvideo(
  { actions, nav }: Pick<Application, "actions" | "nav">,
  postId: string,
  { startTime = 0 }: { readonly startTime?: number },
): void {
  actions.playingvideo(undefined);
  const href = `post?s=${encodeURIComponent(postId)}`;
  const shown = { share: postId, video: true, autoplay: true };
  const expand = (state: { readonly startTime: number }) =>
    void setTimeout(() => void openPost(nav, href, { ...shown, startTime: state.startTime }), CLOSING);
  const essenseData = { ...shown, pip: true, startTime, expand };
  // Navigation tells the person when it fails
  void actions.pipwindow({ id: "post", href, essenseData }).catch(() => {});
}
