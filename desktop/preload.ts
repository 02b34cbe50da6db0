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
    // Only what was chosen: the page itself can't say this
    if (path) await ipcRenderer.invoke("chosen", path);
    return path;
  },
  zoom: (factor) => webFrame.setZoomFactor(factor),
};
contextBridge.exposeInMainWorld("corvellaLine", line);
