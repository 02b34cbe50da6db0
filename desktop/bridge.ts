/**
 * The desktop's end of "ipc-bridge": the page names an action and gets one answer. The shells bring the channels; whoever offers the page
 * something more adds an action in `index.ts`.
 */
import { randomUUID } from "node:crypto";
import type { PageChannels } from "../src/page/desktop-channels";

/** `data` is whatever the page has sent, so each action has to check it. */
export type BridgeAction = (data: unknown) => unknown;

export function answerPage(channels: PageChannels, actions: ReadonlyMap<string, BridgeAction>): () => void {
  const answer = async (message: unknown) => {
    const { action, id = randomUUID(), data = {} } = isRecord(message) ? message : {};
    const key = typeof id === "string" ? id : "0";
    if (!action) return { error: "message.action", id: key, data: {} };
    const run = typeof action === "string" ? actions.get(action) : undefined;
    if (!run) return { error: "action", id: key, data: {} };
    try {
      return { error: null, id: key, data: (await run(data)) ?? {} };
    } catch (error) {
      return { error: error instanceof Error ? error.message : String(error), id: key, data: {} };
    }
  };
  return channels.listen("ipc-bridge", (message) => {
    void answer(message).then((words) => channels.send("ipc-bridge", words));
  });
}

function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === "object" && value !== null;
}
