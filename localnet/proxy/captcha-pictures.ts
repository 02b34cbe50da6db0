/** Draws the pictures that people read a captcha's word from. */

export interface Hexagons {
  /** For each moment the pictures of all tiles. */
  readonly frames: readonly (readonly string[])[];
  /** For each moment the board's background. */
  readonly overlay: readonly string[];
}

const BOARD = 288;
const TILE = 96;
/** Upper left corners of the tiles on the application's board. */
const PLACES = [
  [17.57, 96],
  [59.14, 24],
  [100.71, 96],
  [59.14, 168],
  [142.28, 24],
  [183.85, 96],
  [142.28, 168],
] as const;
const MOMENTS = 4;
const LETTER = `font-family="Georgia, serif" font-weight="700" fill="#1c3044"`;

export function drawWord(word: string): string {
  const letters = word.split("").map((letter, place) => {
    const [x, y] = [34 + place * 34, 54 + (place % 2 ? -6 : 5)];
    return `<text x="${x}" y="${y}" font-size="40" ${LETTER} transform="rotate(${place % 2 ? 11 : -9} ${x} ${y})">${letter}</text>`;
  });
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 260 84" width="260" height="84">` +
    `<rect width="260" height="84" rx="12" fill="#e4ecf2"/>` +
    `<path d="M8 30q60 40 122 8t122 12M8 64q70-36 130-8t114-20" fill="none" stroke="#7f9bb3" stroke-width="2"/>` +
    `${letters.join("")}</svg>`
  );
}

/** Cuts a moving picture with the word in its middle into tiles, each turned back by its angle. */
export function drawHexagons(word: string, angles: readonly number[]): Hexagons {
  const moments = Array.from({ length: MOMENTS }, (_, moment) => scene(moment));
  const title = `<text x="${BOARD / 2}" y="157" font-size="44" letter-spacing="5" text-anchor="middle" ${LETTER}>${word}</text>`;
  return {
    frames: moments.map((picture) =>
      PLACES.map(([left, top], tile) => {
        const turned = `rotate(${-(angles[tile] ?? 0)} ${TILE / 2} ${TILE / 2}) translate(${-left} ${-top})`;
        return image(TILE, `<g transform="${turned}">${picture}${title}</g>`);
      }),
    ),
    overlay: moments.map((picture) => image(BOARD, `<g opacity=".2">${picture}</g>`)),
  };
}

/** Sun, hills and a boat on its way. */
function scene(moment: number): string {
  const x = 70 + moment * 12;
  return (
    `<rect width="${BOARD}" height="${BOARD}" fill="#f6dcae"/><circle cx="188" cy="70" r="30" fill="#e8884f"/>` +
    `<path d="M0 130q70-60 140-20t148-30v208H0Z" fill="#cfe0cf"/><path d="M0 190h${BOARD}v98H0Z" fill="#8fb8cf"/>` +
    `<path d="M${x} 214h56l-12 18h-32ZM${x + 26} 208v-34l24 34Z" fill="#8c3b2e"/>`
  );
}

function image(size: number, content: string): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">${content}</svg>`;
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString("base64")}`;
}
