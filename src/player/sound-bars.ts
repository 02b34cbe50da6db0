/** What can be seen of a sound: bars that follow it while it plays and somebody can see them. */
import { make } from "./look";
import type { Stage } from "./stage";

const BARS = 64;
const BINS = 8;
const GAP = 2;

export function soundBars({ video, scope, el, logger }: Stage): HTMLElement {
  const canvas = make("canvas", { class: "sound-bars", "aria-hidden": true });
  let sound: { readonly context: AudioContext; readonly analyser: AnalyserNode } | undefined;
  const begin = () => {
    // Before the person has pressed anything in the page, browsers silence a film whose sound goes through an analyser
    if (!navigator.userActivation?.hasBeenActive) return;
    try {
      sound ??= route(video);
      void sound.context.resume().catch(() => {});
      requestAnimationFrame(paint);
    } catch (error) {
      logger.log("The sound can't be shown.", error);
    }
  };
  const paint = () => {
    if (!sound || video.paused || scope.closed) return;
    requestAnimationFrame(paint);
    if (document.hidden || !el.isConnected) return;
    const { clientWidth: width, clientHeight: height } = canvas;
    canvas.width = width;
    canvas.height = height;
    const pen = canvas.getContext("2d");
    if (!pen) return;
    pen.fillStyle = getComputedStyle(canvas).color;
    const levels = new Uint8Array(sound.analyser.frequencyBinCount);
    sound.analyser.getByteFrequencyData(levels);
    const bar = width / BARS - GAP;
    for (let index = 0; index < BARS; index++) {
      const tall = (height * (levels[index * BINS] ?? 0)) / 255;
      pen.fillRect(index * (bar + GAP), height - tall, bar, tall);
    }
  };
  scope.listen(video, "play", begin);
  scope.own(() => void sound?.context.close().catch(() => {}));
  return canvas;
}

function route(video: HTMLVideoElement) {
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  analyser.fftSize = 2 * BARS * BINS;
  context.createMediaElementSource(video).connect(analyser).connect(context.destination);
  return { context, analyser };
}
