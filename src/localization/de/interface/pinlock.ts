/** The PIN lock. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the German wording for setting, entering, changing and removing a PIN. Entry has
 * separate prompts for the current, the new and the repeated PIN, and separate messages for a
 * mismatch and a wrong PIN. One device holds a single PIN, so two further messages cover a PIN
 * that belongs to someone else.
 */
export const texts = (): Catalogue => ({
  pinlock_title: "PIN-Sperre",
  // Needs a name; without one, pinlock_welcomeanon is the greeting to use.
  pinlock_welcome: (person) => `Willkommen zurück, ${person}`,
  pinlock_welcomeanon: "Willkommen zurück",
  pinlock_enter: "PIN eingeben",
  pinlock_current: "Geben Sie Ihre aktuelle PIN ein",
  pinlock_new: "Wählen Sie eine PIN",
  pinlock_repeat: "Wiederholen Sie die PIN",
  pinlock_done: "Fertig",
  pinlock_mismatch: "Die PINs stimmen nicht überein",
  pinlock_wrong: "Falsche PIN",
  // The number stands after a colon, so 1 and 3 need no different wording.
  pinlock_attemptsleft: (count) => `verbleibende Versuche: ${count}`,
  // The time must include its unit, as in "30 Sekunden".
  pinlock_blocked: (time) => `Zu viele Versuche. Erneut versuchen in ${time}`,
  pinlock_error: "Etwas ist schiefgelaufen. Bitte erneut versuchen",
  // The length of four is part of the text and must change along with the PIN length.
  pinlock_entered: (count) => `${count} von 4 eingegeben`,
  pinlock_digit: (digit) => `Ziffer ${digit}`,
  pinlock_delete: "Löschen",
  pinlock_keyboardhint: "Sie können auch die Tastatur benutzen",
  pinlock_forgot: "PIN vergessen?",
  pinlock_forgotwarning:
    "Um sich wieder anzumelden, brauchen Sie Ihre Merkphrase oder Ihren privaten Schlüssel. Ohne sie ist der Zugang zum Konto für immer verloren.",
  pinlock_signout: "Abmelden",
  pinlock_purpose:
    "Die PIN schützt die App vor anderen, die an Ihr Gerät kommen. Ihre Merkphrase müssen Sie trotzdem aufschreiben.",
  pinlock_enabled: "PIN ist festgelegt",
  pinlock_changed: "PIN geändert",
  pinlock_disabled: "PIN deaktiviert",
  // Here person is the owner of the PIN being replaced, not the one setting the new PIN.
  pinlock_replaces: (person) => `Auf diesem Gerät gibt es nur eine PIN. Ihre ersetzt die von ${person}`,
  pinlock_occupied: (person) =>
    `${person} hat dieses Gerät mit einer PIN gesperrt. Entsperren Sie zuerst die andere Seite`,
  pinlock_lockafter: "Sperren nach",
  // The abbreviation avoids a plural: 1 and 15 both take "Min."
  pinlock_minutes: (count) => `${count} Min.`,
  pinlock_security: "Sicherheit",
  pinlock_settingname: "PIN",
  pinlock_stateon: "Ein",
  pinlock_stateoff: "Aus",
  pinlock_set: "PIN festlegen",
  pinlock_change: "PIN ändern",
  pinlock_disable: "PIN deaktivieren",
  pinlock_locknow: "Jetzt sperren",
});
