/** Complaints about posts, comments and people, and the jury that decides on them. */
export const texts = (name: string) => ({
  // Complaints
  lowstar1: "For now, 1 and 2 stars are only for forbidden content:",
  lowstar_reason_1: "Erotic/Porn",
  lowstar_reason_2: "Child exploitation",
  lowstar_reason_3: "Direct threat of violence",
  lowstar_reason_4: "Illegal narcotics",
  lowstar_reason_5: "Copyrighted content",
  lowstar_reason_6: "Spam",
  lowstar2: "Please don't give 1 or 2 stars for other reasons.",
  lowstar3: "If you simply don't like a post, scroll on or block its author.",
  lowstaragree: "I confirm that this post contains one of these types of prohibited content",
  e13148: "Do you want to report this post?",
  lcomlaindialog: "Do you want to report this post?",
  complain_success: "Your complaint has been successfully submitted",

  // The jury
  juryQuestionPost: `Can you confirm this post does not belong on ${name} for the following reason`,
  juryQuestionComment: `Can you confirm this comment does not belong on ${name} for the following reason`,
  juryQuestionUser: `Can you confirm this user is violating the rules of ${name} for the following reason`,
  juryvote_success: "Your vote has been successfully submitted",
  juryconfirm: "Do you confirm your decision?",
  juryCaptionPost: `Does the publication violate the rules for posting content on ${name}?`,
  juryCaptionComment: `Does the comment violate the rules for posting content on ${name}?`,
  juryCaptionUser: `Does the user profile violate the rules for posting content on ${name}?`,
  juryCaptionCollection: `Does the collection (title, description, cover) violate the rules for posting content on ${name}?`,
  juryCaptionReason: "Reason",
  juryYes: "Yes, it does",
  juryNo: "No, it doesn't",
  juryEmpty: "There is nothing to judge at the moment",
  sysmodcrv: "Content moderation system on Corvella",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
