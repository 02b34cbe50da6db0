/** Everybody who writes in German. */
import type { Tongue, Voice } from "./voice";

const edda: Voice = {
  name: "Edda Holm",
  face: "person-edda",
  about: "Großmutter, Gärtnerin, Besserwisserin. In dieser Reihenfolge, außer im Mai.",
  site: "hinterdemschuppen.example",
  tags: ["garten", "großmütter", "natur"],
  pictures: ["flowers", "wateringcan", "carrots", "pumpkins", "letters"],
  posts: [
    {
      title: "Was man über Tomaten wissen muss",
      text: `Sie wollen warm stehen, tief sitzen und nicht ständig gefragt werden, wie es ihnen geht. Da sind sie wie mein Mann.

Gießen Sie morgens, an den Fuß, nie auf den Kopf. Und wenn eine umfällt: nicht schimpfen, anbinden. Das hat bei fünf Kindern auch funktioniert.`,
      tags: ["selbermachen"],
      pictures: ["wateringcan", "carrots"],
      remarks: [
        [
          "Ab wann kann man die nach draußen stellen?",
          "Nach den Eisheiligen, und keinen Tag früher, egal, was das Fernsehen sagt.",
        ],
      ],
    },
    {
      text: "Mein Enkel hat mir gezeigt, wie man ein Herz schickt. Jetzt hat der Schornsteinfeger eins, die Krankenkasse auch.",
      tags: ["humor"],
      remarks: [["Mein Herz vom Schornsteinfeger ist noch nicht angekommen."]],
    },
    {
      text: "Der Nachbar hat einen Roboter für den Rasen. Er fährt nachts heimlich zu mir herüber und frisst den Klee. Ich stelle ihm jetzt ein Licht hin.",
      tags: ["humor"],
      pictures: ["flowers"],
      remarks: [["Bitte grüßen Sie den Rasenroboter.", "Er lässt zurückgrüßen und frisst."]],
    },
    {
      title: "Die Schublade mit den Samen",
      text: "Sechsundvierzig Tütchen, beschriftet von meiner Mutter. Auf einem steht nur: „Blau. Frag nicht.“ Ich habe sie gesät. Es ist blau. Ich frage nicht.",
      tags: ["geschichten"],
      pictures: ["flowers", "letters"],
      remarks: [
        ["Blau. Frag nicht. Das kommt bei uns an die Küchentür."],
        [
          "Meine Oma hatte genau so eine Schublade. Danke.",
          "Das freut mich. Bringen Sie beim nächsten Mal Kuchen mit.",
        ],
      ],
    },
    {
      title: "Der Igel kommt um zehn",
      text: "Man kann die Uhr nach ihm stellen. Heute war er um zehn nach da, ich war schon im Mantel.",
      video: "night",
    },
    {
      text: "Unkraut jäten, drei Sätze: Bücken. Ziehen. Feststellen, dass es die Petersilie war.",
      tags: ["humor"],
      pictures: ["carrots"],
      remarks: [["Es war auch bei mir die Petersilie."]],
    },
    {
      text: "Schneiden Sie die Rosen im Frühjahr?",
      poll: ["Wenn die Forsythie blüht", "Wenn ich die Schere finde", "Die Rosen schneiden mich"],
    },
  ],
  diary: {
    title: "Gartenzettel {n}",
    lines: [
      [
        "Trocken, aber zuversichtlich.",
        "Drei Kannen, dann kam der Regen.",
        "Wind aus der falschen Ecke.",
        "Endlich ohne Handschuhe.",
      ],
      [
        "Die Bohnen klettern, wohin sie wollen, und sie wollen zum Nachbarn.",
        "Die Zucchini war gestern noch klein. Ich schwöre es.",
        "Eine Amsel hat die Beete abgenommen und war nicht zufrieden.",
        "Der Kompost ist wärmer als das Wohnzimmer.",
        "Zwei Schnecken saßen unter dem Salat und taten, als wären sie Steine.",
      ],
      [
        "Abends nach Erde gerochen, gut geschlafen.",
        "Ein Glas Marmelade gegen eine Schubkarre Mist getauscht. Gutes Geschäft.",
        "Der Rücken hat Widerspruch eingelegt.",
        "Mein Enkel hat gegossen, vor allem sich.",
        "Die Gießkanne steht jetzt da, wo ich sie suche.",
        "Morgen die Kartoffeln.",
        "Kaffee auf der Bank, Schuhe daneben.",
      ],
    ],
    collected: "Ein Jahr hinter dem Schuppen",
  },
  remarks: [
    ["Meine Zucchini hört nicht auf mich.", "Das tut keine. Verschenken, nachts."],
    ["Haben Sie noch Ableger?", "Für Sie immer. Bringen Sie eine Tüte und Zeit mit."],
    ["Ich lese das auf dem Balkon, neben meiner einen Tomate."],
    ["Bei uns sagt man: Wer jätet, sündigt nicht."],
    ["Was haben Sie gegen Blattläuse, außer Geduld?", "Lauge, Marienkäfer und ein strenger Blick."],
  ],
};

const friedrich: Voice = {
  name: "Friedrich Amsel",
  face: "person-friedrich",
  about: "Uhrmacher in dritter Generation. Komme trotzdem zu spät.",
  site: "unruh.example",
  tags: ["uhren", "handwerk", "reparatur"],
  pictures: ["clock", "gears", "tools"],
  posts: [
    {
      title: "Die Uhr, die rückwärts ging",
      text: `Ein Herr brachte eine Kuckucksuhr, die seit dem Umzug rückwärts lief. Ich habe sie geöffnet, gereinigt, bewundert.

Jemand hatte das Werk verkehrt herum eingebaut und die Kette dazu, sehr gewissenhaft. Der Kuckuck ging beim Rufen hinein statt heraus. Der Herr hat lange überlegt und sie so gelassen.`,
      tags: ["geschichten", "humor"],
      pictures: ["clock", "gears"],
      remarks: [["Der Kuckuck, der hineingeht. Ich fühle mich verstanden."]],
    },
    {
      text: "Ein Rädchen ist mir heruntergefallen. Durchmesser anderthalb Millimeter. Der Boden ist aus Holz und hat zweihundert Fugen. Wir sehen uns nächste Woche.",
      pictures: ["gears"],
      remarks: [["Haben Sie das Rädchen gefunden?", "Gefunden. Es war im Hosenaufschlag, wie alles."]],
    },
    {
      title: "Warum eine alte Uhr tickt",
      text: "Weil sie nicht fließt, sondern fällt. Jede Sekunde lässt sie das Gewicht ein winziges Stück los und fängt es wieder auf. Das Geräusch ist das Auffangen.",
      tags: ["wissenschaft"],
      pictures: ["clock"],
      remarks: [["Das Geräusch ist das Auffangen. Das lese ich heute noch jemandem vor."]],
    },
    {
      text: "Eine Kundin wollte die Taschenuhr ihres Großvaters repariert haben, aber so, dass sie weiterhin fünf Minuten vorgeht. Er habe immer auf alle gewartet.",
      tags: ["geschichten"],
      remarks: [
        [
          "Bei uns geht die Küchenuhr vor und alle rechnen im Kopf. Bitte nicht reparieren.",
          "Dann lassen wir sie vorgehen. Sie hat es sich verdient.",
        ],
      ],
    },
    {
      title: "Turmuhr, von innen",
      text: "Man hört erst den Wind, dann die Tauben, dann den Mittag. Ohren zuhalten bei Sekunde 50.",
      video: "gears",
    },
    {
      text: "In meiner Werkstatt hängen vierzig Uhren, und keine ist derselben Meinung. Um zwölf wird es jedes Mal sehr demokratisch.",
      tags: ["humor"],
      pictures: ["clock", "tools"],
    },
  ],
  diary: {
    title: "Werkstattbuch, Nr. {n}",
    lines: [
      ["Wecker, beleidigt.", "Standuhr, eineinhalb Zentner.", "Armbanduhr, war baden.", "Küchenuhr mit Bratfett."],
      [
        "Das Öl war älter als ich und genauso zäh.",
        "Die Feder hatte recht, das Gehäuse nicht.",
        "Innen hat 1911 jemand seinen Namen eingeritzt. Ich habe meinen daneben gesetzt.",
        "Ein Haar. Ein einziges Haar.",
        "Ihr fehlte nichts. Sie wollte aufgezogen werden.",
      ],
      [
        "Geht wieder, vier Sekunden am Tag, für sie ist das pünktlich.",
        "Abgeholt von drei Generationen gleichzeitig.",
        "Eine Lupe verlegt, mit der anderen gesucht.",
        "Das Ticken fehlt mir jetzt im Regal.",
        "Bezahlt mit einem Glas Honig und einer langen Geschichte.",
        "Feierabend, sagen neunzehn von vierzig.",
        "Hände waschen dauert länger als die Reparatur.",
      ],
    ],
    collected: "Zehn Uhren und ihre Ausreden",
  },
  remarks: [
    ["Meine geht nur auf der Seite liegend. Ich auch.", "Dann passen Sie gut zusammen. Nichts ändern."],
    ["Kommen Sie auch ins Haus? Sie ist schwer und stolz."],
    [
      "Was kostet es, eine Standuhr zum Schweigen zu bringen? Nur nachts.",
      "Ein Stück Filz am Hammer, und sie flüstert.",
    ],
    ["Mein Vater war auch Uhrmacher. Wir haben nie pünktlich gegessen."],
  ],
};

const leyla: Voice = {
  name: "Leyla Sommer",
  face: "person-leyla",
  about: "Tischlerin. Ich messe zweimal, säge einmal und fluche dreimal.",
  site: "spaene.example",
  tags: ["holz", "handwerk", "selbermachen"],
  pictures: ["chair", "tools", "hills"],
  posts: [
    {
      title: "Ein Stuhl für jemanden, der nicht still sitzt",
      text: `Auftrag einer Mutter: ein Stuhl für ihren Sohn, sieben Jahre, Beruf Kipper.

Ich habe die hinteren Beine abgerundet. Er kippt jetzt, so weit er will, und kommt von allein zurück. Die Mutter hat auch einen bestellt.`,
      pictures: ["chair"],
      remarks: [
        ["Bauen Sie auch Kippstühle für Büroleute?", "Für Büroleute baue ich nur in Erwachsenengröße. Also ja."],
      ],
    },
    { text: "Die Kundschaft wünscht „etwas Zeitloses, bis Freitag“.", tags: ["humor"] },
    {
      title: "Schublade klemmt? Erst das hier versuchen",
      text: "Nehmen Sie eine Kerze. Reiben Sie die Laufleisten ein. Schieben. Wenn es dann läuft: Sie sind jetzt Tischler. Wenn nicht: Nehmen Sie die Socken heraus, die hinten heruntergefallen sind, und versuchen Sie es noch einmal.",
      pictures: ["tools"],
      remarks: [["Bin jetzt Tischler. Es waren die Socken.", "Willkommen im Handwerk."]],
    },
    {
      text: "Auf der Baustelle hat ein Lehrling gefragt, ob man Holz auch mit der Maus rückgängig machen kann. Wir haben alle kurz davon geträumt.",
      tags: ["humor", "technologie"],
    },
    {
      title: "Der Hobel singt, wenn er scharf ist",
      text: "Und er flucht, wenn nicht. Hier singt er, eine Minute lang, Esche.",
      video: "tools",
    },
    {
      text: "Habe den Tisch abgeholt, den ich vor zwölf Jahren gebaut habe. Kratzer, Ringe, Wachs, einmal „Mama“ in Kugelschreiber. Die Leute wollten ihn abgeschliffen. Ich habe ihnen einen Kaffee gemacht und Zeit gelassen. Er bleibt, wie er ist.",
      tags: ["geschichten"],
      pictures: ["chair", "tools"],
      remarks: [["Danke, dass der Tisch so bleiben darf."]],
    },
    {
      text: "Welches Holz wären Sie?",
      poll: ["Eiche, dauert halt", "Birke, biegt sich", "Kiefer, riecht gut", "Sperrholz, hält zusammen"],
      remarks: [["Ich bin Sperrholz und stehe dazu."]],
    },
  ],
  diary: {
    title: "Werkbank, Tag {n}",
    lines: [
      [
        "Eiche, störrisch.",
        "Kirsche, duftet nach Sonntag.",
        "Drei Bretter, zwei gerade.",
        "Ulme aus dem Park, die vom Sturm.",
      ],
      [
        "Die Zinken passten beim ersten Mal, ich habe niemanden gefunden, dem ich es zeigen konnte.",
        "Im Stamm steckte ein Nagel von 1950. Der Säge geht es den Umständen entsprechend.",
        [
          "Einen Millimeter zu kurz. Der Millimeter liegt jetzt hier und schaut mich an.",
          "Der Millimeter! Ich habe eine ganze Dose davon.",
          "Die Dose will ich sehen.",
        ],
        "Der Leim braucht eine Nacht, ich auch.",
        "Geschliffen, bis das Radio keine Lieder mehr hatte.",
      ],
      [
        "Überall Späne, auch im Kaffee.",
        "Morgen kommt Öl drauf, darauf freue ich mich seit drei Wochen.",
        "Der Hund schläft in den Hobelspänen und riecht jetzt nach Lärche.",
        "Alle Finger noch da, einmal nachgezählt.",
        "Ein Reststück wurde ein Löffel.",
        "Die Nachbarin hat den Finger drübergezogen und genickt.",
        "Der Bleistift war hinter dem Ohr.",
      ],
    ],
    collected: "Was in dieser Werkstatt fertig wurde",
  },
  remarks: [
    ["Ab welchem Alter darf man in die Werkstatt?", "Sobald man „nicht anfassen“ versteht. Manche nie."],
    ["Mein Regal grüßt. Es lehnt gerade."],
    ["Mit welchem Öl arbeiten Sie?", "Leinöl, dünn, und dann warten, bis man es vergessen hat."],
    ["Riecht man bis hierher."],
  ],
};

const bruno: Voice = {
  name: "Bruno Hasler",
  face: "person-bruno",
  about: "Gehe zu Fuß und schreibe auf, wo es guten Kuchen gibt.",
  site: "wegundkuchen.example",
  tags: ["wandern", "natur", "reisen"],
  pictures: ["hills", "mushrooms", "coast", "map", "sheep"],
  posts: [
    {
      title: "Der Wegweiser bei Oberhalden",
      text: `Er zeigt in beide Richtungen denselben Ort an. Links zwei Stunden, rechts zwei Stunden. Ich habe eine halbe Stunde davor gestanden.

Dann kam eine Frau mit einem Hund. Sie sagte: „Links ist schöner, rechts ist Kuchen.“ Ich bin rechts gegangen und links zurück.`,
      tags: ["geschichten"],
      pictures: ["hills", "map"],
      remarks: [["Links ist schöner, rechts ist Kuchen. Mein neuer Lebensplan."]],
    },
    {
      text: "Pilze gesucht, Handschuh gefunden. Pilze gesucht, Schlüssel verloren. Unterm Strich ein ausgeglichener Tag.",
      tags: ["humor"],
      pictures: ["mushrooms"],
    },
    {
      title: "Packliste für einen Tag",
      text: "Wasser. Brot. Ein Pullover, den man nicht braucht. Eine Karte, die man nicht braucht. Ein Pflaster, das man braucht. Jemanden, der beim Aufstieg redet und oben schweigt.",
      tags: ["selbermachen"],
      pictures: ["map"],
    },
    {
      text: "Oben war alles voller Nebel. Jemand hat trotzdem die Aussicht erklärt, Gipfel für Gipfel, mit ausgestrecktem Arm. Wir haben genickt. Es war sehr schön.",
      tags: ["humor"],
      pictures: ["hills"],
    },
    {
      title: "Eine Minute Kuhglocken",
      text: "Zum Einschlafen. Die mit dem tiefen Ton heißt Renate.",
      video: "hills",
      remarks: [["Grüße an Renate.", "Renate freut sich."]],
    },
    {
      text: "Auf der Hütte gab es noch ein Stück Zwetschgenkuchen und zwei Wanderer. Wir haben uns angesehen. Wir haben geteilt. Wir gehen nächsten Samstag wieder zusammen.",
      tags: ["geschichten"],
      remarks: [["Und der Zwetschgenkuchen? Mit oder ohne Streusel?", "Mit Streusel. Ich bin kein Unmensch."]],
    },
  ],
  diary: {
    title: "Wanderung {n}",
    lines: [
      [
        "Elf Kilometer, alle bergauf.",
        "Regen bis zum Wald, dann Wald.",
        "Früh los, als die Kühe noch flüsterten.",
        "Nur ein kleiner Umweg, sieben Kilometer.",
      ],
      [
        "Ein Schaf hat uns bis zum Gatter begleitet und dort verabschiedet.",
        "Der Bach war höher als auf der Karte.",
        "Die Bank am Aussichtspunkt hat jemand mit „Für Lotte“ beschriftet. Danke, Lotte.",
        "Steinpilze, vier, und ein fünfter, der uns gesehen hat.",
        ["Das Echo hat geantwortet, aber etwas müde.", "Wir waren die mit dem Echo. Entschuldigung."],
      ],
      [
        "Apfelkuchen: ehrlich, vielleicht eine Spur Zimt zu viel.",
        [
          "Käsekuchen: Dafür lohnt sich auch die Rückfahrt.",
          "Wo genau gibt es diesen Käsekuchen?",
          "Das steht auf der Karte, unter dem Fettfleck.",
        ],
        "Kuchen war aus. Ich möchte nicht darüber sprechen.",
        "Streuselkuchen, zwei Stück, eins für den Weg. Der Weg war kurz.",
        "Die Wirtin hat das Rezept nicht verraten, aber gezwinkert.",
        "Socken nass, Laune trocken.",
        [
          "Heimgekommen mit einem Stein in der Tasche, wie immer.",
          "Ich habe auch immer einen Stein in der Tasche. Inzwischen ein Regal.",
        ],
      ],
    ],
    collected: "Zehn Wege, neun Kuchen",
  },
  remarks: [
    ["Haben Sie auch etwas für Leute, die nur den Kuchen wollen?", "Ja. Es heißt Parkplatz."],
    ["Mein Knie dankt für die ehrlichen Höhenmeter."],
    [
      "Ist der Weg auch etwas für kurze Beine? Dackel, vier.",
      "Für vier Dackel: ja, aber planen Sie zwei Pausen pro Bein.",
    ],
    ["Ich plane meine Wochenenden nur noch nach Ihnen."],
  ],
};

export const german: Tongue = {
  language: "de",
  space: " ",
  voices: [edda, leyla, bruno, friedrich],
  quiet: {
    names: [
      "Anselm Krümel",
      "Birte Sandkorn",
      "Cosima Feder",
      "Detlef Unken",
      "Elfriede Laub",
      "Fiete Deichmann-Roth",
      "Gesa Morgentau",
      "Henrike Dill",
      "Ignaz Stolper",
      "Jette Wolkenfuß",
      "Kaspar Brodel",
      "Lene Grashüpfer",
      "Mehmet Lindenblatt",
      "Notburga Zwirn",
      "Ottilie Kern",
      "Poldi Rabenstein",
      "Ruprecht Hafer",
      "Svantje Möwe",
    ],
    about: [
      "Lese nur mit.",
      "Wegen der Kuchen hier.",
      "Zwei Katzen, ein Sofa, wenig Platz.",
      "",
      "Früher Bus gefahren, heute zu Fuß.",
      "Übt Akkordeon.",
    ],
    lines: [
      [
        "Heute den langen Heimweg genommen.",
        "Die Katze kann jetzt Türen.",
        "Im Treppenhaus riecht es nach Waffeln.",
        "Zum ersten Mal im Chor gewesen.",
        "Der Aufzug geht wieder.",
        "Einen Brief mit der Hand geschrieben.",
        "Die zweite Socke ist aufgetaucht.",
        "Suppe gekocht, für eine Person, es wurden sechs.",
      ],
      [
        "Mehr war nicht, und das war genug.",
        "Die Nachbarn wissen Bescheid.",
        "Sehr zu empfehlen.",
        "Das muss gefeiert werden.",
        "Darauf ein Stück Kuchen.",
        "Fortsetzung folgt, oder auch nicht.",
        "Und es ist erst Dienstag.",
      ],
    ],
    tags: ["geschichten", "alltag"],
  },
  reposts: [
    "Bitte bis zum Ende lesen.",
    "Hängt jetzt bei uns am Kühlschrank.",
    "Genau deshalb bin ich hier.",
    "Für alle, die es verpasst haben.",
    "Zum dritten Mal gelesen, einmal laut.",
    "Der Tag war ganz gewöhnlich, bis das kam.",
    "Aufgehoben, damit ich es wiederfinde.",
  ],
  remarks: [
    "Im Bus laut gelacht, allein.",
    "Das kommt an den Kühlschrank.",
    "Zweimal gelesen, der Tee ist kalt.",
    "Damit ist der Montag gerettet.",
    "Bitte mehr davon.",
    "Beim Frühstück vorgelesen.",
    "Ich wollte nur kurz hier sitzen.",
    "Fünf Sterne und ein Keks.",
    "Für die Zugfahrt aufgehoben.",
  ],
};
