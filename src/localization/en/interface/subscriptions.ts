/** Privileged subscriptions, for authors and for those who pay. */
import { markup } from "../../../base/safe-html";

export const texts = () => ({
  managePaidSubscription: "Privileged subscriptions",
  paidsubscription_condition_caption: "Setting up privileged subscriptions",
  paidsubscription_condition_text:
    "Set the price of a privileged subscription to your channel and then you can make publications only for those users who support you. In order for the user to see your content, the amount of money transfers for the period must be equal to or exceed the level you set.",
  paidsubscription_condition_hyvalue: "In six months",
  paidsubscription_condition_yvalue: "Per year",
  paidsubscription_condition_value: "Monthly Privileged Subscription Cost",
  paidsubscription_removecondition: "Disable privileged subscriptions",
  paidsubscription_removecondition_question:
    "Do you really want to disable privileged subscriptions to you? Then your materials will be visible to all your followers.",
  paidsubscription_addcondition: "Add privileged subscription terms",
  paidsubscription_updatecondition: "Update your privileged subscription terms",
  paidsubscription_updatecondition_question:
    "Are you sure you want to update the price of your privileged subscription? The conditions for viewing publications will be updated for previous materials as well.",
  paidsubscription_updatecondition_success:
    "The terms of your privileged subscription have been changed. The changes will be applied to users within a day.",
  getpaidsubscription2: "Become a privileged subscriber",
  getpaidsubscription3: "Renew your privileged subscription",
  getpaidsubscription_text: "You will see everything that the author posts for privileged subscribers.",
  getpaidsubscription_acceptQuestion: "Do you confirm the following actions: ",
  getpaidsubscription_acceptQuestion_paid: ({ name: author, amount }: { name: string; amount: string }) =>
    markup`Transfer to <b>${author}</b> <b>${amount} ZELT</b> for privileged subscription`,
  getpaidsubscription_acceptQuestion_subscribe: ({ name: author }: { name: string }) =>
    markup`Subscribe to <b>${author}</b>`,
  getpaidsubscription_option_1m: "Buy a 1 month subscription",
  getpaidsubscription_option_6m: "Buy a 6 month subscription",
  getpaidsubscription_option_1y: "Buy a 1 year subscription",
  getpaidsubscription_option_1m_p: "Pay extra for a 1 month subscription",
  getpaidsubscription_option_6m_p: "Pay extra for a 6 month subscription",
  getpaidsubscription_option_1y_p: "Pay extra for a 1 year subscription",
  getpaidsubscription_select_option: "Please select the premium subscription payment option",
  getpaidsubscription_option_p: (date: string) =>
    `The subscription will end on ${date}, but can be renewed later for less money.`,
  getPaidSubscription: "Privileged subscription",
  getpaidsubscription_paidsuccess_text: "Your privileged subscription has already been paid for.",
  getpaidsubscription_paidsuccess_until: (date: string) => markup`Subscription paid until <b>${date}</b>`,
  getpaidsubscription_paidsuccess_text_relation:
    "Access to materials for privileged subscribers has already been paid for, all that remains is to subscribe to the author",
  getpaidsubscription_paidsuccess_removecodition_text:
    "The author has switched privileged subscriptions off, so all of their followers can now see what was posted for privileged subscribers.",
  getpaidsubscription_until: (date: string) => `until ${date}`,
  getpaidsubscription_given: "Already given",
  getpaidsubscription_toPay: "To pay",
  getpaidsubscription_pay: (amount: string) => `Pay ${amount} ZELT`,
  getpaidsubscription_changed: "The amount due has changed since you looked. Nothing was paid this time.",
  getpaidsubscription_ends: "It ends by itself: nothing is taken from you later.",
  getpaidsubscription_noprice: "This author doesn't offer privileged subscriptions.",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
