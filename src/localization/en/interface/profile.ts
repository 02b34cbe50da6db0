/** The profile editor, and the cover of one's own page. */
export const texts = (name: string) => ({
  // Profile
  uaddaddressdona: "Add a donation address",
  uaddaddressdonaplace: "Enter Address",
  profileCurrency: "Currency",
  profileAddressWrong: (currency: string) => `This isn't a complete ${currency} address. Please copy it again`,
  profileAddressRemove: (currency: string) => `Remove the ${currency} address`,
  profilePictureChoose: "Choose a picture",
  profilePictureRemove: "Remove the picture",
  profileReferrer: "Invited you",
  profileReferrerRemove: "Remove this person",
  uchangeicon: "Change picture",
  utip1: `You must create name on blockchain before using ${name}`,
  utip2: "You have only one step left",
  upicset: "Set Profile Icon",
  upic: "Profile Icon",
  uuserinfo: "User Information",
  usave: "Save",
  uwaitb: "Wait for confirmation to save information ",
  uchanges: "You haven't changed anything",
  uchangesvalid: "Please enter a name",
  uname: "Name",
  unickname: "Nickname",
  nickname: "Nickname",
  ulanguage: "Language",
  uabout: "About myself",
  uwebsite: "Website",
  uaddresesd: "Donation addresses",
  usavechanges: "Do you want to save your changes?",
  settings_save: "Save changes",
  settings_discard: "Discard changes",
  e133512: "Write a few words about yourself, so people know whether to follow you",
  nametaken: `This username is taken in ${name}`,
  accountnotfound:
    "We could not find your account on the blockchain. Perhaps the registration process was not completed, or there is no Internet connection",
  name20symbols: "The name can't be longer than 20 symbols",
  namereservedts: "To avoid user confusion using Tessarine in name is reserved",
  namereservedcv: `To avoid user confusion using ${name} in name is reserved`,
  reason_changeUserName: "Sorry, the account name you chose is now taken, please choose another name",
  gotoProfile2: "Go to Profile",
  e13186: "Edit profile",
  e13265: "This name is no longer free",
  checkScoreError: `Your account was not found on the blockchain. You must fill in required profile info before using ${name}. Do you want to do it now?`,

  // The cover
  uploadwallpappercaption: "Profile cover",
  uploadwallpapperuploadTitle: "Choose a picture",
  uploadwallpapperGiferror: "Gif images are not allowed",
  setcoverquestion: "Would you like to save this photo as your profile cover?",
  setcoverquestionyes: "Yes, set cover",
  setcoverquestionno: "No",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
