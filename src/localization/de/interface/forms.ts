/** What fields of every form say at their own place. */
import type { Catalogue } from "../../texts";

/**
 * Supplies the German hints that a form shows at a field: missing or unclear input, values that
 * were corrected, and expected formats. The functions only word a result; checking, rounding and
 * limiting happen before they are called.
 */
export const texts = (): Catalogue => ({
  fieldMissing: "Bitte ausfüllen",
  fieldMissingChoice: "Bitte etwas auswählen",
  fieldMissingTick: "Ohne das geht es nicht weiter",
  fieldNumber: "Bitte eine Zahl schreiben, etwa 12.5",
  fieldWholeNumber: "Bitte eine ganze Zahl schreiben",
  // Used when a comma can be read in two ways: for "12,500" the readings would be whole "12500"
  // and parts "12.5".
  fieldUnclear: ({ whole, parts }) =>
    `Das Komma kann ${whole} oder ${parts} heißen. Bitte so schreiben, wie es gemeint ist`,
  // Says that the value has already been changed, unlike fieldTooLittle, which only names the
  // minimum.
  fieldMost: (most) => `Auf ${most} geändert, mehr geht nicht`,
  fieldLeast: (least) => `Auf ${least} geändert, weniger geht nicht`,
  fieldTooLittle: (least) => `Mindestens ${least}`,
  fieldRounded: (decimals) => `Auf ${decimals} Nachkommastellen gerundet`,
  fieldRoundedWhole: "Auf eine ganze Zahl gerundet",
  fieldLong: (most) => `Bitte höchstens ${most} Zeichen`,
  fieldSign: (sign) => `Bitte ohne „${sign}“ schreiben`,
  fieldNickname: "Nur die Buchstaben a bis z, Ziffern und _, ohne Leerzeichen",
  fieldEmail: "Eine E-Mail-Adresse sieht so aus: name@example.com",
  fieldLink: "Ein Link sieht so aus: https://example.com",
  fieldPhone: "Bitte eine Telefonnummer schreiben",
  // The endings vary by field, but the 30 MB are part of the sentence and don't follow a limit set
  // elsewhere.
  fieldFile: (endings) => `Bitte eine Datei mit der Endung ${endings} wählen, höchstens 30 MB groß`,
  fieldShow: "Zeigen, was geschrieben ist",
  fieldTreeSearch: "Suchen",
  fieldTreeGroup: (name) => `Was in ${name} enthalten ist`,
  fieldStrengthSimple: "Leicht zu erraten",
  fieldStrengthMedium: "Könnte stärker sein",
  fieldStrengthStrong: "Stark",
  fieldStrengthSuper: "Sehr stark",
});
