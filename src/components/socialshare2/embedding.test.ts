import { expect, test } from "vitest";
import { hexDecode } from "../../base/hex-text";
import { pShare } from "../../payloads/shown-post";
import { codeFor, settingsFor, type Choices } from "./embedding";
import type { EmbeddingTarget } from "./options";

const around = { site: "https://corvella.example", seed: 12345, ref: "Ann", shape: undefined };

test.each<[EmbeddingTarget, string, Choices, string, string]>([
  [{ type: "post", id: "p1" }, "", { comments: "all" }, "lenta", '{"black":null,"comments":"all","ref":"Ann"}'],
  [
    { type: "post", id: "p1" },
    "https://youtu.be/abc",
    { black: true, fullscreenvideo: 1 },
    "lenta",
    '{"black":true,"comments":null,"fullscreenvideo":1,"ref":"Ann"}',
  ],
  [
    { type: "comment", id: "p1", commentid: "c", parentid: "d" },
    "",
    { comments: "all" },
    "comment",
    '{"black":null,"commentPs":{"commentid":"c","parentid":"d"},"ref":"Ann"}',
  ],
  [{ type: "channel", id: "Ann" }, "", { black: 0 }, "channel", '{"black":0,"ref":"Ann"}'],
])("%o with %s", (target, url, choices, action, settings) => {
  const post = target.type === "post" ? pShare.from({ txid: target.id, url }) : undefined;
  const code = codeFor({ ...around, target, post }, choices);
  const [, start = "", hex = ""] = /^(.*, ")(\w*)"\)<\/script>$/s.exec(code) ?? [];
  expect(start).toBe(
    `<div id="tessarine_12345"></div><script src="https://corvella.example/js/widgets.js"></script><script type="text/javascript">(new window.TSWIDGETS()).make(12345, "${action}", "${target.id}", "`,
  );
  expect(hexDecode(hex)).toBe(settings);
});

test("a film's code is a frame with its player, and nothing in a code can leave its place", () => {
  const target = { type: "post", id: "p1" } as const;
  const film = pShare.from({ txid: "p1", url: "peertube://films.example/abc", settings: { v: "video" } });
  expect(settingsFor({ target, post: film })).toEqual(["onlyvideo"]);
  expect(codeFor({ ...around, target, post: film, shape: 1.5 }, {})).toBe(
    '<iframe width="640" style="max-width:100%;aspect-ratio:1.5" src="https://corvella.example/embedVideo.php?embed=true&s=p1&host=films.example&id=abc" frameborder="0" allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture" allowfullscreen></iframe>',
  );
  expect(codeFor({ ...around, target, post: film, shape: 0 }, {})).toContain("aspect-ratio:1.77");
  const odd = codeFor({ ...around, target: { type: "channel", id: '"</script><b>' }, post: undefined }, {});
  expect(odd.match(/<\/script>/g)).toHaveLength(2);
  expect(codeFor({ ...around, target: { type: "channel", id: "" }, post: undefined }, {})).toBe("");
});
