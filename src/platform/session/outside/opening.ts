/** What can come from outside, by the message that brings it. */
export { navigate, openLink, openRoom } from "./links";
export { receive } from "./shared-things";
