import { expect, test } from "vitest";
import { contentOf, NFT } from "./nft";

test("closed items open with the secret of the bundle as it is now, and nothing else", async () => {
  const container = new NFT(new Uint8Array(32).fill(7), { name: "Recipes", description: "", author: "PMarta" });
  const type = "text/plain";
  await Promise.all([
    container.add("Flour and water", { type, name: "first" }),
    container.add("Salt: ½ spoon", { type, name: "second" }, true),
  ]);
  const { bundle, secret } = container;
  expect(bundle.items.map(({ content }) => [content.meta.size, content.data])).toEqual([
    [15, "Flour and water"],
    [14, expect.stringMatching(/^[\da-f]{64,}$/)],
  ]);
  expect([await contentOf(bundle, 0), await contentOf(bundle, 1, secret)]).toEqual([
    "Flour and water",
    "Salt: ½ spoon",
  ]);

  await container.describe({ description: "Of the whole family" });
  expect(container.bundle.hash).not.toBe(bundle.hash);
  expect(await contentOf(container.bundle, 1, secret).catch(() => "closed")).toBe("closed");
  expect(await contentOf(container.bundle, 1, container.secret)).toBe("Salt: ½ spoon");
  const forged = {
    ...bundle,
    items: bundle.items.map((item) => ({ ...item, content: { ...item.content, data: "00" } })),
  };
  await expect(contentOf(forged, 0)).rejects.toThrow("hash");

  await container.remove(0);
  const next = new NFT(new Uint8Array(32).fill(7), container.bundle);
  expect(await contentOf(next.bundle, 0, next.secret)).toBe("Salt: ½ spoon");
});
