import { expect, test } from "vitest";
import { urlextended } from "./server-address";

test.each([
  ["video.example", "https://video.example", "video.example"],
  ["video.example:9000/api/v1", "https://video.example:9000/api/v1", "video.example:9000"],
  ["http://video.example/a", "http://video.example/a", "video.example"],
  ["wss://video.example", "wss://video.example", "video.example"],
  ["http://localhost:9000/a", "http://localhost:9000/a", undefined],
  ["localhost:9000/a", "http://localhost:9000/a", undefined],
])("%s", (address, current, host) => expect(urlextended(address)).toEqual({ current, host }));
