/** Whether a film may start by itself in this browser. */

/** Strict browsers let a film start by itself only after the person has started one. */
export function getAutoPlayValue(
  value: boolean,
  hasPlayed: boolean,
  browser: Pick<Navigator, "userAgent" | "platform" | "maxTouchPoints"> = navigator,
): boolean {
  const { userAgent, platform, maxTouchPoints } = browser;
  const isPhone = /iPad|iPhone|iPod/.test(platform) || (maxTouchPoints > 2 && platform.includes("MacIntel"));
  const isStrict = isPhone || /^(?:(?!chrome|android).)*safari/i.test(userAgent);
  return value && (!isStrict || hasPlayed);
}
