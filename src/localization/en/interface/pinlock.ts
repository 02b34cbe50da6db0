/** The PIN lock. */
export const texts = () => ({
  pinlock_title: "PIN lock",
  pinlock_welcome: (person: string) => `Welcome back, ${person}`,
  pinlock_welcomeanon: "Welcome back",
  pinlock_enter: "Enter PIN code",
  pinlock_current: "Enter your current PIN code",
  pinlock_new: "Create a PIN code",
  pinlock_repeat: "Repeat the PIN code",
  pinlock_done: "Done",
  pinlock_mismatch: "PIN codes do not match",
  pinlock_wrong: "Wrong PIN code",
  pinlock_attemptsleft: (count: number) => `attempts left: ${count}`,
  pinlock_blocked: (time: string) => `Too many attempts. Try again in ${time}`,
  pinlock_error: "Something went wrong. Please try again",
  pinlock_entered: (count: number) => `Entered ${count} of 4`,
  pinlock_digit: (digit: number) => `Digit ${digit}`,
  pinlock_delete: "Delete",
  pinlock_keyboardhint: "You can type on your keyboard",
  pinlock_forgot: "Forgot PIN code?",
  pinlock_forgotwarning:
    "To sign in again, you will need your mnemonic phrase or private key. Without them, access to the account will be lost forever.",
  pinlock_signout: "Sign out",
  pinlock_purpose:
    "The PIN code protects the app from other people who get access to it. It does not replace a backup of your mnemonic phrase.",
  pinlock_enabled: "PIN code is set",
  pinlock_changed: "PIN code changed",
  pinlock_disabled: "PIN code disabled",
  pinlock_replaces: (person: string) => `This device keeps one PIN code. Yours takes the place of ${person}'s`,
  pinlock_occupied: (person: string) => `${person} has locked this device with a PIN code. Unlock that page first`,
  pinlock_lockafter: "Lock after",
  pinlock_minutes: (count: number) => `${count} min`,
  pinlock_security: "Security",
  pinlock_settingname: "PIN code",
  pinlock_stateon: "On",
  pinlock_stateoff: "Off",
  pinlock_set: "Set PIN code",
  pinlock_change: "Change PIN code",
  pinlock_disable: "Disable PIN code",
  pinlock_locknow: "Lock now",
});

declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
