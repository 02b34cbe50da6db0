/** Runs in Electron's windows before the page, and hands it the line to the process. */
import { contextBridge, ipcRenderer, webFrame, webUtils } from "electron";
import type { ShellLine } from "./shell-page";

const line: ShellLine = {
  send: (frame) => ipcRenderer.send("frame", frame),
  onFrame(listener) {
    ipcRenderer.on("frame", (_, frame: unknown) => listener(frame));
    // A page that is loaded anew begins anew in the process, too
    ipcRenderer.send("join");
  },
  async pathOf(file) {
    const path = webUtils.getPathForFile(file);
    // Pages reach only files that were chosen. This script says which: the page itself could name any file
    if (path) await ipcRenderer.invoke("chosen", path);
    return path;
  },
  zoom: (factor) => webFrame.setZoomFactor(factor),
};
contextBridge.exposeInMainWorld("corvellaLine", line);
