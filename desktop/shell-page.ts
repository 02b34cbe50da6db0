/**
 * Runs on the page before the application, behind its configuration: joins the page with the desktop's process and announces the shell. Ours
 * has a socket; another one brings a line of its own.
 */
import type { ProjectConfig } from "../src/page/configuration";
import type { Shell, ShellPlugins } from "../src/page/shell";
import { CodedError } from "../src/base/coded-error";
import { pageEnd, type Line } from "./shell-line";
import { LARGEST, packFrame, readFrame } from "./socket-frames";

/** Milliseconds before a lost connection is opened again. */
const PAUSE = 1000;

/** What another shell puts on the page, which then needs no socket. */
export interface ShellLine extends Line, Pick<ShellPlugins, "zoom"> {
  pathOf(file: File): Promise<string>;
}

const page = globalThis as unknown as {
  corvellaShell?: Partial<Shell>;
  readonly corvellaLine?: ShellLine;
  readonly project_config?: { -readonly [Key in keyof ProjectConfig]: ProjectConfig[Key] };
};
// Live videos come by a socket of the site, and no site is behind this page
if (page.project_config) page.project_config.liveVideos = false;

if (page.corvellaLine) announce(page.corvellaLine, page.corvellaLine);
else joinSocket();

function announce(line: Line, { zoom, pathOf }: Partial<ShellLine>): void {
  const channels = pageEnd(line);
  page.corvellaShell = {
    kind: "desktop",
    plugins: { ...(zoom && { zoom }) },
    channels: { ...channels, pathOf: pathOf ?? ((file) => showFile(file, (id) => channels.ask("pathOfFile", id))) },
  };
}

function joinSocket(): void {
  const open = () => {
    const socket = new WebSocket(new URL("/desktop", location.href));
    socket.binaryType = "arraybuffer";
    socket.addEventListener("message", ({ data }) => hear(readFrame(new Uint8Array(data as ArrayBuffer))));
    socket.addEventListener("open", () => {
      for (const packed of early.splice(0)) socket.send(packed);
    });
    socket.addEventListener("close", () => {
      early = [];
      leave();
      setTimeout(() => (current = open()), PAUSE);
    });
    return socket;
  };
  let hear = (_: unknown) => {};
  let leave = () => {};
  /** Frames that wait for the next connection. */
  let early: Uint8Array<ArrayBuffer>[] = [];
  let current = open();
  const line: Line = {
    send(frame) {
      // Packed now: what it holds may change before the socket is open
      const packed = packFrame(frame);
      if (packed.length > LARGEST) throw new CodedError("size");
      const { readyState } = current;
      if (readyState === WebSocket.OPEN) current.send(packed);
      // Questions wait for the next connection. What is only told was meant for the one that has broken
      else if (readyState === WebSocket.CONNECTING || frame.kind === "question") early.push(packed);
    },
    onFrame: (listener) => void (hear = listener),
    onClose: (listener) => void (leave = listener),
  };
  announce(line, {});
}

/** A page can't see where a file lies, but the process that has started the browser can: it looks at these. */
const shown = new Map<string, File>();
Object.defineProperty(globalThis, "corvellaShownFile", { value: (id: string) => shown.get(id) });

async function showFile(file: File, ask: (id: string) => Promise<string>): Promise<string> {
  const id = crypto.randomUUID();
  shown.set(id, file);
  try {
    return await ask(id);
  } finally {
    shown.delete(id);
  }
}
