/** The gallery of picture fields, and one that uploads to the local network, for `picture-field.test.ts`. */
import { toDataURL } from "../../src/base/base64";
import { CodedError } from "../../src/base/coded-error";
import { Scope } from "../../src/base/scope";
import type { Application } from "../../src/frame/application";
import { Localization } from "../../src/localization/localization";
import type { ProjectConfig } from "../../src/page/configuration";
import { html, render } from "../../src/ui/html";
import { PictureField, type PictureFieldOptions } from "../../src/ui/picture-field";
import ImageUploader from "../../src/video/imageUploader.service";

const here = document.querySelector<HTMLElement>("#here") ?? document.body;
const localization = new Localization("Corvella", localStorage, {
  removeParameters() {},
  emit() {},
  reload: () => Promise.resolve(),
  clearlocal() {},
  changeLocalization() {},
});
await localization.init();
await localization.more("interface");
const { e } = localization;

const scope = new Scope();
const fields = new Map<string, PictureField>();
/** What usage rows would say. */
const reports: string[] = [];

function draw(): void {
  const sections = [...fields].map(
    ([name, field]) =>
      html`<section class="card stack">
        <h2>${name}</h2>
        ${field.draw()}
      </section>`,
  );
  render(
    html`<h1>Picture fields</h1>
      ${sections}`,
    here,
  );
}

function add(name: string, options: Omit<PictureFieldOptions, "label">, values?: readonly string[]): PictureField {
  const field = new PictureField({ label: name, ...options }, { e, draw }, scope, values);
  fields.set(name, field);
  draw();
  return field;
}

/** A photograph of so many pixels, with a red corner above on its left. */
async function photograph(width: number, height: number, type = "image/jpeg"): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d");
  if (!context) throw new TypeError("No canvas");
  const ground = context.createLinearGradient(0, 0, width, height);
  for (let stop = 0; stop <= 20; stop++) ground.addColorStop(stop / 20, stop % 2 ? "#2e7d5b" : "#f0b429");
  context.fillStyle = ground;
  context.fillRect(0, 0, width, height);
  context.fillStyle = "#ff0000";
  context.fillRect(0, 0, width / 4, height / 4);
  return canvas.convertToBlob({ type, quality: 0.9 });
}

/** Every state beside each other. */
async function showAll(): Promise<void> {
  const picture = await toDataURL(await photograph(600, 400));
  add("Empty", {});
  add("Kept for later", { edit: (one) => Promise.resolve(one) }, [picture, picture]);
  add("Cover", { single: true }, [picture]);
  const steps = [0.62, undefined, "there", "failed", "failed"] as const;
  let sent = 0;
  const upload: PictureFieldOptions["upload"] = (_, { progress }) => {
    const step = steps[sent++];
    if (step === "there") return Promise.resolve(picture);
    if (step === "failed") return Promise.reject(new CodedError("network"));
    if (step) progress(step);
    return new Promise(() => {});
  };
  const going = add("On their way", { upload }, [picture, picture, picture, picture, picture]);
  const refused = add("Refused", {});
  refused.add([new File(["words"], "words.txt")]);
  await new Promise<void>((resolve) => {
    const look = () => {
      const isReady = going.pictures.filter(({ step }) => step.is === "failed").length === 2;
      if (isReady) resolve();
      else setTimeout(look, 20);
    };
    look();
  });
}

/** A field of the real uploader. */
function open(configuration: ProjectConfig, videoHost: string, values?: readonly string[]): void {
  const app = {
    api: { fetch: () => Promise.resolve({ 0: videoHost }) },
    meta: configuration,
    options: { peertubeServer: "", peertubeCreds: configuration.peertubeCreds },
    user: { imgur: { clientId: "", secret: "" } },
    Logger: { info: ({ actionId }: { actionId: string }) => reports.push(actionId) },
  };
  const uploader = new ImageUploader(app as unknown as Application);
  add("Post", { upload: (picture, watch) => uploader.upload(picture, watch) }, values);
}

const tools = {
  add,
  fields,
  reports,
  showAll,
  open,
  photograph,
  toDataURL,
};
declare global {
  interface Window {
    pictureTools: typeof tools;
  }
}
Object.assign(window, { pictureTools: tools });
