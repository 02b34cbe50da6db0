/** A picture from a chosen video, so that people see that it is the right one. */
import type { Scope } from "../../base/scope";
import type { Chosen } from "./chosen-file";

const WIDTH = 224;

/** Answers nothing if the browser can't play the video. */
export function firstPicture({ file, isAudio }: Chosen, scope: Scope): Promise<string | undefined> {
  if (isAudio) return Promise.resolve(undefined);
  const life = scope.child();
  const video = document.createElement("video");
  const address = URL.createObjectURL(file);
  life.own(() => {
    video.removeAttribute("src");
    URL.revokeObjectURL(address);
  });
  return new Promise<string | undefined>((resolve) => {
    life.own(() => resolve(undefined));
    life.listen(video, "error", () => life.close());
    life.listen(video, "seeked", () => {
      const { videoWidth: width, videoHeight: height } = video;
      const canvas = Object.assign(document.createElement("canvas"), {
        width: WIDTH,
        height: (WIDTH * height) / width,
      });
      canvas.getContext("2d")?.drawImage(video, 0, 0, canvas.width, canvas.height);
      resolve(canvas.toDataURL("image/jpeg"));
      life.close();
    });
    life.listen(video, "loadedmetadata", () => (video.currentTime = Math.min(1, video.duration / 2)));
    Object.assign(video, { muted: true, preload: "auto", src: address });
  });
}
