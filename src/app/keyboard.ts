/** The keyboard on the screen. Phones bring it before the first screen, tablets in a browser after that. */
import { Keyboard } from "../page/phone/keyboard";
import type { CorvellaApplication } from "./application";

export function followKeyboard({ apps, mobile, sdk, shell }: CorvellaApplication): void {
  mobile.keyboard = new Keyboard(shell, {
    theme: () => sdk.theme.current,
    keyboardChanged: (height) => apps.emit("keyboard", { height }),
  });
  mobile.keyboard.init();
}
