/** Fields for words: text areas with emoji and mentions, search boxes, tags. */
export const texts = () => ({
  emojiAdd: "Add an emoji",
  emojiPick: "Emoji",
  emojiPeople: "Smileys & People",
  emojiFailed: "We couldn't load the emoji. Please try again",
  mentionPeople: "People to mention",
  searchEmpty: "Clear the field",
  searchFound: (count: number) => (count === 1 ? "1 suggestion" : `${count} suggestions`),
  tagAdd: (tag: string) => `Add #${tag}`,
  tagRemove: (name: string) => `Remove ${name}`,
  tagsAdded: (names: string) => `${names} added`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
