import { expect, test } from "vitest";
import { CRVMediaCs, type MediaSettings } from "./media-permissions";
import type { MediaKind, ShellPlugins } from "./shell";

const both = { audio: true, video: true };
const camera = { video: true };
const fails = () => Promise.reject(new Error("no answer"));

/** What the system says, and what it was asked. */
function phone(ios: boolean, answers: Partial<Record<string, boolean | typeof fails>>) {
  const asked: string[] = [];
  const ask = (question: string) => () => {
    asked.push(question);
    const answer = answers[question];
    return typeof answer === "function" ? answer() : Promise.resolve(answer === true);
  };
  const plugins: ShellPlugins = ios
    ? { heldPermissions: { microphone: ask("microphone"), camera: ask("camera") } }
    : {
        permissions: {
          check: (kind: MediaKind) => ask(`check ${kind}`)(),
          request: (kind: MediaKind) => ask(`request ${kind}`)(),
        },
      };
  return { asked, media: new CRVMediaCs({ kind: "phone", ios, plugins }) };
}

test.each<[string, boolean, MediaSettings, Parameters<typeof phone>[1], boolean, string]>([
  ["iOS, camera alone", true, camera, { camera: true }, false, "camera, microphone"],
  ["iOS, both held", true, both, { camera: true, microphone: true }, true, "microphone, camera, microphone"],
  ["iOS, a plugin that fails", true, { audio: true }, { microphone: fails }, false, "microphone"],
  ["Android, held", false, camera, { "check camera": true }, true, "check camera"],
  ["Android, granted", false, camera, { "request camera": true }, true, "check camera, request camera"],
  [
    "Android, check fails",
    false,
    camera,
    { "check camera": fails, "request camera": true },
    true,
    "check camera, request camera",
  ],
  ["Android, denied", false, both, { "check camera": true }, false, "check microphone, request microphone"],
  ["nothing wanted", false, {}, {}, true, ""],
])("%s", async (_name, ios, settings, answers, isAllowed, questions) => {
  const { asked, media } = phone(ios, answers);
  const outcome = await media.permissions(settings).then(
    () => true,
    (error: unknown) => error,
  );
  expect(isAllowed ? outcome : (outcome as { code: string }).code).toBe(isAllowed || "permissions");
  expect(asked.join(", ")).toBe(questions);
});

test("an Android phone without the plugin refuses, a browser asks by itself", async () => {
  const media = (kind: "phone" | "web") => new CRVMediaCs({ kind, ios: false, plugins: {} });
  await expect(media("phone").permissions(camera)).rejects.toMatchObject({ code: "permissions" });
  await expect(media("web").permissions(camera)).resolves.toBeUndefined();
});
