/** How long an article's parts are. Each is counted once: most stay the same while somebody writes. */
import { articleEncode, withPictures, withTexts, wordCount, type ArticleBlock } from "../../payloads/article-document";

interface Size {
  readonly words: number;
  /** Letters of what is sent, without pictures that are still to be uploaded. */
  readonly letters: number;
}

const known = new WeakMap<ArticleBlock, Size>();

export function sizeOf(blocks: readonly ArticleBlock[]): Size {
  const sizes = blocks.map((block) => {
    const size = known.get(block) ?? count(block);
    known.set(block, size);
    return size;
  });
  return {
    words: sizes.reduce((sum, { words }) => sum + words, 0),
    // With the comma between two of them
    letters: sizes.reduce((sum, { letters }) => sum + letters + 1, 0),
  };
}

function count(block: ArticleBlock): Size {
  const light = withPictures({ blocks: [block] }, (address) =>
    address.startsWith("data:") ? address.slice(0, address.indexOf(",") + 1) : address,
  );
  const [sent] = withTexts(light, articleEncode).blocks ?? [];
  return { words: wordCount(light), letters: JSON.stringify(sent).length };
}
