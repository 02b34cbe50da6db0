import { expect, test } from "vitest";
import { cleanPicture } from "./picture-traces";

const bytes = (...parts: (string | readonly number[])[]) =>
  Uint8Array.from(parts.flatMap((part) => (typeof part === "string" ? [...Buffer.from(part, "latin1")] : part)));
const clean = (...parts: Parameters<typeof bytes>) => {
  const picture = cleanPicture(bytes(...parts));
  return picture && { ...picture, bytes: Buffer.from(picture.bytes).toString("latin1") };
};
const latin = (...parts: Parameters<typeof bytes>) => Buffer.from(bytes(...parts)).toString("latin1");

const segment = (marker: number, content: string) =>
  latin([0xff, marker, (content.length + 2) >> 8, (content.length + 2) & 255], content);
const START = "\xFF\xD8";
const END = "\xFF\xD9";
const SCAN = segment(0xda, "scan") + "\x12\xFF\x00\xFF\xD0\x34";
/** Two entries: the camera's make and the orientation. */
const exif = (orientation: number) =>
  segment(
    0xe1,
    `Exif\0\0II*\0\x08\0\0\0\x02\0\x0F\x01\x02\0\x04\0\0\0CAM\0\x12\x01\x03\0\x01\0\0\0${latin([orientation])}\0\0\0\0\0\0\0GPS 52.1 N`,
  );

test("a photograph keeps its pixels, its colours and how it has to be turned, and nothing else", () => {
  const colours = segment(0xe2, "ICC_PROFILE\0\x01\x01P3");
  const tables = segment(0xdb, "tables");
  const photo = [
    START,
    segment(0xe0, "JFIF\0\x01"),
    exif(6),
    segment(0xe1, "http://ns.adobe.com/xap/1.0/\0<GPS/>"),
    colours,
    segment(0xe2, "MPF\0 a second picture"),
    segment(0xed, "Photoshop 3.0\0Nora Vance"),
    segment(0xfe, "made by CAM"),
    tables,
    SCAN,
    segment(0xc4, "more"),
    SCAN,
    END,
    "a film with the place",
  ] as const;
  const found = clean(...photo);
  expect(found).toMatchObject({ type: "image/jpeg", orientation: 6 });
  expect(found?.bytes).not.toMatch(/GPS|CAM|Nora|MPF|film/);
  const left = segment(0xe0, "JFIF\0\x01") + colours + tables + SCAN + segment(0xc4, "more") + SCAN + END;
  expect(found?.bytes.endsWith(left)).toBe(true);
  // What is left of its EXIF still turns it
  expect(clean(found?.bytes ?? "")).toEqual(found);
  expect(clean(START, exif(1), SCAN, END)).toEqual({ type: "image/jpeg", orientation: 1, bytes: START + SCAN + END });
});

test("notes go out of drawings and moving pictures, their frames stay", () => {
  const chunk = (name: string, content: string) => latin([0, 0, 0, content.length], name, content, "-crc");
  const png = ["\x89PNG\r\n\x1A\n", chunk("IHDR", "size")] as const;
  const rest = chunk("tRNS", "clear") + chunk("IDAT", "pixels") + chunk("IEND", "");
  const notes = chunk("tEXt", "Author Nora") + chunk("eXIf", "MM\0*");
  expect(clean(...png, notes, rest, "more")).toMatchObject({ type: "image/png", bytes: png.join("") + rest });

  const gif = "GIF89a\x01\0\x01\0\x80\0\0abcdef";
  const repeated = "\x21\xFF\x0BNETSCAPE2.0\x03\x01\0\0\0";
  const frame = "\x21\xF9\x04\0\0\0\0\0\x2C\0\0\0\0\x01\0\x01\0\0\x02\x02\x44\x01\0";
  const said = "\x21\xFE\x04Nora\0\x21\xFF\x0BXMP DataXMP\x03GPS\0";
  expect(clean(gif, repeated, said, frame, frame, ";")).toMatchObject({
    type: "image/gif",
    bytes: gif + repeated + frame + frame + ";",
  });

  const part = (name: string, content: string) => latin(name, [content.length, 0, 0, 0], content);
  const webp = (...parts: readonly string[]) => latin("RIFF", [parts.join("").length + 4, 0, 0, 0], "WEBP", ...parts);
  const pixels = part("VP8 ", "pixels");
  expect(clean(webp(part("VP8X", "\x1C123456789"), pixels, part("EXIF", "CAM!"), part("XMP ", "GPS!")))).toMatchObject({
    type: "image/webp",
    bytes: webp(part("VP8X", "\x10123456789"), pixels),
  });
});

test.each([
  ["another kind", "\0\0\0 ftypavif"],
  ["no picture", "<svg/>"],
  ["a photograph without a picture", START + exif(6)],
  ["a drawing that ends in its middle", "\x89PNG\r\n\x1A\n\0\0\0\x09IHDRs"],
  ["a moving picture that ends in its middle", "GIF89a\x01\0\x01\0\0\0\0\x2C"],
])("%s has to be drawn anew", (_, picture) => expect(clean(picture)).toBeUndefined());
