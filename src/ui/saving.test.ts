import { expect, test } from "vitest";
import type { PhoneFiles } from "../page/shell";
import { p_saveAsOnPhone, saveBase64File } from "./saving";

/** A phone that notes what is written, without its own storage if told so. */
function phone(broken: readonly string[] = []): { files: PhoneFiles; written: string[] } {
  const written: string[] = [];
  const files: PhoneFiles = {
    async write(place, name, data) {
      if (broken.includes(place)) throw new Error(`No ${place} storage`);
      written.push(`${place}: ${name}, ${data.type}, ${data.size}`);
      return { url: `file:///${name}` };
    },
    refreshGallery: (url) => written.push(`gallery: ${url}`),
  };
  return { files, written };
}

const picture = "data:image/jpeg;base64,AAH/";

test("a picture is written into the phone's folder and shown in its gallery", async () => {
  const { files, written } = phone();
  const saved = await saveBase64File("../harbour", picture, "image/jpeg", files);
  expect(saved).toEqual({ name: ".._harbour.jpg", url: "file:///.._harbour.jpg" });
  expect(written).toEqual(["persistent: .._harbour.jpg, image/jpeg, 3", "gallery: file:///.._harbour.jpg"]);
  expect(await saveBase64File("drawing", "data:image/svg+xml;base64,AAH/", "image/svg+xml", files)).toMatchObject({
    name: "drawing.",
  });
});

test("without the phone's own storage the shared one serves, and a failure is told once", async () => {
  const { files, written } = phone(["persistent"]);
  await p_saveAsOnPhone(files, new Blob(["abc"]), "a.txt", true);
  expect(written).toEqual(["shared: a.txt, , 3", "gallery: file:///a.txt"]);
  const none = phone(["persistent", "shared"]);
  await expect(p_saveAsOnPhone(none.files, new Blob(), "a.txt", true)).rejects.toThrow("No shared storage");
  expect(none.written).toEqual([]);
});
