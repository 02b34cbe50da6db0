/**
 * Makes the test film beside this file with Chromium alone: 24 seconds with sound in two sizes, cut into pieces that HLS can address.
 * Run it only to make another film: `node localnet/films/make.mjs`.
 */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { chromium } from "playwright-core";
import { findTestBrowser } from "../../scripts/setup.mjs";

const SECONDS = 24;
const PIECE = 2;
const SIZES = [
  { height: 90, bits: 24_000 },
  { height: 180, bits: 60_000 },
];

const browser = await chromium.launch({
  executablePath: findTestBrowser(),
  args: ["--autoplay-policy=no-user-gesture-required"],
});
try {
  const page = await browser.newPage();
  const films = await page.evaluate(record, { sizes: SIZES, seconds: SECONDS, piece: PIECE });
  for (const [index, { height }] of SIZES.entries()) {
    const film = Buffer.from(films[index] ?? "", "base64");
    await writeFile(join(import.meta.dirname, `${height}.mp4`), film);
    await writeFile(join(import.meta.dirname, `${height}.m3u8`), playlist(film, `${height}.mp4`));
    console.log(`${height}: ${film.length} bytes`);
  }
} finally {
  await browser.close();
}

/** Runs in the page: a boat crosses a harbour while the light goes round, and waves come and go. */
async function record({ sizes, seconds, piece }) {
  const sound = new AudioContext();
  const noise = sound.createBuffer(1, 4 * sound.sampleRate, sound.sampleRate);
  const drops = noise.getChannelData(0);
  for (let drop = 0; drop < drops.length; drop += 1) drops[drop] = Math.random() * 2 - 1;
  const sea = Object.assign(sound.createBufferSource(), { buffer: noise, loop: true });
  const [far, quiet, out] = [sound.createBiquadFilter(), sound.createGain(), sound.createMediaStreamDestination()];
  far.frequency.value = 400;
  for (let wave = 0; wave < seconds + 6; wave += 6) {
    quiet.gain.setValueAtTime(0.03, wave);
    quiet.gain.linearRampToValueAtTime(0.2, wave + 2);
    quiet.gain.linearRampToValueAtTime(0.03, wave + 6);
  }
  sea.connect(far).connect(quiet).connect(out);
  sea.start();
  const canvases = sizes.map(({ height }) =>
    Object.assign(document.createElement("canvas"), { width: (height * 16) / 9, height }),
  );
  const start = performance.now();
  const paint = () => {
    const time = (performance.now() - start) / 1000;
    for (const canvas of canvases) {
      const pen = canvas.getContext("2d");
      // All places are those of a picture of 320 by 180
      pen.setTransform(canvas.height / 180, 0, 0, canvas.height / 180, 0, 0);
      const shape = (colour, ...places) => {
        pen.fillStyle = colour;
        pen.beginPath();
        for (const [x, y] of places) pen.lineTo(x, y);
        pen.fill();
      };
      const disc = (colour, x, y, size) => {
        pen.fillStyle = colour;
        pen.beginPath();
        pen.arc(x, y, size, 0, 2 * Math.PI);
        pen.fill();
      };
      const band = (colour, top, height) => shape(colour, [0, top], [320, top], [320, top + height], [0, top + height]);
      band("#4a4a78", 0, 50);
      band("#7a5c86", 50, 30);
      band("#c07a82", 80, 24);
      band("#e8a87c", 104, 16);
      disc("#ffe9b0", 236, 74 + time * 1.6, 16);
      band("#3d3a63", 120, 60);
      for (let wave = 0; wave < 7; wave += 1) {
        const x = 236 + Math.sin(time * 1.3 + wave * 2) * 5;
        const half = 16 - wave * 2;
        shape(
          "#c79a7c",
          [x - half, 126 + wave * 6],
          [x + half, 126 + wave * 6],
          [x + half, 128 + wave * 6],
          [x - half, 128 + wave * 6],
        );
      }
      const reach = Math.cos((time / 6) * 2 * Math.PI) * 170;
      shape("#f3d99a", [64, 50], [64 + reach, 36], [64 + reach, 64]);
      shape("#26213a", [0, 120], [30, 112], [92, 112], [128, 122], [128, 128], [0, 130]);
      shape("#f4ece0", [58, 58], [70, 58], [74, 112], [54, 112]);
      shape("#b8433a", [57, 72], [71, 72], [72.2, 85], [55.8, 85]);
      shape("#26213a", [59, 44], [69, 44], [70, 58], [58, 58]);
      disc("#ffe08a", 64, 50, 4);
      const [x, y] = [110 + time * 7, 138 + Math.sin(time * 1.6) * 1.5];
      shape("#f2a93b", [x, y - 40], [x + 22, y - 4], [x, y - 4]);
      shape("#f4ece0", [x - 2, y - 34], [x - 2, y - 4], [x - 16, y - 4]);
      shape("#1d1a2b", [x - 22, y], [x + 28, y], [x + 20, y + 9], [x - 15, y + 9]);
    }
  };
  paint();
  const timer = setInterval(paint, 100);
  const recorded = canvases.map((canvas, index) => {
    const stream = new MediaStream([...canvas.captureStream(10).getTracks(), ...out.stream.getAudioTracks()]);
    const recorder = new MediaRecorder(stream, {
      mimeType: "video/mp4;codecs=avc1.42E01E,opus",
      videoBitsPerSecond: sizes[index].bits,
      audioBitsPerSecond: 12_000,
      videoKeyFrameIntervalDuration: piece * 1000,
    });
    const ended = new Promise((resolve) => {
      const parts = [];
      recorder.ondataavailable = ({ data }) => parts.push(data);
      recorder.onstop = () => resolve(new Blob(parts));
    });
    recorder.start();
    return { recorder, ended };
  });
  await new Promise((resolve) => setTimeout(resolve, seconds * 1000 + 150));
  for (const { recorder } of recorded) recorder.stop();
  clearInterval(timer);
  return Promise.all(
    recorded.map(async ({ ended }) => {
      const bytes = new Uint8Array(await (await ended).arrayBuffer());
      let text = "";
      for (const byte of bytes) text += String.fromCodePoint(byte);
      return btoa(text);
    }),
  );
}

/** The first boxes are the beginning that every piece needs; each `moof` with what follows it is a piece. */
function playlist(film, name) {
  const boxes = boxesIn(film, 0, film.length);
  const starts = boxes.filter(({ type }) => type === "moof");
  const scale = timescale(film, boxes);
  const times = starts.map((moof) => startOf(film, moof, scale));
  const end = boxes.find(({ type }, index) => type === "mfra" && index > 0)?.start ?? film.length;
  const lines = starts.map(({ start }, index) => {
    const length = (starts[index + 1]?.start ?? end) - start;
    const duration = (times[index + 1] ?? SECONDS) - times[index];
    return `#EXTINF:${Math.max(duration, 0.1).toFixed(3)},\n#EXT-X-BYTERANGE:${length}@${start}\n${name}`;
  });
  return `#EXTM3U
#EXT-X-VERSION:7
#EXT-X-TARGETDURATION:${PIECE + 1}
#EXT-X-MEDIA-SEQUENCE:0
#EXT-X-PLAYLIST-TYPE:VOD
#EXT-X-MAP:URI="${name}",BYTERANGE="${starts[0].start}@0"
${lines.join("\n")}
#EXT-X-ENDLIST
`;
}

function boxesIn(bytes, from, to) {
  const boxes = [];
  for (let start = from; start + 8 <= to;) {
    const size = bytes.readUInt32BE(start) || to - start;
    boxes.push({ type: bytes.toString("latin1", start + 4, start + 8), start, end: start + size });
    start += size;
  }
  return boxes;
}

function inside(bytes, box, type) {
  return boxesIn(bytes, box.start + 8, box.end).filter((one) => one.type === type);
}

/** The number and the time scale of the picture's track, which is the one that has a width. */
function timescale(bytes, boxes) {
  const moov = boxes.find(({ type }) => type === "moov");
  for (const trak of inside(bytes, moov, "trak")) {
    const [tkhd] = inside(bytes, trak, "tkhd");
    if (bytes.readUInt32BE(tkhd.end - 8) === 0) continue;
    const is64 = bytes[tkhd.start + 8] === 1;
    const [mdhd] = inside(bytes, inside(bytes, trak, "mdia")[0], "mdhd");
    return {
      track: bytes.readUInt32BE(tkhd.start + (is64 ? 28 : 20)),
      scale: bytes.readUInt32BE(mdhd.start + (bytes[mdhd.start + 8] === 1 ? 28 : 20)),
    };
  }
  throw new Error("The film has no picture");
}

function startOf(bytes, moof, { track, scale }) {
  for (const traf of inside(bytes, moof, "traf")) {
    const [tfhd] = inside(bytes, traf, "tfhd");
    if (bytes.readUInt32BE(tfhd.start + 12) !== track) continue;
    const [tfdt] = inside(bytes, traf, "tfdt");
    const value =
      bytes[tfdt.start + 8] === 1
        ? Number(bytes.readBigUInt64BE(tfdt.start + 12))
        : bytes.readUInt32BE(tfdt.start + 12);
    return value / scale;
  }
  throw new Error("A piece has no picture");
}
