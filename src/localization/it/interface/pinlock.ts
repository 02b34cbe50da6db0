/** The PIN lock. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  pinlock_title: "Blocco con PIN",
  pinlock_welcome: (person) => `È bello rivederti, ${person}`,
  pinlock_welcomeanon: "È bello rivederti",
  pinlock_enter: "Inserisci il PIN",
  pinlock_current: "Inserisci il PIN attuale",
  pinlock_new: "Crea un PIN",
  pinlock_repeat: "Ripeti il PIN",
  pinlock_done: "Fatto",
  pinlock_mismatch: "I PIN non corrispondono",
  pinlock_wrong: "PIN errato",
  pinlock_attemptsleft: (count) => `tentativi rimasti: ${count}`,
  pinlock_blocked: (time) => `Troppi tentativi. Riprova tra ${time}`,
  pinlock_error: "Qualcosa è andato storto. Riprova",
  pinlock_entered: (count) => `Inseriti ${count} di 4`,
  pinlock_digit: (digit) => `Cifra ${digit}`,
  pinlock_delete: "Cancella",
  pinlock_keyboardhint: "Puoi usare la tastiera",
  pinlock_forgot: "Hai dimenticato il PIN?",
  pinlock_forgotwarning:
    "Per accedere di nuovo ti servirà la frase mnemonica o la chiave privata. Senza, l'accesso all'account è perso per sempre.",
  pinlock_signout: "Esci",
  pinlock_purpose:
    "Il PIN protegge l'app se finisce in mano ad altri. Non sostituisce una copia della frase mnemonica.",
  pinlock_enabled: "PIN impostato",
  pinlock_changed: "PIN cambiato",
  pinlock_disabled: "PIN disattivato",
  pinlock_replaces: (person) =>
    `Questo dispositivo conserva un solo PIN. Il tuo prende il posto di quello di ${person}`,
  pinlock_occupied: (person) => `${person} ha bloccato questo dispositivo con un PIN. Prima sblocca quella pagina`,
  pinlock_lockafter: "Blocca dopo",
  pinlock_minutes: (count) => `${count} min`,
  pinlock_security: "Sicurezza",
  pinlock_settingname: "PIN",
  pinlock_stateon: "Attivo",
  pinlock_stateoff: "Non attivo",
  pinlock_set: "Imposta il PIN",
  pinlock_change: "Cambia il PIN",
  pinlock_disable: "Disattiva il PIN",
  pinlock_locknow: "Blocca ora",
});
