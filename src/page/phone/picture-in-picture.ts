/** The system's picture-in-picture mode: the whole app shrinks to a small window that shows one element of the page. */
import type { Shell } from "../shell";
import { rifticker } from "../ticker";
import "./picture-in-picture.css";

export interface PictureInPictureHost {
  /** The mode has changed; `enabled` tells which way. */
  changePip(): void;
  /** The system has put its bars back. */
  restoreBars(): void;
}

const WIDTH = 400;

export class SystemPictureInPicture {
  readonly #shell: Shell;
  readonly #host: PictureInPictureHost;
  #loading = false;
  /** What the small window shows. */
  element: Element | undefined;
  enabled = false;

  constructor(shell: Shell, host: PictureInPictureHost) {
    this.#shell = shell;
    this.#host = host;
  }

  async supported(): Promise<boolean> {
    const { pictureInPicture } = this.#shell.plugins;
    if (!pictureInPicture || this.#shell.ios) return false;
    return pictureInPicture.supported().then(isOn, () => false);
  }

  /** Leaves the mode if it has outlived the page that entered it. */
  async checkIfHere(): Promise<void> {
    const { pictureInPicture } = this.#shell.plugins;
    if (!pictureInPicture?.leave) return;
    if (await pictureInPicture.isHere().then(isOn, () => false)) await pictureInPicture.leave().catch(() => {});
  }

  /** Enters the mode with an element, or with the page as it is. Nothing happens while an earlier request runs. */
  async enable(element?: HTMLElement): Promise<unknown> {
    const { pictureInPicture } = this.#shell.plugins;
    if (this.#loading || !pictureInPicture?.enter) return undefined;
    const ratio = element ? element.offsetHeight / element.offsetWidth : 1;
    this.#loading = true;
    try {
      const answer = await pictureInPicture.enter(WIDTH, WIDTH * (Number.isFinite(ratio) && ratio > 0 ? ratio : 1));
      this.#show(element);
      return answer;
    } finally {
      this.#loading = false;
    }
  }

  init(): void {
    this.#shell.plugins.pictureInPicture?.onChange((mode) => {
      const enabled = isOn(mode);
      this.enabled = enabled;
      rifticker.add(() => document.documentElement.classList.toggle("pipmode", enabled));
      if (!enabled) {
        this.#show(undefined);
        this.#host.restoreBars();
      }
      this.#host.changePip();
    });
    void this.checkIfHere();
  }

  #show(element: Element | undefined): void {
    const before = this.element;
    this.element = element;
    rifticker.add(() => {
      before?.classList.remove("pipped");
      element?.classList.add("pipped");
    });
  }
}

/** The plugin answers in words. */
function isOn(answer: string): boolean {
  return answer === "true";
}
