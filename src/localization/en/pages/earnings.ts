/** The page about earning with what one writes. */
export const texts = () => ({
  monet_title: "Earn with what you write on Corvella",
  monet_subtitle: "Advertisers pay for boosts. Authors share what they pay.",
  monet_howworks_title: "How it works",
  monet_howworks_text_1:
    "Advertisers buy Zeltcoin and boost their posts with it on Corvella. Part of that goes to the authors whose posts people read, rate and discuss. Advertisers and node operators find out more on our website.",
  monet_participation_title: "Who can take part",
  monet_participation_text_1: "Everybody whose own posts get honest ratings and comments.",
  monet_participation_text_2:
    "Open your profile on Corvella, choose monetization and switch it on. If you have questions, write to support.",
  monet_participation_text_3: "Posts that break the rules earn nothing.",
  monet_monet_withdrawal_title: "How you get your earnings",
  monet_monet_withdrawal_text_1:
    "They are paid into your wallet every week. You can keep them, spend them on boosts or exchange them. If something is missing, write to support.",
  monet_calculation_title: "How payments are worked out",
  monet_calculation_text1:
    "We count the ratings and comments that your posts got from people with a good reputation during the week, and compare them with those of all authors.",
  monet_increaseearnings_title: "How to earn more",
  monet_increaseearnings_text1: "Write regularly, and about what you know.",
  monet_increaseearnings_text2: "Answer the people who comment on your posts.",
  monet_increaseearnings_text3: "Share your posts from Corvella on other sites with your referral link.",
  monet_footer_1: "Write on Corvella and earn Zeltcoin for it",
  monet_signup: "Join Corvella",
  monet_footer_2: "Do you have a question? Write to support.",
});

/**
 * The function above takes no product name, so these texts say Corvella in fixed words. The
 * English test allows that because of how the keys begin: monet_ is one of the beginnings it
 * accepts. A new text here that says Corvella under another kind of key, such as earn_title, would
 * fail the test and would have to take the name as a parameter instead.
 */
declare module "../../texts" {
  // All values above are plain strings, so each key gets the type string. If one of them became
  // markup or a function, its type here would change with it, and the places that use it as a
  // string would no longer compile.
  interface English extends ReturnType<typeof texts> {}
}
