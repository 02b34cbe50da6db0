/** Why an act that waits to be sent still waits, or failed. The transaction queue names these keys itself. */
export const texts = () => ({
  actions_noinputs_wallet: "Insufficient funds for the transfer, taking into account the commission",
  actions_noinputs: "You don't have enough coins to complete the operation",
  actions_noinputs_on_address: "You don't have enough coins on selected addresses to complete the operation",
  actions_noinputs_wait: "You don't have enough coins to complete the operation now. Please wait",
  actionGoesOut: (minutes: number) => `Goes out by itself in about ${minutes} ${minutes === 1 ? "minute" : "minutes"}`,
  actionGoesOutSoon: "Goes out by itself in some minutes",
  actions_noinputs_wait_comment: "You don't have enough active coins to post a comment. Please wait",
  actions_totalAmountZero: "The total amount of the transaction is zero or smaller than fee",
  actions_totalAmountSmaller_amount: "You have less money in your account than you want to send.",
  actions_totalAmountSmaller_amount_wait: "You have less money in your account than you want to send. Please wait.",
  actions_totalAmountSmaller_amount_fee: "You have less money in your account than you want to send (including fees).",
  actions_totalAmountSmaller_amount_fee_wait:
    "You have less money in your account than you want to send (including fees). Please wait.",
  actions_rejected: "The operation failed for unknown reason",
  actions_rejectedFromNodes: "The operation was rejected by the network",
  actions_waitConfirmation: "Operation pending confirmation",
  actions_completed: "Operation completed",
  actions_alreadyCheckConfirmation: "The operation has been sent to the blockchain",
  actions_alreadySent: "Operation already sent",
  actions_tryingsend: "The operation is being sent",
  actions_alreadySending: "The operation is already underway",
  actions_waitUserStatus: "The operation will be sent to the network after the user registration is completed",
  actions_notsaved:
    "Nothing was sent, because this device has no room left to keep track of it. Please free some space and try again",
  actions_rejectedByTime: "Operation canceled due to limitation period",
  actions_resourses: "Resources have not been loaded",
  actions_alreadyCheck: "Resource loading has already been checked",
  actions_checkFail: "Resources have not been loaded yet",
  actions_collision: "The operation was replaced by another",
  actions_actionId: "Unable to cancel operation, ID missing",
  actions_address: "Address missing, user unregistered",
  actions_noAddress: "Unable to cancel operation, address missing",
  actions_userInteractive: "User action required",
  actions_waitUserInteractive: "Waiting for user action",
  actions_rejectedByUser: "Canceled by user",
  actions_rejectedByUser_question: "Do you want to cancel the operation?",
  actions_no_pending_actions: "No pending operations",
  actions_inputs_not_updated: "We don't know yet which coins you can spend. Please wait a moment",
  txbase_total: "Insufficient funds for the transfer, taking into account the commission",
  txbase_unspents: "Insufficient funds for the transfer, taking into account the commission",
  txbase_err_money: "Insufficient funds for the transfer, taking into account the commission",
  "dust (code 64)": "You are trying to send an amount too small, it cannot be done",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
