import { expect, test } from "vitest";
import { checkUrlForImage, parseUrl, parseVideo, videoImage } from "./video-link";

const UUID = "0b7c1a52-3f4e-4d6a-9b1c-2d3e4f5a6b7c";

test.each([
  ["peertube://video.example:9000/0a1b", "peertube", "0a1b"],
  ["peertube://video.example/0a1b/audio", "peertube", "0a1b/audio"],
  ["https://www.youtube.com/watch?v=x9&t=1", "youtube", "x9"],
  ["https://youtube.com/shorts/x9?feature=share", "youtube", "x9"],
  ["https://youtube.com/@someone", "youtube", null],
  ["https://youtu.be/x9", "youtube", "x9"],
  ["https://player.vimeo.com/video/12", "vimeo", "12"],
  ["https://vimeo.com/12", "vimeo", "12"],
  ["https://vimeo.com/about", null, null],
  ["https://www.bitchute.com/video/aBc/", "bitchute", "aBc"],
  [`https://www.brighteon.com/${UUID}`, "brighteon", UUID],
  [`https://www.brighteon.com/embed/${UUID}`, "brighteon", UUID],
  ["https://www.brighteon.com/channels", undefined, undefined],
  ["https://gate.example/ipfs/QmA1?type=video", "ipfs", "QmA1"],
  ["https://gate.example/ipfs/QmA1", undefined, undefined],
  ["https://example.org/?u=youtube.com/watch?v=1", null, null],
  ["https://youtube.com.example.org/watch?v=1", null, null],
  ["youtube.com/watch?v=1", undefined, undefined],
  ["", undefined, undefined],
])("%s is a video of %s", (url, type, id) => {
  const video = parseVideo(url);
  expect([video.type, video.id]).toEqual([type, id]);
  expect(Object.keys(video)).toHaveLength(type === undefined ? 0 : 5);
});

test("video servers and streams are told apart", () => {
  expect(parseVideo("peertube://video.example:9000/0a1b/stream")).toEqual({
    type: "peertube",
    url: "http://video.example:9000/0a1b/stream",
    id: "0a1b",
    host_name: "video.example:9000",
    subType: "peertubeStream",
  });
  expect(parseVideo("peertube://video.example/0a1b").subType).toBe("common");
});

test.each([
  ["https://www.youtube.com/watch?v=x9&t=12s", "https://youtu.be/x9", "x9"],
  ["http//youtube.com/watch?v=x9", "https://youtu.be/x9", "x9"],
  ["https://youtube.com/watch?v=x9&by=@her", "https://youtube.com/watch?v=x9&by=@her", "x9"],
  ["http://vimeo.com/12", "https://player.vimeo.com/video/12?portrait=0", "12"],
  ["https://player.vimeo.com/video/12", "https://player.vimeo.com/video/12", "12"],
  ["https://bitchute.com/video/aBc/", "https://www.bitchute.com/video/aBc/", "aBc"],
  ["https://bitchute.com/video/aBc?x=1", "https://bitchute.com/video/aBc?x=1", "aBc"],
  [`https://brighteon.com/${UUID}`, `https://www.brighteon.com/embed/${UUID}`, UUID],
  [`https://www.brighteon.com/embed/${UUID}`, `https://www.brighteon.com/embed/${UUID}`, UUID],
  ["peertube://video.example/0a1b/stream", "peertube://video.example/0a1b", "0a1b"],
  ["peertube://video.example/0a1b/audio", "peertube://video.example/0a1b/audio", "0a1b/audio"],
])("%s is known as %s", (link, url, id) => {
  expect(parseUrl(link)).toMatchObject({ url, id });
});

test("thumbnails and pictures", () => {
  expect(parseVideo("https://youtube.com/watch?v=x9").url).toBe("https://youtu.be/x9");
  expect(videoImage("https://youtube.com/watch?v=..%2Fx")).toBe("https://img.youtube.com/vi/..%2Fx/mqdefault.jpg");
  expect(videoImage(parseVideo("https://vimeo.com/12"))).toBe("https://vumbnail.com/12.jpg");
  expect(videoImage("peertube://video.example/0a1b")).toBeNull();
  expect(videoImage("https://example.org/")).toBeUndefined();
  expect(["a.JPEG?x", "a.png/b", "a?b=.png"].map(checkUrlForImage)).toEqual([true, true, false]);
});
