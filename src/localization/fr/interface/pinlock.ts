/** The PIN lock. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  pinlock_title: "Verrouillage par code PIN",
  pinlock_welcome: (person) => `Heureux de vous revoir, ${person}`,
  pinlock_welcomeanon: "Heureux de vous revoir",
  pinlock_enter: "Saisissez votre code PIN",
  pinlock_current: "Saisissez votre code PIN actuel",
  pinlock_new: "Créez un code PIN",
  pinlock_repeat: "Répétez le code PIN",
  pinlock_done: "Terminé",
  pinlock_mismatch: "Les codes PIN ne correspondent pas",
  pinlock_wrong: "Code PIN incorrect",
  pinlock_attemptsleft: (count) => `tentatives restantes : ${count}`,
  pinlock_blocked: (time) => `Trop de tentatives. Réessayez dans ${time}`,
  pinlock_error: "Un problème est survenu. Réessayez",
  pinlock_entered: (count) => `${count} sur 4 saisis`,
  pinlock_digit: (digit) => `Chiffre ${digit}`,
  pinlock_delete: "Effacer",
  pinlock_keyboardhint: "Vous pouvez utiliser votre clavier",
  pinlock_forgot: "Code PIN oublié ?",
  pinlock_forgotwarning:
    "Pour vous reconnecter, il vous faudra votre phrase mnémonique ou votre clé privée. Sans elles, l'accès au compte sera perdu pour toujours.",
  pinlock_signout: "Se déconnecter",
  pinlock_purpose:
    "Le code PIN protège l'application des autres personnes qui y auraient accès. Il ne remplace pas une sauvegarde de votre phrase mnémonique.",
  pinlock_enabled: "Code PIN créé",
  pinlock_changed: "Code PIN modifié",
  pinlock_disabled: "Code PIN désactivé",
  pinlock_replaces: (person) => `Cet appareil ne garde qu'un seul code PIN. Le vôtre remplacera celui de ${person}`,
  pinlock_occupied: (person) =>
    `${person} a verrouillé cet appareil avec un code PIN. Déverrouillez d'abord cette page`,
  pinlock_lockafter: "Verrouiller après",
  pinlock_minutes: (count) => `${count} min`,
  pinlock_security: "Sécurité",
  pinlock_settingname: "Code PIN",
  pinlock_stateon: "Activé",
  pinlock_stateoff: "Désactivé",
  pinlock_set: "Créer un code PIN",
  pinlock_change: "Changer le code PIN",
  pinlock_disable: "Désactiver le code PIN",
  pinlock_locknow: "Verrouiller maintenant",
});
