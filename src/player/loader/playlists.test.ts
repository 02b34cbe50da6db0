import { expect, test } from "vitest";
import { parsePlaylist } from "./playlists";

const ADDRESS = "https://film.example/a/list.m3u8?x";

test("pieces are found with their part of a file, however it is written", () => {
  const text = [
    "#EXTM3U",
    "#EXT-X-MEDIA-SEQUENCE:7",
    '#EXT-X-MAP:URI="a.mp4",BYTERANGE="100@0"',
    "#EXTINF:4,Title, with #signs",
    "#EXT-X-BYTERANGE:50@100",
    "a.mp4",
    "#EXT-X-BYTERANGE:20",
    "#EXTINF:4",
    "",
    "a.mp4",
    "#EXTINF:4",
    "/b/täglich 1.ts",
    "#EXT-X-ENDLIST",
  ].join("\r\n");
  expect(parsePlaylist(text, ADDRESS)).toEqual({
    variants: [],
    pieces: [
      { url: "https://film.example/a/a.mp4", range: "bytes=100-149" },
      { url: "https://film.example/a/a.mp4", range: "bytes=150-169" },
      { url: "https://film.example/b/t%C3%A4glich%201.ts" },
    ],
    mediaSequence: 7,
    isComplete: true,
  });
});

test("a master playlist lists its qualities, without sound that has a playlist of its own", () => {
  const text = `#EXTM3U
#EXT-X-MEDIA:TYPE=AUDIO,URI="sound.m3u8"
#EXT-X-STREAM-INF:BANDWIDTH=1
0.m3u8
#EXT-X-STREAM-INF:BANDWIDTH=2
https://other.example/1.m3u8`;
  expect(parsePlaylist(text, ADDRESS)).toMatchObject({
    variants: ["https://film.example/a/0.m3u8", "https://other.example/1.m3u8"],
    pieces: [],
  });
});
