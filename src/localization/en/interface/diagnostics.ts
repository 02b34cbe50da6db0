/** The check of the video servers. */
export const texts = () => ({
  diagnose_about:
    "If you can't see or upload videos, find out here whether the video servers answer. It takes a few seconds",
  diagnose_noList: "We couldn't get the list of servers.",
  diagnose_plays: "Plays",
  diagnose_playsNot: "Doesn't play",
  diagnose_noVideos: "No videos there",
  diagnose_in: "You can sign in there",
  diagnose_out: "You can't sign in there",
  diagnose_result: ({ errors, all }: { errors: number; all: number }) => `${errors} of ${all} servers have a problem`,
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
