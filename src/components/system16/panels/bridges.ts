/** Lines by which Tor finds its bridges, in the forms of its project. */

const IPV4 = String.raw`(?:\d{1,3}\.){3}\d{1,3}:\d{1,5}`;
const ADDRESS = String.raw`(?:${IPV4}|\[[\da-fA-F:]+\]:\d{1,5})`;
const FINGERPRINT = String.raw`[\da-fA-F]{40}`;
const URL = String.raw`url=https?:\/\/\S+`;

const FORMS = [
  ["obfs3", ADDRESS, FINGERPRINT],
  ["obfs4", ADDRESS, FINGERPRINT, String.raw`cert=[a-zA-Z\d+/=]+`, String.raw`iat-mode=\d+`],
  ["webtunnel", ADDRESS, FINGERPRINT, URL],
  ["webtunnel", ADDRESS, FINGERPRINT, URL, String.raw`ver=\d+\.\d+\.\d+`],
  ["meek_lite", IPV4, URL, String.raw`front=[a-zA-Z\d.-]+`],
  ["meek_lite", IPV4, URL, String.raw`front=[a-zA-Z\d.-]+`, String.raw`utls=\S+`],
  [ADDRESS, FINGERPRINT],
].map((parts) => new RegExp(`^${parts.join(String.raw`[ \t]+`)}$`));

/** The lines of a text, without blanks around them and without empty ones. */
export function bridgesIn(text: string): readonly string[] {
  return text
    .split(/\r\n|\r|\n/)
    .map((line) => line.trim())
    .filter(Boolean);
}

export function isBridge(line: string): boolean {
  return FORMS.some((form) => form.test(line));
}
