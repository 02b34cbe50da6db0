/** Acts that wait to be sent: how the list of them names each kind. */
export const texts = () => ({
  clearLocal: "Clear Local Storage",
  clearLocalActions: "Clear transaction information",
  clearLocalQuestion: "Do you really want to clear Local Storage?",
  rpending: "Pending",
  object_comment: "Comment",
  object_userInfo: "Profile",
  object_upvoteShare: "Upvote publication",
  object_cScore: "Comment rating",
  object_subscribePrivate: "Follow with notifications",
  object_subscribe: "Follow",
  object_unsubscribe: "Unfollow",
  object_blocking: "Block",
  object_unblocking: "Unblock",
  object_complainShare: "Report",
  object_modFlag: "Report",
  object_contentBoost: "Boost",
  object_share: "Share",
  object_accDel: "Account deletion",
  object_transaction: "Payment",
  object_htls: "Locked transfer",
  object_collection: "Collection",
  object_modVote: "Jury vote",
  object_accSet: "Settings",
  object_contentDelete: "Deletion",
  object_miniapp: "Mini-app",
  object_vdxaccount: "Marketplace account",
  object_vdxoffer: "Marketplace offer",
  cleartempactions: "Do you really want to clear temporary application information about your actions?",
  captiontempactions: "Local storage Transactions Info",
  labeltempactions: "Number of pending transactions",
  labeltempactionszero: "No pending transactions",
  copyTransaction: "Copy the transaction ID",
});

/**
 * The `export` above makes this file a module even though it imports nothing, and that is what
 * lets this block extend the existing `../../texts` instead of being refused.
 */
declare module "../../texts" {
  // Each key here becomes a plain `string` in `English`; the wording isn't part of the type. The
  // texts needn't be unique: `object_complainShare` and `object_modFlag` both read "Report", so a
  // kind can't be worked out from its label. `texts` takes no argument here, which makes no
  // difference to `ReturnType`.
  interface English extends ReturnType<typeof texts> {}
}
