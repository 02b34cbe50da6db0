import { expect, test } from "vitest";
import { fkit, isVideoFormatMatroska } from "./file-kinds";

test("names and types tell the kind", () => {
  const [photo, archive, plain] = ["Photo.JPG", "archive.tar.gz", "README"].map((name) => ({ name }));
  expect([photo, archive, plain].map((file) => file && fkit.getExtension(file))).toEqual(["jpg", "gz", "readme"]);
  expect([photo, archive, plain].map((file) => file && fkit.getName(file))).toEqual(["Photo", "archive.tar", ""]);
  expect(fkit.checkExtension({ name: "Photo.JPG" }, ["jpg"])).toBe(true);
  expect(fkit.checkExtension({ name: "Photo.JPG" }, ["png"])).toBe(false);
  const addresses = ["data:image/jpeg;base64,AA", "data:image/svg+xml;base64,AA", "data:constructor;base64,AA", ""];
  expect(addresses.map((address) => fkit.extensionBase64(address))).toEqual(["jpg", "", "", ""]);
});

test("a video is known by its first bytes, and only they are read", async () => {
  const matroska = [0x1a, 0x45, 0xdf, 0xa3];
  const file = new File([Uint8Array.of(...matroska, 1, 2, 3)], "film");
  file.arrayBuffer = () => Promise.reject(new Error("The whole file was read"));
  expect(await isVideoFormatMatroska(file)).toBe(true);
  expect(await isVideoFormatMatroska(new File([Uint8Array.of(0, 0, 0, 24, 0x66)], "mp4"))).toBe(false);
  expect(await isVideoFormatMatroska(new File([Uint8Array.of(...matroska.slice(0, 2))], "short"))).toBe(false);
});
