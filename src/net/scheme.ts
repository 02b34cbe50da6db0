/** How a proxy is talked to. */

/** Only on this computer without a certificate: where the configuration says so, and where somebody has typed "localhost". */
export function schemeOf({
  host,
  ssl,
}: {
  readonly host: string;
  readonly ssl?: boolean | undefined;
}): "http" | "https" {
  const isPlain =
    (ssl === false || (ssl === undefined && host === "localhost")) &&
    /^(?:localhost|.+\.localhost|127(?:\.\d+){3}|\[::1\])$/.test(host);
  return isPlain ? "http" : "https";
}
