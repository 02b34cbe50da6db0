/**
 * Runs on the page before the application, behind its configuration: joins the page with the desktop's process and announces the shell. Ours
 * has a socket; another one brings a line of its own.
 */
import type { ProjectConfig } from "../src/page/configuration";
import type { Shell, ShellPlugins } from "../src/page/shell";
import { pageEnd, type Line } from "./shell-line";
import { packFrame, readFrame } from "./socket-frames";

/** What a shell puts on the page that has no need of the socket. */
export interface ShellLine extends Line, Pick<ShellPlugins, "zoom"> {
  pathOf(file: File): Promise<string>;
}

const page = globalThis as unknown as {
  corvellaShell?: Partial<Shell>;
  readonly corvellaLine?: ShellLine;
  readonly project_config?: { -readonly [Key in keyof ProjectConfig]: ProjectConfig[Key] };
};
// They come by a socket of the site, and there is none behind this page
if (page.project_config) page.project_config.liveVideos = false;

if (page.corvellaLine) announce(page.corvellaLine, new Promise(() => {}), page.corvellaLine);
else joinSocket();

function announce(line: Line, closed: Promise<unknown>, { zoom, pathOf }: Partial<ShellLine>): void {
  const channels = pageEnd(line, closed);
  page.corvellaShell = {
    kind: "desktop",
    plugins: { ...(zoom && { zoom }) },
    channels: { ...channels, pathOf: pathOf ?? ((file) => showFile(file, (id) => channels.ask("pathOfFile", id))) },
  };
}

function joinSocket(): void {
  const socket = new WebSocket(new URL("/desktop", location.href));
  socket.binaryType = "arraybuffer";
  const opened = new Promise((resolve) => socket.addEventListener("open", resolve, { once: true }));
  const line: Line = {
    send(frame) {
      // Now: what is meant may change before the socket stands
      const packed = packFrame(frame);
      if (socket.readyState === WebSocket.CONNECTING) void opened.then(() => socket.send(packed));
      else socket.send(packed);
    },
    onFrame: (listener) =>
      socket.addEventListener("message", ({ data }) => listener(readFrame(new Uint8Array(data as ArrayBuffer)))),
  };
  announce(line, new Promise((resolve) => socket.addEventListener("close", resolve)), {});
}

/** A page can't see where a file lies, but whoever has started the browser can: it looks at these. */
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
