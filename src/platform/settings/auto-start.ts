/** Whether the desktop application starts with the computer. Its shell sees to that, and knows. */
import type { DesktopChannels } from "../../page/desktop-channels";
import { desktopRequest } from "../../page/desktop-request";
import type { Choice } from "./user-settings";

declare module "../../page/desktop-channels" {
  interface Channels {
    "electron-autoLaunchManage": { told: { readonly enable: boolean } };
  }
}

/** Milliseconds to wait for the shell, which may never answer. */
const PATIENCE = 3000;

/** The application starts with the computer until somebody chooses otherwise. `save` keeps the setting. */
export async function askForAutoStart(
  channels: DesktopChannels,
  autostart: { value: Choice },
  save: () => void,
): Promise<void> {
  if (autostart.value === undefined) {
    autostart.value = true;
    startWithComputer(channels, true);
    save();
  }
  const unanswered = new Promise<boolean>((resolve) => setTimeout(() => resolve(autostart.value === true), PATIENCE));
  const answer = desktopRequest(channels, "autoLaunchIsEnabled").then(Boolean);
  autostart.value = await Promise.race([answer, unanswered]).catch(() => unanswered);
}

export function startWithComputer(channels: DesktopChannels, enable: boolean): void {
  channels.send("electron-autoLaunchManage", { enable });
}
