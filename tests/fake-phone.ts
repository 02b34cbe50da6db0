/** A phone's shell for tests: it notes what it is told to do, and says what a test lets it say. */
import type { LibraryPhoto, Shell, ShellPlugins } from "../src/page/shell";

type Listener = (...words: never[]) => void;

/** A JPEG of 8 × 8 points. */
export const PHOTO = [
  "/9j/4AAQSkZJRgABAQAAAQABAAD/2wBDAFA3PEY8MlBGQUZaVVBfeMiCeG5uePWvuZHI////////////////////////////////",
  "////////////////////2wBDAVVaWnhpeOuCguv/////////////////////////////////////////////////////////////",
  "////////////wAARCAAIAAgDASIAAhEBAxEB/8QAFQABAQAAAAAAAAAAAAAAAAAAAAP/xAAUEAEAAAAAAAAAAAAAAAAAAAAA/8QA",
  "FQEBAQAAAAAAAAAAAAAAAAAAAwT/xAAUEQEAAAAAAAAAAAAAAAAAAAAA/9oADAMBAAIRAxEAPwCoCYr/2Q==",
].join("");

export class FakePhone implements Shell {
  readonly kind = "phone";
  readonly television = false;
  readonly ready = Promise.resolve();
  readonly plugins: ShellPlugins;
  /** What the plugins answer, by their name and operation; a failure when it is an error. */
  readonly answers: Record<string, unknown> = {};
  /** Push messages that the person has pressed before the app ran. */
  readonly pressed: unknown[] = [];
  /** How its Tor is set. */
  readonly tor = { torMode: "NEVER", torState: "STOPPED", bridgeType: "NONE" };
  #calls: string[] = [];
  readonly #listeners = new Map<string, Listener[]>();

  /** Plugins named in `missing` are not installed. */
  constructor(
    readonly ios = false,
    missing: readonly (keyof ShellPlugins)[] = [],
  ) {
    const all = this.#plugins();
    for (const name of missing) delete all[name];
    this.plugins = all;
  }

  /** Everything that was done since the last question, as "plugin.operation(arguments)". */
  calls(): readonly string[] {
    return this.#calls.splice(0);
  }

  /** Lets a plugin report: `say("keyboard.onShow", 200)`. */
  say(event: string, ...words: readonly unknown[]): void {
    for (const listener of this.#listeners.get(event) ?? []) listener(...(words as never[]));
  }

  #plugins(): { -readonly [Name in keyof ShellPlugins]: ShellPlugins[Name] } {
    const does =
      (name: string) =>
      (...words: readonly unknown[]): void => {
        this.#calls.push(`${name}(${words.map((word) => JSON.stringify(word)).join(", ")})`);
      };
    const answers =
      <Answer>(name: string, usual: Answer) =>
      async (...words: readonly unknown[]): Promise<Answer> => {
        does(name)(...words);
        const answer = await (name in this.answers ? this.answers[name] : usual);
        if (answer instanceof Error) throw answer;
        return answer as Answer;
      };
    const hears = (name: string) => (listener: Listener) => {
      this.#listeners.set(name, [...(this.#listeners.get(name) ?? []), listener]);
    };
    return {
      statusBar: {
        hide: does("statusBar.hide"),
        show: does("statusBar.show"),
        overlay: does("statusBar.overlay"),
        icons: does("statusBar.icons"),
        insets: hears("statusBar.insets"),
      },
      navigationBar: {
        hide: does("navigationBar.hide"),
        show: does("navigationBar.show"),
        background: does("navigationBar.background"),
      },
      keyboard: {
        panAdjust: does("keyboard.panAdjust"),
        style: does("keyboard.style"),
        disableScroll: does("keyboard.disableScroll"),
        onShow: hears("keyboard.onShow"),
        onHide: hears("keyboard.onHide"),
      },
      pictureInPicture: {
        supported: answers("pictureInPicture.supported", "true"),
        isHere: answers("pictureInPicture.isHere", "false"),
        enter: answers("pictureInPicture.enter", "entered"),
        leave: answers("pictureInPicture.leave", undefined),
        onChange: hears("pictureInPicture.onChange"),
      },
      actionSheet: { show: answers("actionSheet.show", 1) },
      haptics: { impact: does("haptics.impact") },
      tor: {
        settings: () => this.tor,
        configure: async (change) => {
          does("tor.configure")(change);
          Object.assign(this.tor, change);
        },
      },
      vibrate: does("vibrate"),
      keepAwake: { on: does("keepAwake.on"), off: does("keepAwake.off") },
      background: {
        defaults: does("background.defaults"),
        enable: does("background.enable"),
        disable: does("background.disable"),
        onActivate: hears("background.onActivate"),
        keepWebViewRunning: does("background.keepWebViewRunning"),
        moveToBackground: does("background.moveToBackground"),
      },
      ownLinks: { onOpen: hears("ownLinks.onOpen") },
      sharedIn: {
        onIntent: hears("sharedIn.onIntent"),
        load: answers("sharedIn.load", "QUJD"),
        leave: does("sharedIn.leave"),
      },
      orientation: {
        lock: does("orientation.lock"),
        unlock: does("orientation.unlock"),
        onChange: hears("orientation.onChange"),
      },
      audioRoute: { set: does("audioRoute.set") },
      photoLibrary: {
        access: answers("photoLibrary.access", "full"),
        request: answers("photoLibrary.request", "full"),
        openSettings: does("photoLibrary.openSettings"),
        choose: answers("photoLibrary.choose", "limited"),
        read: async (size, chunk) => {
          const photos = await answers("photoLibrary.read", [{ id: "1" }, { id: "2" }, { id: "3" }])(size);
          chunk(photos, true);
        },
        thumbnail: answers("photoLibrary.thumbnail", photo()),
        photo: answers("photoLibrary.photo", photo()),
        save: answers<LibraryPhoto | undefined>("photoLibrary.save", undefined),
      },
      camera: {
        start: answers("camera.start", undefined),
        stop: answers("camera.stop", undefined),
        sizes: answers("camera.sizes", [
          { width: 640, height: 480 },
          { width: 4000, height: 3000 },
          { width: 1600, height: 1200 },
        ]),
        take: answers("camera.take", PHOTO),
      },
      files: {
        write: async (place, name, data) => {
          const { url } = await answers("files.write", { url: `file:///Download/${name}` })(place, name, data.type);
          return { url };
        },
        refreshGallery: does("files.refreshGallery"),
      },
      packages: {
        installer: answers("packages.installer", "com.android.vending"),
        download: async (address, progress) => {
          progress(50);
          await answers("packages.download", undefined)(address);
        },
        install: answers("packages.install", undefined),
      },
      webView: { describe: answers("webView.describe", {}), onLowMemory: hears("webView.onLowMemory") },
      push: {
        application: "org.corvella.app",
        allowed: answers("push.allowed", true),
        ask: answers("push.ask", true),
        token: answers("push.token", "a phone's token"),
        onMessage: (listener) => {
          hears("push.onMessage")(listener);
          for (const message of this.pressed.splice(0)) listener(message);
        },
        onToken: hears("push.onToken"),
      },
      onResume: hears("onResume"),
    };
  }
}

function photo(): Blob {
  return new Blob([Uint8Array.from(atob(PHOTO), (character) => character.charCodeAt(0))], { type: "image/jpeg" });
}
