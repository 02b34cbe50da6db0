/** What people read when something goes wrong. The platform's error table looks these up by code. */
export const texts = () => ({
  // Something went wrong
  error: "Error",
  errorreload: "Something went wrong. Please reload the page and try again",
  tryagain: "Try again",
  postWaitConf: "Post is waiting for a blockchain confirmation",

  // Errors of the network, by their numbers
  e13230: "We can't reach the network right now. Please check your connection and try again",
  e13231: "The connection was lost. Please check your internet",
  e13232: "We can't reach the node. Please try again in a moment",
  e2000: "We didn't get an answer. Please check your connection and try again",
  error408: "Error, connection problem",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
