/** Joins the page's end of the channels with the process's, in memory. What is said arrives a moment later, as it would over the socket. */
import type { DesktopChannels, PageChannels } from "../src/page/desktop-channels";
import type { DesktopHost } from "./index";
import { packFrame, readFrame } from "./socket-frames";

type Listener = (message: never) => void;
type Answer = (...values: readonly unknown[]) => Promise<unknown>;

export function joinedChannels(): { readonly page: DesktopChannels; readonly process: PageChannels } {
  const [toPage, toProcess] = [new Map<string, Set<Listener>>(), new Map<string, Set<Listener>>()];
  const answers = new Map<string, Answer>();
  const end = (to: typeof toPage, from: typeof toPage) => ({
    send(channel: string, message: unknown): void {
      const copy = sent(message);
      for (const listener of to.get(channel) ?? []) queueMicrotask(() => listener(copy as never));
    },
    listen(channel: string, listener: Listener): () => void {
      const listeners = from.get(channel) ?? new Set();
      from.set(channel, listeners.add(listener));
      return () => void listeners.delete(listener);
    },
  });
  return {
    page: {
      ...end(toProcess, toPage),
      ask: async (channel: string, ...values: readonly unknown[]) => {
        const answer = answers.get(channel);
        if (!answer) throw new Error(`Nobody answers "${channel}"`);
        return sent(await answer(...sent(values))) as never;
      },
    },
    process: {
      ...end(toPage, toProcess),
      answer(channel: string, answer: Answer) {
        answers.set(channel, answer);
        return () => void answers.delete(channel);
      },
    },
  };
}

function sent<Words>(words: Words): Words {
  return (readFrame(packFrame({ words })) as { readonly words: Words }).words;
}

/** A computer on which nobody has chosen a file, and which does nothing. Tests say what is different. */
export function quietHost(own: Partial<DesktopHost> = {}): DesktopHost {
  const nothing = () => {};
  return {
    folder: "",
    isChosen: () => false,
    startsAtLogin: async () => false,
    startAtLogin: nothing,
    showNotice: nothing,
    closeNotices: nothing,
    setBadge: nothing,
    configuration: async () => ({}),
    ...own,
  };
}
