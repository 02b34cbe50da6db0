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

/** Runs in the page: a clock hand over a slowly changing sky, and a quiet tone. */
async function record({ sizes, seconds, piece }) {
  const sound = new AudioContext();
  const [tone, quiet, out] = [sound.createOscillator(), sound.createGain(), sound.createMediaStreamDestination()];
  quiet.gain.value = 0.1;
  tone.connect(quiet).connect(out);
  tone.start();
  const canvases = sizes.map(({ height }) =>
    Object.assign(document.createElement("canvas"), { width: (height * 16) / 9, height }),
  );
  const start = performance.now();
  const paint = () => {
    const time = (performance.now() - start) / 1000;
    for (const canvas of canvases) {
      const { width, height } = canvas;
      const pen = canvas.getContext("2d");
      pen.fillStyle = `hsl(${205 + time * 3} 45% 32%)`;
      pen.fillRect(0, 0, width, height);
      pen.strokeStyle = pen.fillStyle = "white";
      pen.lineWidth = height / 24;
      pen.beginPath();
      pen.arc(width / 2, height / 2, height / 3, 0, 2 * Math.PI);
      pen.stroke();
      pen.beginPath();
      pen.moveTo(width / 2, height / 2);
      const turn = (time / 12) * 2 * Math.PI;
      pen.lineTo(width / 2 + (Math.sin(turn) * height) / 4, height / 2 - (Math.cos(turn) * height) / 4);
      pen.stroke();
      pen.font = `${height / 7}px sans-serif`;
      pen.fillText(`${Math.floor(time)} s`, height / 12, height / 5);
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

/** Of the picture, the track that has a width. */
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
