/** Follows the keyboard on the screen: in the phone's shell from before the first screen on, in browsers after it. */
import { Keyboard } from "../page/phone/keyboard";
import type { CorvellaApplication } from "./application";

export function followKeyboard({ apps, mobile, sdk, shell }: CorvellaApplication): void {
  mobile.keyboard = new Keyboard(shell, {
    theme: () => sdk.theme.current,
    keyboardChanged: (height) => apps.emit("keyboard", { height }),
  });
  mobile.keyboard.init();
}
