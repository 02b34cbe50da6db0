/**
 * Makes the films of the world that is on show, with Chromium and ffmpeg: the drawings of `localnet/pictures`, in which the camera goes to and
 * fro and parts move. Run it only to make other films: `node localnet/films/animate.mjs`, with names of pictures for these alone.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright-core";
import { findTestBrowser } from "../../scripts/setup.mjs";

const SECONDS = 24;
const RATE = 10;
/** Each begins with a whole picture, which takes more room than all that moves after it. */
const PIECES = 2;
/** `quality` is better where it is lower. `most` is how many thousand bits a second may take. */
const SIZES = [
  { height: 144, quality: 39, most: 7 },
  { height: 540, quality: 40, most: 25 },
];
const AT_ONCE = 6;
/** Pictures and sound lie apart, and begin at the same time. */
const FRAGMENTS = "frag_keyframe+empty_moov+default_base_moof+separate_moof+negative_cts_offsets+skip_trailer";

/**
 * What moves, by its place in the drawing: `at` names the first and the last element, and `each` how many of them move as one. They go `x` and
 * `y` to both sides and lean by `tilt` degrees, `waves` times in a film. `spin` is how often they turn round; what goes `through` leaves the
 * picture on one side and comes back on the other; `glow` is how much of its light comes and goes.
 */
const PARTS = {
  bees: [{ at: [74, 76], x: 40, y: 24, tilt: 9, waves: 3 }],
  boats: [{ at: [6, 8], x: 24, y: 3, tilt: 3, waves: 3 }],
  books: [],
  bowls: [{ at: [7, 8], each: 2, tilt: 3, waves: 3 }],
  coast: [
    { at: [4, 8], x: 30, waves: 1 },
    { at: [9, 11], each: 3, through: 1300 },
  ],
  dunes: [{ at: [3, 3], y: 40, waves: 1 }],
  film: [
    { at: [2, 2], x: 60, y: -13, waves: 1 },
    { at: [3, 3], x: -60, y: -10, waves: 1 },
  ],
  flowers: [{ at: [20, 27], x: 5, tilt: 6, waves: 2 }],
  gears: [
    // Each goes on by three of its teeth
    { at: [2, 2], spin: 3 / 18 },
    { at: [6, 6], spin: -3 / 16 },
    { at: [10, 10], spin: -3 / 12 },
    { at: [14, 14], spin: 3 / 11 },
  ],
  guitar: [{ at: [3, 3], tilt: 2, waves: 2 }],
  harbour: [
    { at: [8, 53], x: 14, waves: 2 },
    { at: [55, 57], each: 3, through: 1100 },
  ],
  hills: [
    { at: [4, 8], x: 24, waves: 1 },
    { at: [11, 12], each: 2, through: 1200 },
  ],
  jars: [],
  loaf: [],
  night: [
    { at: [4, 4], glow: 0.6, waves: 6 },
    { at: [8, 8], glow: 0.4, waves: 5 },
  ],
  olives: [{ at: [4, 39], tilt: 5, waves: 3 }],
  peppers: [{ at: [2, 19], tilt: 4, waves: 1 }],
  piano: [{ at: [40, 53], each: 2, y: 9, waves: 8 }],
  press: [{ at: [2, 33], tilt: 5, waves: 1 }],
  radio: [{ at: [46, 46], x: 8, glow: 0.9, waves: 8 }],
  river: [
    { at: [19, 22], x: 30, waves: 2 },
    { at: [24, 32], each: 9, x: 130, y: 3, waves: 1 },
  ],
  rolls: [],
  roofs: [
    { at: [4, 4], glow: 0.5, waves: 3 },
    { at: [6, 6], glow: 0.5, waves: 5 },
    { at: [8, 8], glow: 0.3, waves: 4 },
  ],
  saturn: [
    { at: [3, 3], glow: 0.5, waves: 5 },
    { at: [5, 5], tilt: 4, waves: 1 },
    { at: [6, 7], x: 60, y: -16, waves: 1 },
  ],
  startrails: [{ at: [2, 2], glow: 0.5, waves: 2 }],
  tide: [{ at: [2, 13], each: 2, y: 16, waves: 4 }],
  tiles: [],
  tools: [],
  train: [{ at: [9, 45], each: 37, through: 1250 }],
  // Its spokes look the same after each seventh of a turn
  wheel: [{ at: [5, 5], spin: 1 / 7 }],
};

/** In these so much moves that the camera stands still. Otherwise they would take too much room. */
const STILL = new Set([
  "bees",
  "film",
  "flowers",
  "gears",
  "harbour",
  "olives",
  "peppers",
  "press",
  "saturn",
  "tide",
  "wheel",
]);

const browser = await chromium.launch({ executablePath: findTestBrowser() });
const folder = await mkdtemp(join(tmpdir(), "films-"));
try {
  const waiting = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(PARTS);
  const work = async () => {
    for (let name = waiting.shift(); name !== undefined; name = waiting.shift()) await film(name);
  };
  await Promise.all(Array.from({ length: AT_ONCE }, work));
} finally {
  await browser.close();
  await rm(folder, { recursive: true });
}

async function film(name) {
  const drawing = await readFile(join(import.meta.dirname, `../pictures/${name}.svg`), "utf8");
  const page = await browser.newPage();
  await page.evaluate(open, {
    drawing,
    parts: PARTS[name],
    reach: STILL.has(name) ? 0 : 36,
    height: SIZES.at(-1).height,
  });
  const made = SIZES.map(({ height }) => join(folder, `${name}-${height}.mp4`));
  const sizes = SIZES.flatMap(({ height, quality, most }, index) => [
    ...`-map 0:v -map 1:a -t ${SECONDS} -c:a copy -s ${(height * 16) / 9}x${height}`.split(" "),
    ...`-c:v libx264 -profile:v main -pix_fmt yuv420p -preset veryslow -tune animation -crf ${quality}`.split(" "),
    ...`-maxrate ${most}k -bufsize ${6 * most}k -g ${(SECONDS * RATE) / PIECES} -sc_threshold 0`.split(" "),
    "-x264-params",
    "qcomp=0.8:psy-rd=0,0:aq-mode=0",
    "-movflags",
    FRAGMENTS,
    made[index],
  ]);
  const sound = join(import.meta.dirname, "180.mp4");
  const input = ["-f", "image2pipe", "-framerate", RATE, "-i", "-", "-i", sound];
  const encoder = spawn("ffmpeg", ["-v", "error", ...input, ...sizes].map(String), {
    stdio: ["pipe", "inherit", "inherit"],
  });
  const ended = once(encoder, "close");
  for (let picture = 0; picture < SECONDS * RATE; picture += 1) {
    const painted = await page.evaluate((turn) => globalThis.paint(turn), picture / RATE / SECONDS);
    if (!encoder.stdin.write(Buffer.from(painted, "base64"))) await once(encoder.stdin, "drain");
  }
  encoder.stdin.end();
  await ended;
  await page.close();
  for (const [index, { height }] of SIZES.entries()) {
    const { pictures, sounds } = split(await readFile(made[index]));
    await writeFile(join(import.meta.dirname, `pictures/${name}-${height}.mp4`), pictures);
    // All have the same
    await writeFile(join(import.meta.dirname, "pictures/sound.mp4"), sounds);
    console.log(`${name}, ${height}: ${pictures.length} bytes`);
  }
}

/** Parts the sound, which is the second track, from everything else. */
function split(bytes) {
  const [pictures, sounds] = [[], []];
  let track = 1;
  for (let start = 0; start < bytes.length;) {
    const end = start + bytes.readUInt32BE(start);
    // The number of the track stands in the fragment's third box
    if (bytes.toString("latin1", start + 4, start + 8) === "moof") track = bytes.readUInt32BE(start + 44);
    (track === 1 ? pictures : sounds).push(bytes.subarray(start, end));
    start = end;
  }
  return { pictures: Buffer.concat(pictures), sounds: Buffer.concat(sounds) };
}

/**
 * Runs in the page. `paint` draws the film as it is after this part of its time; its end is its beginning. The camera goes `reach` points of the
 * film to both sides.
 */
function open({ drawing, parts, reach, height }) {
  const svg = new DOMParser().parseFromString(drawing, "image/svg+xml").documentElement;
  const { width: wide, height: high } = svg.viewBox.baseVal;
  const children = [...svg.children];
  const moving = parts.flatMap(({ at: [first, last], each = 1, ...way }) => {
    const groups = [];
    for (let place = first - 1; place < last; place += each) {
      const group = document.createElementNS("http://www.w3.org/2000/svg", "g");
      children[place].before(group);
      group.append(...children.slice(place, place + each));
      groups.push({ group, way, late: groups.length });
    }
    return groups;
  });
  const canvas = Object.assign(document.createElement("canvas"), { width: (height * 16) / 9, height });
  const isUpright = high / wide > 9 / 16;
  const seen = isUpright
    ? Math.min((wide * 9) / 16, high / (1 + (2 * reach) / height))
    : Math.min(high, (wide * 9) / 16 / (1 + (2 * reach) / canvas.width));
  globalThis.paint = async (turn) => {
    const angle = turn * 2 * Math.PI;
    for (const { group, way, late } of moving) {
      const { x = 0, y = 0, tilt = 0, waves = 1, spin = 0, through = 0, glow = 0 } = way;
      // Each begins where the drawing has it
      const wave = Math.sin(waves * angle) * (late % 2 === 0 ? 1 : -1);
      const far = through * 2 * (((turn + 0.5) % 1) - 0.5);
      group.style = `transform-box: fill-box; transform-origin: center; opacity: ${1 - glow * Math.sin((waves * angle) / 2) ** 2};
        transform: translate(${x * wave + far}px, ${y * wave}px) rotate(${tilt * wave + spin * turn * 360}deg)`;
    }
    // Even nearly all the way, and soft where it turns back. Half points keep the film small
    const way = Math.round((Math.asin(0.97 * Math.sin(angle)) / Math.asin(0.97)) * reach * 2) / 2;
    const move = (way * seen) / height;
    const [left, top] = [(wide - (seen * 16) / 9) / 2, (high - seen) / 2];
    svg.setAttribute(
      "viewBox",
      `${left + (isUpright ? 0 : move)} ${top + (isUpright ? move : 0)} ${(seen * 16) / 9} ${seen}`,
    );
    svg.setAttribute("width", canvas.width);
    svg.setAttribute("height", height);
    const image = Object.assign(new Image(), { src: `data:image/svg+xml,${encodeURIComponent(svg.outerHTML)}` });
    await image.decode();
    canvas.getContext("2d").drawImage(image, 0, 0);
    return canvas.toDataURL().replace(/^.*,/, "");
  };
}
