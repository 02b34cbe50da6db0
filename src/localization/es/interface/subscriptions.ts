/** Privileged subscriptions, for authors and for those who pay. */
import { markup } from "../../../base/safe-html";
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  managePaidSubscription: "Suscripciones privilegiadas",
  paidsubscription_condition_caption: "Configurar las suscripciones privilegiadas",
  paidsubscription_condition_text:
    "Pon un precio a la suscripción privilegiada a tu canal y podrás publicar solo para quienes te apoyan. Un usuario verá ese contenido si lo que te ha transferido en el período alcanza o supera el precio que has fijado.",
  paidsubscription_condition_hyvalue: "Por seis meses",
  paidsubscription_condition_yvalue: "Por un año",
  paidsubscription_condition_value: "Precio mensual de la suscripción privilegiada",
  paidsubscription_removecondition: "Desactivar las suscripciones privilegiadas",
  paidsubscription_removecondition_question:
    "¿Seguro que quieres desactivar las suscripciones privilegiadas? Todos tus seguidores podrán ver lo que has publicado.",
  paidsubscription_addcondition: "Añadir las condiciones de la suscripción privilegiada",
  paidsubscription_updatecondition: "Cambiar las condiciones de la suscripción privilegiada",
  paidsubscription_updatecondition_question:
    "¿Seguro que quieres cambiar el precio de tu suscripción privilegiada? Las nuevas condiciones valdrán también para lo que ya has publicado.",
  paidsubscription_updatecondition_success:
    "Las condiciones de tu suscripción privilegiada han cambiado. Se aplicarán a los usuarios en un día.",
  getpaidsubscription2: "Obtener suscripción privilegiada",
  getpaidsubscription3: "Renovar suscripción privilegiada",
  getpaidsubscription_text: "Verás todo lo que el autor publica para sus suscriptores privilegiados.",
  getpaidsubscription_acceptQuestion: "¿Confirmas lo siguiente: ",
  getpaidsubscription_acceptQuestion_paid: ({ name: author, amount }) =>
    markup`Transferir a <b>${author}</b> <b>${amount} ZELT</b> por la suscripción privilegiada`,
  getpaidsubscription_acceptQuestion_subscribe: ({ name: author }) => markup`Seguir a <b>${author}</b>`,
  getpaidsubscription_option_1m: "Comprar una suscripción de 1 mes",
  getpaidsubscription_option_6m: "Comprar una suscripción de 6 meses",
  getpaidsubscription_option_1y: "Comprar una suscripción de 1 año",
  getpaidsubscription_option_1m_p: "Pagar la diferencia por 1 mes",
  getpaidsubscription_option_6m_p: "Pagar la diferencia por 6 meses",
  getpaidsubscription_option_1y_p: "Pagar la diferencia por 1 año",
  getpaidsubscription_select_option: "Elige cómo pagar la suscripción privilegiada",
  getpaidsubscription_option_p: (date) =>
    `La suscripción terminará el ${date}, pero podrás renovarla más tarde por menos dinero.`,
  getPaidSubscription: "Suscripción privilegiada",
  getpaidsubscription_paidsuccess_text: "Tu suscripción privilegiada ya está pagada.",
  getpaidsubscription_paidsuccess_until: (date) => markup`Suscripción pagada hasta el <b>${date}</b>`,
  getpaidsubscription_paidsuccess_text_relation:
    "El acceso al contenido para suscriptores privilegiados ya está pagado. Solo te queda seguir al autor",
  getpaidsubscription_paidsuccess_removecodition_text:
    "El autor ha desactivado las suscripciones privilegiadas, así que ahora todos sus seguidores pueden ver lo que publicó para sus suscriptores privilegiados.",
  getpaidsubscription_until: (date) => `hasta el ${date}`,
  getpaidsubscription_given: "Ya aportado",
  getpaidsubscription_toPay: "A pagar",
  getpaidsubscription_pay: (amount) => `Pagar ${amount} ZELT`,
  getpaidsubscription_changed: "La cantidad que falta ha cambiado. Ahora mismo no se ha pagado nada.",
  getpaidsubscription_ends: "Termina sola: después no se te cobra nada.",
  getpaidsubscription_noprice: "Este autor no ofrece suscripciones privilegiadas.",
});
