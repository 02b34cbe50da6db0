/** How a proxy is talked to. */

/** Only on this computer, and only where the configuration says so, without a certificate. */
export function schemeOf({
  host,
  ssl,
}: {
  readonly host: string;
  readonly ssl?: boolean | undefined;
}): "http" | "https" {
  const isPlain = ssl === false && /^(?:localhost|.+\.localhost|127(?:\.\d+){3}|\[::1\])$/.test(host);
  return isPlain ? "http" : "https";
}
