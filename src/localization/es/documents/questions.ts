/** Questions and answers, in groups. */
import { markup } from "../../../base/safe-html";
import type { Documents, LongText } from "../../documents";

/**
 * Builds the Spanish answers from the product's name and e, which is given the key of an interface
 * text. Answers quote buttons through e, as in e("follow"), so they keep the words people see on
 * the screen; a key renamed in the interface has to be renamed here too. Questions are plain
 * strings, answers are markup because they hold paragraphs and links. The ids aren't translated
 * and stay as they are, even with spaces or odd spelling, as in "taking time". In the group
 * "roadmap", the shorthand name makes the product's name its heading.
 */
const questions: LongText<Documents["questions"]> = ({ name }, e) => ({
  groups: [
    {
      id: "how-it-works",
      name: `Cómo funciona ${name}`,
      group: [
        {
          id: "what-is",
          q: `¿Qué es ${name}?`,
          a: markup`<p>Una red social que no es de nadie. Escribes publicaciones, artículos y comentarios, compartes fotos y videos y valoras lo que escriben los demás. Todo lo guardan muchos equipos informáticos en muchos países, así que ninguna empresa puede apagarla, venderla ni cambiar las reglas de un día para otro.</p>`,
        },
        {
          id: "how-it-words",
          q: "¿Cómo empiezo?",
          a: markup`<p>Para leer no necesitas cuenta. Para escribir, pulsa «${e("signupmenu")}»: eliges un nombre, apuntas doce palabras y resuelves un pequeño acertijo. No cuesta nada. La red te regala después unas monedas para tus primeras publicaciones, normalmente en pocos minutos. Nadie te pide el correo ni el teléfono.</p>`,
        },
        {
          id: "signback",
          q: "¿Cómo vuelvo a entrar? ¿Y si pierdo mis palabras?",
          a: markup`<p>Con tus doce palabras o con tu clave privada. Pulsa «${e("signinmenu")}» y escríbelas en su orden. Son tu nombre y tu contraseña a la vez. Si las pierdes, pierdes la cuenta: nadie puede volver a enviártelas, tampoco quienes hacen ${name}. Apúntalas en papel y guárdalo en casa.</p>`,
        },
        {
          id: "behind-scenes",
          q: "¿Qué pasa cuando publico algo y quién lo ve?",
          a: markup`<p>Tu dispositivo firma la publicación con tu clave y la envía a la red. En segundos los demás pueden leerla, también sin cuenta: considera pública cada publicación. Un minuto después, más o menos, queda escrita en el siguiente bloque, y desde entonces cada nodo tiene una copia. Si se corta la conexión, la publicación espera en tu dispositivo y sale sola. Los chats privados están cifrados.</p>`,
        },
        {
          id: "blocks",
          q: "¿Qué es un bloque?",
          a: markup`<p>Una página de un libro que copia mucha gente. Cada minuto, más o menos, la red llena una página nueva con todo lo que se acaba de escribir, valorar y pagar. Ninguna página se arranca. Por eso nadie puede cambiar tus palabras a escondidas, y por eso tú tampoco puedes retirarlas del todo.</p>`,
        },
      ],
    },
    {
      id: "zeltcoin",
      name: "Zeltcoin (ZELT)",
      group: [
        {
          id: "app-store",
          q: "¿Para qué sirven aquí las monedas?",
          a: markup`<p>Todo lo que escribes necesita una cantidad mínima, y así las máquinas no pueden inundar la red. También puedes dar las gracias a un autor, suscribirte a alguien o hacer que una publicación se muestre más. Para el día a día bastan las monedas del principio.</p>`,
        },
        {
          id: "zeltcoinstock",
          q: "¿Quién hace monedas nuevas y cuánto valen?",
          a: markup`<p>La propia red. Da monedas nuevas a los nodos que la mantienen en marcha. Nadie puede hacer más de las que permiten las reglas; las cifras están en el <a href="/blockexplorer/">explorador de bloques</a>. El precio lo ponen quienes compran y venden. Cambia cada día y puede caer a cero.</p>`,
        },
      ],
    },
    {
      id: "buy-zelt",
      name: "Cómo comprar ZELT",
      group: [
        {
          id: "buy-zelt1",
          q: "¿Dónde puedo comprar ZELT?",
          a: markup`<p>A otras personas en ${name}, que aceptan dinero, o en tu cartera con otra criptomoneda: pulsa allí «${e("buy")}».</p>`,
        },
        {
          id: "buy-zelt23",
          q: "¿Cómo encuentro un vendedor?",
          a: markup`<p>Mira las ofertas del mercado y quién las ha escrito. Elige a alguien con buena reputación que lleve tiempo aquí.</p>`,
        },
        {
          id: "buy-zelt3",
          q: "¿De qué hablamos primero?",
          a: markup`<p>Del precio, de cómo pagas y de quién empieza. Escribe al vendedor en el chat y deja allí por escrito lo que acordéis.</p>`,
        },
        {
          id: "buy-zelt4",
          q: "¿Qué necesita de mí el vendedor?",
          a: markup`<p>Solo tu dirección. Está en tu cartera, en «${e("wrecieve")}». No des nunca a nadie tus doce palabras: abren tu cuenta.</p>`,
        },
        {
          id: "buy-zelt5",
          q: "¿Cuándo llegan las monedas?",
          a: markup`<p>Normalmente pocos minutos después de que el vendedor las envíe. Tu cartera las muestra sola.</p>`,
        },
        {
          id: "buy-zelt6",
          q: "¿Y si algo sale mal?",
          a: markup`<p>Nadie puede recuperar un pago, tampoco ${name}. Por eso, empieza con una cantidad pequeña y compra más cuando haya llegado.</p>`,
        },
      ],
    },
    {
      id: "earncorvellaen",
      name: "Cómo tener un nodo y ganar ZELT",
      group: [
        {
          id: "earncorvella1en",
          q: "¿Qué es un nodo?",
          a: markup`<p>Un programa que guarda una copia de la red y la pasa a otros. Cuanta más gente tiene uno, más difícil es hacer callar a alguien. De vez en cuando un nodo hace el siguiente bloque, y la red se lo paga con monedas nuevas.</p>`,
        },
        {
          id: "earncorvella2en",
          q: "1. Mira tu equipo",
          a: markup`<p>Tiene que estar encendido día y noche, con una conexión estable, 5 GB de memoria libre y al menos 50 GB libres en un SSD. Sirve Windows o Linux. No hace falta que sea rápido.</p>`,
        },
        {
          id: "earncorvella3en",
          q: "2. Descarga el nodo",
          a: markup`<p>Viene con la aplicación de ${name} para equipos de escritorio. Tómala de nuestra <a href="about?id=about-easynode">página de nodos</a> y de ningún otro sitio. Los programas de otras fuentes pueden robar las monedas que pongas en ellos.</p>`,
        },
        {
          id: "earncorvella4en",
          q: "3. Instálalo y ábrelo",
          a: markup`<p>Abre el archivo descargado y sigue sus pasos. Después entra en la aplicación con tu cuenta, abre allí tus páginas, elige «${e("easyNode_e10000")}» y pulsa «${e("easyNode_e10001")}».</p>`,
        },
        {
          id: "earncorvella5en",
          q: "4. Deja que se ponga al día",
          a: markup`<p>El nodo carga primero todo lo que se ha escrito aquí desde el principio. Tarda entre unas horas y unos días, y muestra por dónde va. Puedes cerrarlo mientras tanto: sigue donde lo dejó.</p>`,
        },
        {
          id: "earncorvella6en",
          q: "5. Conoce su cartera",
          a: markup`<p>El nodo tiene una cartera propia, en la misma página. Tus doce palabras no la abren: sus claves están en un archivo de este equipo. Si lo pierdes, pierdes las monedas que haya dentro.</p>`,
        },
        {
          id: "earncorvella7en",
          q: "6. Guarda una copia de la cartera",
          a: markup`<p>Pulsa «${e("easyNode_e10029")}» y pon el archivo guardado en otro dispositivo, por ejemplo en una memoria USB dentro de un cajón. Así un disco roto no te cuesta nada. No le des el archivo a nadie: quien lo tenga puede llevarse las monedas.</p>`,
        },
        {
          id: "earncorvella8en",
          q: "7. Crea una dirección",
          a: markup`<p>En la cartera del nodo, pulsa «${e("easyNode_e10027")}». Te muestra una dirección nueva; cópiala.</p>`,
        },
        {
          id: "earncorvella9en",
          q: "8. Pon monedas",
          a: markup`<p>Aquí en ${name}, abre tu cartera, pulsa «${e("wsend")}» y pega la dirección del nodo. Envía primero una cantidad pequeña y el resto cuando haya llegado. Los pagos no se pueden recuperar.</p>`,
        },
        {
          id: "earncorvella10en",
          q: "9. Espera a que cuenten",
          a: markup`<p>Las monedas tienen que descansar un tiempo en el nodo antes de participar. Cuando lo hacen, junto a «${e("easyNode_e10023")}» aparece «${e("easyNode_e10031")}». Deja el equipo encendido y la aplicación abierta.</p>`,
        },
        {
          id: "earncorvella11en",
          q: "¿Cuánto voy a ganar?",
          a: markup`<p>Nadie puede prometer una cantidad. Qué nodo hace el siguiente bloque lo decide la suerte: cuantas más monedas tenga el tuyo, más posibilidades. La calculadora de la <a href="about?id=about-easynode">página de nodos</a> te da una idea.</p>`,
        },
        {
          id: "earncorvella12en",
          q: "¿Cómo recupero mis monedas?",
          a: markup`<p>Son tuyas todo el tiempo. En la cartera del nodo, pulsa «${e("easyNode_e10028")}» y pega tu propia dirección. Está aquí, en tu cartera, en «${e("wrecieve")}».</p>`,
        },
      ],
    },
    {
      id: "video",
      name: "Videos",
      group: [
        {
          id: "savevideo",
          q: "¿Puedo guardar un video para más tarde?",
          a: markup`<p>Sí. Abre el menú de la publicación y elige «${e("savePost")}». En las aplicaciones de escritorio y Android el video viene con ella y se ve sin conexión. Lo guardado está en «${e("saved")}».</p>`,
        },
        {
          id: "permissions",
          q: "¿Por qué no puedo subir videos todavía?",
          a: markup`<p>Los videos ocupan mucho, así que los servidores piden antes un poco de confianza: al menos 5 ZELT en tu cuenta o una reputación de 100. Mientras tanto puedes compartir videos de otros sitios con su enlace.</p>`,
        },
        {
          id: "stats",
          q: "¿Cuánta gente ha visto mi video?",
          a: markup`<p>Abre tus páginas y elige «${e("videoCabinet")}». Cada video muestra allí sus visitas, valoraciones y comentarios.</p>`,
        },
        {
          id: "technology",
          q: "¿Dónde están los videos?",
          a: markup`<p>En servidores de video que distintas personas mantienen para la red; en la blockchain solo está el enlace. Mientras miras, tu dispositivo puede pasar partes de la película a otros que también la ven. Puedes apagarlo en los ajustes: «${e("videop2psettings")}».</p>`,
        },
        {
          id: "taking time",
          q: "¿Por qué tarda tanto en poder verse mi video?",
          a: markup`<p>Después de subirlo, el servidor hace copias de varios tamaños para que se vea también en un teléfono con mala conexión. Con una película larga tarda una hora o más. Mientras tanto puedes escribir la publicación: aparece en cuanto el video está listo.</p>`,
        },
      ],
    },
    {
      id: "Uploading",
      name: "Cómo subir un video",
      group: [
        {
          id: "Uploading1",
          q: "¿Qué puedo subir?",
          a: markup`<p>Archivos de video y audio de hasta 4 GB, de casi cualquier tipo: mp4, mov, mkv, avi y más. Tiene que ser algo que puedas publicar.</p>`,
        },
        {
          id: "Uploading2",
          q: "1. Empieza una publicación",
          a: markup`<p>Haz clic en el campo «${e("whatsnew")}», arriba en la página de inicio.</p>`,
        },
        {
          id: "Uploading3",
          q: "2. Añade el video",
          a: markup`<p>Pulsa «${e("peertubeAddVideo")}» debajo del campo y después «${e("selectVideoFile")}».</p>`,
        },
        {
          id: "Uploading4",
          q: "3. Déjalo viajar",
          a: markup`<p>Ves por dónde va. Puedes hacer pequeña la ventana y seguir escribiendo. Si se corta la conexión, la subida sigue sola; si has cerrado la página, elige otra vez el mismo archivo.</p>`,
        },
        {
          id: "Uploading5",
          q: "4. Di de qué trata",
          a: markup`<p>Pon un título al video, escribe unas palabras y añade etiquetas para que lo encuentren.</p>`,
        },
        {
          id: "Uploading6",
          q: "5. Elige una imagen",
          a: markup`<p>Se ve antes de empezar el video. El servidor propone una de la película; con «${e("art_changecover")}» pones otra.</p>`,
        },
        {
          id: "Uploading7",
          q: "6. Publícalo",
          a: markup`<p>Pulsa «${e("spost")}». Las publicaciones son públicas y se quedan en la blockchain, así que mira una vez más antes. Un video que no se publica en tres semanas se borra del servidor.</p>`,
        },
      ],
    },
    {
      id: "Myvideos",
      name: "Tus videos en un solo sitio",
      group: [
        {
          id: "Myvideos1",
          q: "¿Dónde están todos mis videos?",
          a: markup`<p>Abre tus páginas y elige «${e("videoCabinet")}». Allí está lo que has publicado, junto a lo que todavía espera su publicación.</p>`,
        },
        {
          id: "Myvideos2",
          q: "¿Cómo encuentro uno entre muchos?",
          a: markup`<p>Escribe una palabra de su nombre en el buscador, o cambia el orden de la lista: por fecha, valoración o número de comentarios.</p>`,
        },
        {
          id: "Myvideos3",
          q: "¿Cómo publico un video que ya había subido?",
          a: markup`<p>Búscalo en «${e("unPostedVideos")}» y pulsa «${e("attachVideoLenta")}». La publicación se abre con el video dentro.</p>`,
        },
        {
          id: "Myvideos4",
          q: "¿Puedo cambiar su imagen?",
          a: markup`<p>Sí, con «${e("editWallpaper")}» en el menú del video. Las publicaciones muestran también la imagen nueva.</p>`,
        },
        {
          id: "Myvideos5",
          q: "¿Puedo cambiar su nombre o su descripción?",
          a: markup`<p>Sí. Hasta que lo publicas, con «${e("editVideoDescription")}» en el menú del video; después, en el menú de su publicación.</p>`,
        },
        {
          id: "Myvideos6",
          q: "¿Cómo borro un video?",
          a: markup`<p>Con «${e("removeVideo")}» en su menú. La película desaparece del servidor y no se puede recuperar. La publicación que la mostraba se queda sin ella hasta que la borres también.</p>`,
        },
      ],
    },
    {
      id: "roadmap",
      name,
      group: [
        {
          id: "walletaddresses",
          q: "¿En qué se diferencian mi dirección y las direcciones de mi cartera?",
          a: markup`<p>Tu dirección es de tu cuenta: todos pueden ver lo que recibe y lo que envía. Las direcciones de tu cartera no están unidas a tu perfil. Las mismas doce palabras abren las dos cosas.</p>`,
        },
        {
          id: "linktoprofile",
          q: "¿Cómo invito a alguien?",
          a: markup`<p>Abre tu página, elige «${e("shareAuthor")}» y envía el enlace. Quien llega por él te sigue desde el primer momento.</p>`,
        },
        {
          id: "starsystem",
          q: "¿Qué significan las estrellas?",
          a: markup`<p>De tres a cinco estrellas dicen cuánto te gusta una publicación y suben la reputación de quien la escribe. Una o dos son solo para lo que aquí está prohibido, como la violencia, el spam o las obras robadas. Si simplemente no te gusta, sigue adelante. Una valoración no se puede cambiar ni retirar.</p>`,
        },
        {
          id: "updateprofiletime",
          q: "¿Cada cuánto puedo cambiar mi perfil?",
          a: markup`<p>Una vez por hora. Todos ven el cambio cuando está en el siguiente bloque, normalmente en uno o dos minutos.</p>`,
        },
        {
          id: "mobileapp",
          q: "¿Hay una aplicación para mi teléfono?",
          a: markup`<p>Para Android hay una en la <a href="about?id=about-download">página de descargas</a>. En un iPhone, abre este sitio en el navegador y <a href="corvella_iphone">añádelo a la pantalla de inicio</a>.</p>`,
        },
        {
          id: "postinglimit",
          q: "¿Cuánto puedo escribir en un día?",
          a: markup`<p>Depende de tu reputación y crece con ella. Lo que te queda hoy está en tus páginas, en «${e("limits")}». Los límites evitan que las máquinas inunden la red y se llenan de nuevo en un día.</p>`,
        },
        {
          id: "reputation",
          q: "¿Qué es la reputación?",
          a: markup`<p>Un número que muestra cómo valoran los demás lo que escribes. Las buenas valoraciones lo suben y las malas lo bajan. Con más reputación puedes hacer más cosas al día y subir videos.</p>`,
        },
        {
          id: "deletepostoruser",
          q: "¿Puedo retirar una publicación o borrar mi cuenta?",
          a: markup`<p>Cambia o borra una publicación desde su menú. Desaparece de ${name}, pero en la blockchain pueden quedar copias para siempre. La cuenta se borra en los ajustes, y tampoco tiene vuelta atrás. No escribas nada que tengas que retirar.</p>`,
        },
        {
          id: "usersearch",
          q: "¿Cómo encuentro a otras personas?",
          a: markup`<p>Escribe su nombre en el buscador de arriba. También encuentra publicaciones y etiquetas.</p>`,
        },
        {
          id: "follow",
          q: "¿Cómo sigo a alguien?",
          a: markup`<p>Abre su página y pulsa «${e("follow")}». Sus publicaciones aparecen entonces en «${e("e13137")}». Todos pueden ver a quién sigues.</p>`,
        },
        {
          id: "otherbrowsers",
          q: `¿En qué navegadores funciona ${name}?`,
          a: markup`<p>En todos los actuales: Chrome, Edge, Firefox, Safari y sus parientes. Si algo se ve mal, actualiza primero el navegador.</p>`,
        },
        {
          id: "replypost",
          q: "¿Cómo respondo a una publicación?",
          a: markup`<p>Escribe un comentario debajo. Para responder a un comentario, pulsa «${e("reply")}» en él. También puedes compartirla con unas palabras tuyas.</p>`,
        },
        {
          id: "addtags",
          q: "¿Para qué sirven las etiquetas?",
          a: markup`<p>Con ellas la gente encuentra tu publicación. Escribe una palabra con # delante o elige una debajo de la publicación. Dos o tres que encajan valen más que diez que no.</p>`,
        },
        {
          id: "usepublicaddress",
          q: "¿Puede alguien entrar con mi dirección?",
          a: markup`<p>No. Tu dirección es como el número de tu casa: puedes dársela a quien quiera enviarte monedas. La puerta solo la abren las doce palabras o la clave privada. Nadie de ${name} te las pedirá nunca.</p>`,
        },
        {
          id: "desktopmac",
          q: "¿Hay una aplicación para mi equipo?",
          a: markup`<p>Sí, para Windows, macOS y Linux, en la <a href="about?id=about-download">página de descargas</a>. Funciona también donde este sitio está bloqueado, y guarda videos para más tarde.</p>`,
        },
        {
          id: "dark-mode",
          q: "¿Hay un tema oscuro?",
          a: markup`<p>Sí. Abre los ajustes y elige «${e("e13267")}» en «${e("settingsTheme")}».</p>`,
        },
        {
          id: "banning",
          q: "¿Pueden cerrar mi cuenta?",
          a: markup`<p>Ninguna empresa puede. Pero la gente decide aquí junta lo que no quiere: un jurado puede ocultar lo que rompe las reglas, y una cuenta cuya reputación cae a -12 ya no puede escribir. Cualquiera puede además bloquearte para sí. Tú puedes seguir leyendo, y tus monedas siguen siendo tuyas.</p>`,
        },
        {
          id: "Apple App",
          q: "¿Por qué no hay aplicación en la tienda de Apple?",
          a: markup`<p>Una tienda puede quitar una aplicación en cualquier momento. Por eso ${name} vive en el navegador del iPhone: <a href="corvella_iphone">añádelo a la pantalla de inicio</a> y se abre como cualquier otra.</p>`,
        },
        {
          id: "Missing ZELKT",
          q: "¿Dónde están mis monedas?",
          a: markup`<p>Mira primero si has entrado en la cuenta correcta: cada una tiene su cartera. Las monedas recién enviadas tardan unos minutos. Las que están en staking o esperan su bloque cuentan más tarde. Tus pagos están en la cartera con su fecha y su estado; el <a href="/blockexplorer/">explorador de bloques</a> muestra lo mismo a todos.</p>`,
        },
      ],
    },
  ],
});

/**
 * Exports the function, not finished answers, so nothing is built until a name and e are given.
 * Figures in the answers are typed into the sentences: 4 GB for an upload, 5 ZELT or a reputation
 * of 100 for videos, -12 for losing the right to write. A changed limit has to be changed here by
 * hand. Step numbers are typed too and don't follow the ids: "Uploading2" is step 1 and
 * "Uploading7" is step 6, so moving a step means renumbering its neighbours. Links without a
 * leading slash depend on the address of the page that shows them.
 */
export default questions;
