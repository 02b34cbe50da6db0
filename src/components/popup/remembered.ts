/** What the device remembers of popups. */
import type { Screen } from "../../frame/screen";

type Remembering = Pick<Screen, "app">;

export function neverAgain({ app }: Remembering, key: string): void {
  app.deviceStorage.setItem(`popup_${key}`, "true");
}

export function isDeclined({ app }: Remembering, key: string): boolean {
  return Boolean(app.deviceStorage.getItem(`popup_${key}`));
}

export function rememberShowing({ app }: Remembering, key: string): void {
  app.deviceStorage.setItem(`popup_showed_${key}`, new Date().toString());
}

/** The time of the last showing in milliseconds, 0 for never. */
export function lastShowing({ app }: Remembering, key: string): number {
  return Date.parse(app.deviceStorage.getItem(`popup_showed_${key}`) ?? "") || 0;
}
