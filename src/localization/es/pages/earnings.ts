/** The page about earning with what one writes. */
import type { Catalogue } from "../../texts";

export const texts = (): Catalogue => ({
  monet_title: "Gana con lo que escribes en Corvella",
  monet_subtitle: "Los anunciantes pagan por los impulsos. Los autores se reparten lo que pagan.",
  monet_howworks_title: "Cómo funciona",
  monet_howworks_text_1:
    "Los anunciantes compran Zeltcoin y con ellos impulsan sus publicaciones en Corvella. Una parte va a los autores cuyas publicaciones la gente lee, valora y comenta. Los anunciantes y quienes tienen un nodo encontrarán más información en nuestro sitio web.",
  monet_participation_title: "Quién puede participar",
  monet_participation_text_1: "Todo el que recibe valoraciones y comentarios sinceros en sus propias publicaciones.",
  monet_participation_text_2:
    "Abre tu perfil en Corvella, elige la monetización y actívala. Si tienes preguntas, escribe al soporte.",
  monet_participation_text_3: "Las publicaciones que incumplen las normas no ganan nada.",
  monet_monet_withdrawal_title: "Cómo recibes tus ganancias",
  monet_monet_withdrawal_text_1:
    "Llegan a tu cartera cada semana. Puedes guardarlas, gastarlas en impulsos o cambiarlas por otra moneda. Si falta algo, escribe al soporte.",
  monet_calculation_title: "Cómo se calculan los pagos",
  monet_calculation_text1:
    "Contamos las valoraciones y los comentarios que tus publicaciones han recibido durante la semana de personas con buena reputación, y los comparamos con los de todos los autores.",
  monet_increaseearnings_title: "Cómo ganar más",
  monet_increaseearnings_text1: "Escribe con regularidad y sobre lo que conoces.",
  monet_increaseearnings_text2: "Responde a quienes comentan tus publicaciones.",
  monet_increaseearnings_text3: "Comparte tus publicaciones de Corvella en otros sitios con tu enlace de referido.",
  monet_footer_1: "Escribe en Corvella y gana Zeltcoin",
  monet_signup: "Únete a Corvella",
  monet_footer_2: "¿Tienes una pregunta? Escribe al soporte.",
});
