/** The page that presents the network with a film. */
export const texts = (name: string) => ({
  presentation_title: `${name} - Decentralized Social Network on the Blockchain`,
  presentation_words: (site: string) =>
    `${name} is a place to publish and to meet people that belongs to nobody: posts, videos and coins live on a blockchain, and each of its readers may keep a copy. Nobody can close ${name} or switch it off. Join us at ${site}`,
  presentation_film: "Film about the network",
  presentation_join: "Join the mailing list",
  presentation_name: "Your name",
  presentation_send: "Join",
  presentation_failed: "We couldn't send that. Please try again",
  presentation_joined: (email: string) => `Thank you. We will write to ${email}`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
