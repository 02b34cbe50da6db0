/** The filters that people can put on their pictures, pixel by pixel: every browser gives the same picture, in any size. */

type Colours = readonly [red: number, green: number, blue: number];

interface Filter {
  /** 1 keeps the colours, 0 is grey, more is more colourful. At -1 it takes them from the original below, too. */
  readonly colour?: number;
  /** How much of it is brown, 0 to 1. */
  readonly brown?: number;
  readonly contrast?: number;
  readonly light?: Colours;
  /** Added to what is dark and what is light alike. */
  readonly veil?: Colours;
  /** How dark the corners are, 0 to 1. */
  readonly corners?: number;
}

const FILTERS = {
  normal: {},
  vintage: { colour: 0.6, brown: 0.5, contrast: 0.8, light: [1.1, 1, 0.85], veil: [20, 12, 36], corners: 0.25 },
  oldBoot: { brown: 1, contrast: 0.75, light: [1.1, 0.95, 0.75], veil: [24, 10, 0], corners: 0.2 },
  clarity: { colour: 1.4, contrast: 1.6, light: [1.05, 1.05, 1.1] },
  sunrise: { colour: 1.5, light: [1.4, 1.1, 0.7], veil: [20, 4, 0], corners: 0.15 },
  crossProcess: { colour: 1.2, contrast: 1.3, light: [0.9, 1.2, 0.7], veil: [-16, 8, 70] },
  orangePeel: { colour: 2, light: [1.5, 1, 0.4], veil: [10, 0, -10] },
  love: { colour: 0.8, light: [1.4, 0.8, 1.1], veil: [36, 0, 24] },
  jarques: { colour: 0, contrast: 1.4, light: [0.95, 1, 1.1] },
  pinhole: { colour: -1, contrast: 1.1, corners: 0.7 },
} as const satisfies Readonly<Record<string, Filter>>;

export type FilterName = keyof typeof FILTERS;
export const FILTER_NAMES = Object.keys(FILTERS) as readonly FilterName[];

/** How much of the filtered picture lies over the original. */
const STRENGTH = 0.5;
/** What the eye makes of each colour's light. */
const SEEN: Colours = [0.213, 0.715, 0.072];
const BROWN: readonly Colours[] = [
  [0.393, 0.769, 0.189],
  [0.349, 0.686, 0.168],
  [0.272, 0.534, 0.131],
];

/** Changes the pixels in place and answers them. */
export function filterPixels(pixels: ImageData, name: FilterName): ImageData {
  if (name === "normal") return pixels;
  const { corners = 0, ...filter }: Filter = FILTERS[name];
  const [red, green, blue] = rowsOf(filter);
  const { data, width, height } = pixels;
  for (let y = 0, at = 0; y < height; y++) {
    const down = ((2 * y) / height - 1) ** 2;
    for (let x = 0; x < width; x++, at += 4) {
      const r = data[at] ?? 0;
      const g = data[at + 1] ?? 0;
      const b = data[at + 2] ?? 0;
      const away = (((2 * x) / width - 1) ** 2 + down) / 2;
      const shade = 1 - corners * away * away;
      data[at] = mixed(r, red[0] * r + red[1] * g + red[2] * b + red[3]) * shade;
      data[at + 1] = mixed(g, green[0] * r + green[1] * g + green[2] * b + green[3]) * shade;
      data[at + 2] = mixed(b, blue[0] * r + blue[1] * g + blue[2] * b + blue[3]) * shade;
    }
  }
  return pixels;
}

function mixed(before: number, after: number): number {
  return before + (Math.min(Math.max(after, 0), 255) - before) * STRENGTH;
}

type Row = readonly [red: number, green: number, blue: number, more: number];

/** All that a filter does to colours, as one sum for each of them. */
function rowsOf({ colour = 1, brown = 0, contrast = 1, light = [1, 1, 1], veil = [0, 0, 0] }: Filter): [Row, Row, Row] {
  const row = (own: 0 | 1 | 2): Row => {
    const part = (from: 0 | 1 | 2) => {
      const coloured = SEEN[from] * (1 - colour) + (own === from ? colour : 0);
      return (coloured * (1 - brown) + (BROWN[own]?.[from] ?? 0) * brown) * contrast * light[own];
    };
    return [part(0), part(1), part(2), 128 * (1 - contrast) * light[own] + veil[own]];
  };
  return [row(0), row(1), row(2)];
}
