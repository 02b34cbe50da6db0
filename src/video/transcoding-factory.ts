/** The page's end of the first way to have films made smaller: the desktop's process decides, and hands over the whole film at once. */
import { CodedError } from "../base/coded-error";
import { waitPromise } from "../base/wait";
import type { DesktopChannels } from "../page/desktop-channels";

declare module "../page/desktop-channels" {
  interface Channels {
    "transcode-binaries-request": { told: undefined };
    "transcode-binaries-progress": { heard: number };
    "transcode-binaries-ready": { heard: undefined };
    "transcode-binaries-error": { heard: { readonly message: string } };
    /** Where the film lies. */
    "transcode-video-request": { told: string };
    "transcode-video-start": { heard: undefined };
    "transcode-video-progress": { heard: number };
    "transcode-video-result": { heard: WholeFilms };
    "transcode-video-error": { heard: { readonly message: string } };
    "transcode-video-stop": { told: undefined };
  }
}

/** By resolution. */
export interface WholeFilms {
  readonly p720?: Uint8Array;
}

type Report = (percent: number) => void;

/** Milliseconds for which people see that it is done. */
const DONE = 500;

export function transcodingFactory(channels: DesktopChannels) {
  return {
    async downloadBinaries(report: Report): Promise<void> {
      let isHeld = false;
      channels.listen("transcode-binaries-progress", (percent) => {
        if (percent !== 100 || isHeld) return report(percent);
        isHeld = true;
      });
      await answered(channels, "binaries", () => channels.send("transcode-binaries-request", undefined));
      if (!isHeld) return;
      report(100);
      await waitPromise(DONE);
    },
    /** `onCancel` gets what ends it. */
    async transcode(path: string, report: Report, onCancel: (cancel: () => void) => void): Promise<WholeFilms> {
      const ends = [
        channels.listen("transcode-video-progress", report),
        channels.listen("transcode-video-start", () =>
          onCancel(() => channels.send("transcode-video-stop", undefined)),
        ),
      ];
      try {
        const films = await answered(channels, "video", () => channels.send("transcode-video-request", path));
        ends[0]?.();
        report(100);
        await waitPromise(DONE);
        return films as WholeFilms;
      } finally {
        for (const leave of ends) leave();
      }
    },
  };
}

async function answered(channels: DesktopChannels, kind: "binaries" | "video", ask: () => void): Promise<unknown> {
  let ends: readonly (() => void)[] = [];
  try {
    return await new Promise((resolve, reject) => {
      const fail = ({ message }: { readonly message: string }) => reject(new CodedError(message));
      ends = [
        kind === "video"
          ? channels.listen("transcode-video-result", resolve)
          : channels.listen("transcode-binaries-ready", resolve),
        channels.listen(`transcode-${kind}-error`, fail),
      ];
      ask();
    });
  } finally {
    for (const leave of ends) leave();
  }
}
