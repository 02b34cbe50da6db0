/**
 * The application's colours: light, dark or gray, the same in all tabs and for all that draws beside the page's styles.
 */
import type { Application } from "../../frame/application";

declare module "../../frame/services" {
  interface PlatformSdk {
    readonly theme: Themes;
  }
}

type App = Pick<Application, "apps" | "deviceStorage" | "localization" | "mobile" | "module" | "platform" | "sdk">;

export type ThemeKey = "white" | "black" | "gray";

interface Theme {
  readonly name: string;
  readonly class: string;
  readonly color: string;
  readonly media: string;
  /** The root element's attribute `theme`. */
  readonly rootid: string;
}

const STORED = "usertheme";
const METAS = ["theme-color", "msapplication-navbutton-color", "apple-mobile-web-app-status-bar-style"];

export class Themes {
  readonly #app: App;
  readonly default = "white";
  current: ThemeKey = "white";

  constructor(app: App) {
    this.#app = app;
    // The page's own script has already shown it, before anything was drawn
    this.current = this.#stored();
  }

  get all(): Readonly<Record<ThemeKey, Theme>> {
    const { e } = this.#app.localization;
    const dark = "(prefers-color-scheme: dark)";
    const light = "(prefers-color-scheme: light)";
    return {
      white: { name: e("e13266"), class: "stwhite", color: "#ffffff", media: light, rootid: "" },
      black: { name: e("e13267"), class: "stblack", color: "#1e2235", media: dark, rootid: "black" },
      gray: { name: e("gray"), class: "stgray", color: "#1e1d1a", media: dark, rootid: "gray" },
    };
  }

  /** Applies the stored theme and follows changes that are made in other tabs. */
  load(): void {
    this.set(this.#stored());
    for (const change of ["create", "change"] as const)
      this.#app.sdk.syncStorage.on(change, STORED, ({ newValue }) => {
        if (this.#isTheme(newValue)) this.set(newValue);
      });
  }

  set(value: ThemeKey = this.current): void {
    const { platform, mobile, apps, deviceStorage } = this.#app;
    if (this.#isTheme(value)) {
      const theme = this.all[value];
      const isNew = value !== this.current;
      this.current = value;
      platform.matrixchat.changeTheme(value);
      mobile.keyboard?.style();
      deviceStorage.setItem(STORED, value);
      document.documentElement.setAttribute("theme", theme.rootid);
      for (const name of METAS) document.querySelector(`meta[name="${name}"]`)?.setAttribute("content", theme.color);
      apps.emit("theme", theme);
      if (isNew) void this.#app.module("menu")?.restart();
    }
    mobile.statusbar.apply();
  }

  /** A colour or measure of the present theme, by the name of its custom property. */
  getstyle(name: string): string {
    return getComputedStyle(document.documentElement).getPropertyValue(name);
  }

  #stored(): ThemeKey {
    const stored = this.#app.deviceStorage.getItem(STORED);
    return this.#isTheme(stored) ? stored : this.default;
  }

  #isTheme(value: string | null): value is ThemeKey {
    return value === "white" || value === "black" || value === "gray";
  }
}
