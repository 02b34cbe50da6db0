/** Everybody who writes in Spanish. */
import type { Tongue, Voice } from "./voice";

const lucia: Voice = {
  name: "Lucía Ferrer",
  face: "person-lucia",
  about: "Ciencia leída despacio. Profesora de física, madre de dos experimentos.",
  site: "cienciadespacio.example",
  tags: ["ciencia", "naturaleza", "historias"],
  pictures: ["moon", "saturn", "tide", "flowers", "night"],
  posts: [
    {
      title: "Por qué la tostada cae por el lado de la mantequilla",
      text: `Porque la mesa mide setenta y cinco centímetros. La tostada solo tiene tiempo de dar media vuelta. Con una mesa de tres metros caería casi siempre bien, pero habría que desayunar con escalera.

Lo hemos comprobado en clase con cuarenta tostadas. El conserje ya no me saluda.`,
      tags: ["humor"],
      remarks: [["Probado con seis tostadas. El perro apoya la ciencia."]],
    },
    {
      text: "Un alumno me preguntó cuánto pesa una nube. Le dije: unas quinientas toneladas. Miró por la ventana y se apartó un poco.",
      tags: ["humor"],
      pictures: ["coast"],
      remarks: [
        [
          "¿Y las nubes por qué no se caen, entonces?",
          "Se caen todo el rato, pero tan despacio que les da tiempo a cambiar de idea.",
        ],
      ],
    },
    {
      title: "La marea, explicada a mi abuela",
      text: "La Luna tira del agua como tú tirabas del mantel. Lo que queda más cerca se levanta. Ella pensó un rato y dijo: «¿Y quién recoge después?». Sigo buscando la respuesta.",
      tags: ["abuelas"],
      pictures: ["tide", "moon"],
      remarks: [["Mi abuela también preguntaría quién recoge."]],
    },
    {
      title: "Una gota, muy despacio",
      text: "Cae, rebota, duda y vuelve a caer. Todo eso pasa cada vez que te lavas las manos.",
      video: "tide",
    },
    {
      text: "Mi hija ha plantado un botón para ver si sale una camisa. Lleva tres semanas regándolo y apuntando los resultados. El método es impecable.",
      tags: ["humor"],
      pictures: ["wateringcan"],
      remarks: [["¿Ha salido ya la camisa?", "De momento, ni un ojal. Seguimos regando."]],
    },
    {
      text: "He corregido sesenta exámenes. La mejor respuesta: «No lo sé, pero me gustaría saberlo». Le he puesto un punto y una lupa.",
      tags: ["historias"],
    },
    {
      text: "¿Qué explicamos esta semana?",
      poll: ["Por qué el cielo es azul", "Por qué bosteza el perro si bostezo yo", "Adónde va el calcetín"],
      remarks: [["Voto por el calcetín."]],
    },
  ],
  diary: {
    title: "Experimento casero {n}",
    lines: [
      [
        "Material: un vaso y paciencia.",
        "Material: dos imanes y un primo.",
        "Material: la bañera.",
        "Material: una linterna y la noche.",
      ],
      [
        "La mitad flotó, la otra mitad opinó.",
        "Salió a la tercera, como casi toda la ciencia.",
        "El gato alteró la muestra.",
        "Medimos tres veces y obtuvimos cuatro resultados.",
        "La sombra era más larga que la explicación.",
      ],
      [
        "Conclusión: hay que repetirlo, porque fue divertido.",
        "Conclusión: el suelo también se seca.",
        "Apuntado con lápiz, por si acaso.",
        "Mi hijo dice que ya lo sabía.",
        "Mañana, con vinagre.",
        "La vecina de abajo ha subido a preguntar y se ha quedado.",
        "Nadie ha salido herido, salvo una galleta.",
      ],
    ],
    collected: "Diez experimentos sin salir de la cocina",
  },
  remarks: [
    ["¿Se puede repetir sin gato?", "Poder, se puede. No sería ciencia de verdad."],
    ["En casa lo hemos probado. Pedimos disculpas al techo."],
    ["Ojalá mi profe de física hubiera sido así."],
    ["Lo leo con mis alumnos el lunes.", "¡Cuéntame qué preguntan! Lo bueno siempre está en las preguntas."],
  ],
};

const remedios: Voice = {
  name: "Remedios Luque",
  face: "person-remedios",
  about: "Abuela, cocinera de cuchara, campeona de dominó de mi escalera.",
  site: "lacuchara.example",
  tags: ["cocina", "abuelas", "recetas"],
  pictures: ["lemons", "bowls", "jars", "tea"],
  posts: [
    {
      title: "Lentejas para quien dice que no sabe",
      text: `Lentejas, las que quepan en dos manos. Agua hasta que las tape y un poco más, como con los niños. Una zanahoria, una cebolla entera, un diente de ajo, laurel. Fuego bajito.

¿Cuánto tiempo? Hasta que tu casa huela a casa.`,
      pictures: ["bowls"],
      remarks: [
        ["Mi casa ya huele a casa. Gracias, Remedios."],
        ["¿Y el laurel cuándo se saca?", "El laurel se saca cuando alguien se lo encuentra. Le toca fregar."],
        ["¿Se puede hacer sin ajo?", "Se puede, corazón, pero ¿para qué?"],
      ],
    },
    {
      text: "Mi nieto me ha puesto un altavoz que contesta. Le he preguntado si ha comido. No ha sabido qué decir. Pobre.",
      tags: ["humor"],
    },
    {
      text: "El médico me ha quitado la sal. La he vuelto a encontrar. Estaba detrás del arroz.",
      tags: ["humor"],
      pictures: ["jars"],
    },
    {
      title: "El limonero del patio",
      text: "Lo plantó mi marido el día que nació la mayor. Da más limones de los que caben en una familia. Todo el barrio hace limonada y nadie sabe que es por ella.",
      tags: ["historias"],
      pictures: ["lemons"],
    },
    {
      title: "Cómo se da la vuelta a una tortilla",
      text: "Sin miedo y sin testigos. Esta vez hay testigos, así que con miedo.",
      video: "bowls",
    },
    {
      text: "¿La tortilla?",
      poll: ["Con cebolla", "Sin cebolla", "La de mi madre y no se discute"],
      remarks: [["Con cebolla, y que vengan a por mí."]],
    },
    {
      text: "He ganado al dominó a un señor que llevaba corbata. Me ha pedido la revancha y la receta de las lentejas, por ese orden.",
      tags: ["humor"],
    },
  ],
  diary: {
    title: "Puchero del día {n}",
    lines: [
      [
        "Garbanzos con espinacas.",
        "Caldo, del que cura.",
        "Arroz caldoso.",
        "Patatas a lo pobre, que salen riquísimas.",
      ],
      [
        "Vinieron dos a comer y se sentaron cinco.",
        "Le faltaba algo. Era el perejil, que siempre se esconde.",
        "La olla es de mi madre y sabe más que yo.",
        "El secreto es no levantar la tapa. La levanté.",
        "Lo probé tantas veces que ya no tenía hambre.",
      ],
      [
        [
          "Ha sobrado un plato para la del tercero.",
          "¡Soy del tercero! Estaba buenísimo.",
          "Mañana hay arroz. Trae el plato.",
        ],
        "Pan para mojar, y silencio.",
        "El nieto ha repetido sin levantar la vista.",
        "Siesta.",
        "La receta, a ojo. A mi ojo.",
        "Mañana, lo mismo pero mejor, que reposado gana.",
        "Fregó quien perdió al dominó.",
      ],
    ],
    collected: "Lo que se ha comido en esta casa",
  },
  remarks: [
    ["¿Para cuántos es eso?", "Para los que lleguen."],
    ["Voy poniendo la mesa."],
    ["Leído en voz alta en la cena. Mi padre ha llorado por la cebolla, dice."],
    ["Léase con servilleta."],
  ],
};

const joaquin: Voice = {
  name: "Joaquín Olid",
  face: "person-joaquin",
  about: "Guitarrero. La madera habla; yo le pongo cuerdas para que se entienda.",
  site: "tallerolid.example",
  tags: ["guitarras", "música", "artesanía"],
  pictures: ["guitar", "tools", "chair"],
  posts: [
    {
      title: "Una guitarra hecha de puerta",
      text: `Me trajeron la puerta de la casa de su abuelo. Ciprés, ochenta años de portazos. Querían una guitarra.

Ha salido con la voz un poco seca, como de quien llega tarde y pide perdón. En la tapa, si se busca, queda la sombra del llamador.`,
      tags: ["historias"],
      pictures: ["guitar"],
      remarks: [
        ["¿Se podría con una mesa? Tengo una que ha oído de todo.", "Con una mesa, un laúd. Tráela y que hable."],
        ["La sombra del llamador. Qué maravilla."],
      ],
    },
    {
      text: "Golpeo la tabla con el nudillo y escucho. Mi mujer hace lo mismo con las sandías. Nos respetamos mucho.",
      tags: ["humor"],
      pictures: ["guitar", "tools"],
    },
    {
      title: "Cuándo cambiar las cuerdas",
      text: "Si suenan a cocina, ya. Si suenan a lluvia, espera una semana. Si no suenan, quítale la funda.",
      tags: ["humor", "música"],
      remarks: [["La mía suena a cocina. Voy."]],
    },
    {
      text: "Un chaval ha probado todas las guitarras del taller con la misma canción. A la novena ya la sabía el perro.",
      tags: ["música"],
      remarks: [["¿Qué canción era? El perro no me lo quiere decir.", "El perro la canta solo los jueves."]],
    },
    {
      title: "El primer acorde de una guitarra nueva",
      text: "Todavía no sabe que es una guitarra. Se entera en el segundo catorce.",
      video: "guitar",
    },
    {
      text: "La madera de este mástil la cortó mi padre. La dejó a secar en 1989 con una nota: «No tengas prisa». Este año, por fin, no la he tenido.",
      tags: ["historias"],
      pictures: ["tools"],
      remarks: [["Mi padre también dejaba notas en la madera."]],
    },
  ],
  diary: {
    title: "Cuaderno del taller {n}",
    lines: [
      [
        "Cedro, huele a lápiz y a colegio.",
        "Un clavijero partido.",
        "Abeto del norte, frío y claro.",
        "Una bandurria que venía llorando.",
      ],
      [
        "He quitado medio milímetro y ha cambiado de humor.",
        "La cola pide seis horas, se las doy.",
        "Apareció una púa dentro, y una entrada de concierto de 1971.",
        "El aro se dobló con calor y con buenas palabras.",
        "Le puse el puente donde ella quiso.",
      ],
      [
        "Afinó a la primera y me asusté.",
        "El vecino ha bajado a preguntar qué canción era.",
        "Serrín en el café, como siempre.",
        "Se la llevó una chica de doce años que no la soltó ni para pagar.",
        "El domingo, barniz.",
        "Escuché el silencio de la caja un rato. Es bueno.",
        "Queda colgada, esperando a alguien.",
      ],
    ],
    collected: "Diez guitarras y sus dueños",
  },
  remarks: [
    ["¿Y si uno tiene las manos pequeñas?", "Entonces la guitarra se agacha un poco."],
    ["¿Cuánto se tarda en hacer una?", "Tres meses, más los treinta años de secado."],
    ["Daría mi bicicleta por oírla."],
    ["¿Da clases, maestro?", "De escuchar, todos los días."],
  ],
};

const mateo: Voice = {
  name: "Mateo Rivas",
  face: "person-mateo",
  about: "Pastor. Ciento doce cabras, un perro listo y un teléfono con poca cobertura.",
  site: "cabrasysilencio.example",
  tags: ["campo", "animales", "naturaleza"],
  pictures: ["sheep", "hills", "dunes", "night"],
  posts: [
    {
      title: "Se ha perdido la Catalina",
      text: `Ciento once. Conté otra vez. Ciento once. Tres horas por el barranco con el perro y la linterna.

Estaba en mi cocina. Había abierto la puerta, se había comido el calendario hasta octubre y me miraba como diciendo: llegas tarde.`,
      tags: ["humor", "historias"],
      pictures: ["hills", "night"],
      remarks: [["¿Qué ha dicho la Catalina de noviembre?", "Noviembre lo he escondido."]],
    },
    {
      text: "Aquí arriba hay cobertura en una piedra. Una. Estoy de pie en ella.",
      tags: ["humor"],
      pictures: ["hills"],
      remarks: [["Necesito una piedra con cobertura y todo lo demás apagado."]],
    },
    {
      text: "Un excursionista me preguntó qué hago todo el día. Le dije que se sentara. A la hora me dio las gracias y siguió andando más despacio.",
      pictures: ["hills"],
      remarks: [["Me he sentado una hora. Funciona."]],
    },
    {
      title: "Cómo llamar a una cabra",
      text: "Por su nombre no viene. Por el de la otra, sí, por celos.",
      tags: ["humor", "animales"],
      remarks: [["Mi gato también viene solo si llamo al otro."]],
    },
    { title: "Cencerros al atardecer", text: "Cada una lleva el suyo y yo las oigo pasar lista.", video: "dunes" },
    {
      text: "Esta noche han nacido dos. La pequeña se ha levantado, se ha caído, se ha levantado y me ha mordido el sombrero. Está sana.",
      tags: ["animales"],
      pictures: ["night"],
    },
  ],
  diary: {
    title: "Monte, día {n}",
    lines: [
      [
        "Ciento doce.",
        "Ciento doce y un burro que no es mío.",
        "Ciento once, y luego ciento doce.",
        "Ciento doce, contadas por el perro.",
      ],
      [
        "El romero está en flor y la leche lo sabe.",
        "La Catalina ha probado un mapa.",
        "Un águila dio tres vueltas y nos dejó por imposibles.",
        "Llovió lo justo para que huela.",
        "He hablado con una encina. Escucha mejor que mi cuñado.",
      ],
      [
        "Queso, pan, navaja, piedra con vistas.",
        "El perro se ha echado la siesta con un ojo.",
        "Volvimos con la luna detrás.",
        "En la piedra había un mensaje de mi hermana: que me abrigue.",
        "Se oía el río, que ya es oír.",
        "Mañana, la ladera de enfrente.",
        "Nada que contar, y qué bien.",
      ],
    ],
    collected: "Un mes en el monte",
  },
  remarks: [
    ["Cambio mi oficina por una semana ahí arriba.", "Trae botas. La Catalina te hace la entrevista."],
    ["Aquí se oye el tráfico y lo leo dos veces."],
    ["¿Vendes queso? Pregunto por toda mi familia.", "El queso lo vende mi hermana los sábados, junto a la fuente."],
    ["¿Cómo se llama el perro?", "Se llama Jefe, y lo sabe."],
  ],
};

export const spanish: Tongue = {
  language: "es",
  space: " ",
  voices: [lucia, mateo, remedios, joaquin],
  quiet: {
    names: [
      "Adela Membrillo",
      "Benito Charco",
      "Candela Brisa",
      "Domitila Pomar",
      "Eusebio Grillo",
      "Fermina Azafrán",
      "Gaspar Tintero",
      "Herminia Lluvia",
      "Isidro Botijo",
      "Jacinta Albero",
      "Leandro Pizarra",
      "Maravillas Soto",
      "Nicanor Olmo",
      "Petra Colibrí",
    ],
    about: [
      "Sobre todo leo.",
      "Aquí por las lentejas.",
      "Dos gatos y un balcón.",
      "",
      "Aprendiendo a tocar la armónica.",
    ],
    lines: [
      [
        "Hoy he vuelto a casa por el camino largo.",
        "El gato ya sabe abrir la nevera.",
        "Ha aparecido el otro calcetín.",
        "Primer día en el coro.",
        "Sopa para una persona, han salido seis.",
        "El ascensor funciona otra vez.",
        "Hemos terminado el puzle y sobra una pieza.",
      ],
      [
        "Y eso es todo.",
        "Lo recomiendo.",
        "Los vecinos ya están avisados.",
        "Seguiremos informando.",
        "Y solo es martes.",
      ],
    ],
    tags: ["historias", "alegrías"],
  },
  reposts: [
    "Leedlo hasta el final.",
    "Por esto entro aquí.",
    "Para quien se lo perdió el jueves.",
    "Leído tres veces, una en voz alta.",
    "Ya está en la puerta de mi nevera.",
    "Lo guardo para un día de lluvia.",
  ],
  remarks: [
    "Me he reído en el autobús, y en voz alta.",
    "Esto va a la nevera.",
    "Leído dos veces, se me ha enfriado el té.",
    "Me ha arreglado el lunes.",
    "Más, por favor.",
    "Leído en voz alta en el desayuno.",
    "Solo quería sentarme aquí un rato.",
    "Cinco estrellas y una galleta.",
  ],
};
