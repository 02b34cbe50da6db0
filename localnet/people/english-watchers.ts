/** English voices that look at things: harbours, trains, stars, films, islands, and screens. */
import type { Voice } from "./voice";

/**
 * Each remark thread is a bare list of strings with no speaker marked, so position carries the
 * meaning: a reader opens, the voice answers second, and they alternate. In the thread about
 * buying the lamp, "Forty names" is the voice in fourth place and "Forty-one." a reader in fifth;
 * inserting or dropping a string swaps the speakers after it. In the long article, entries
 * starting with "# " hold section titles between paragraphs, so keep that prefix and their order.
 * The post called "Six shades" lists exactly six pictures, and its title must change with them.
 * Post pictures may fall outside the voice's own list, as "hills" does.
 */
export const marta: Voice = {
  name: "Marta Lindqvist",
  face: "person-marta",
  about: "Photographs of places that are about to change. Mostly before breakfast, always on foot.",
  site: "marta.example",
  tags: ["photography", "harbour", "travel"],
  pictures: ["harbour", "tide", "boats", "coast", "dunes", "roofs"],
  posts: [
    {
      title: "Low tide at the old harbour",
      text: `We walked out at five, when the sand still held the night. The ferry had not started yet, and for half an hour the whole bay belonged to the birds.

The keeper says the light will be switched off next spring. Until then it turns every twelve seconds, as it has since 1911. I mean to photograph it once a month.`,
      tags: ["harbour", "lowtide"],
      pictures: ["harbour", "tide", "boats"],
      remarks: [
        [
          "The third one could hang in a museum. Did you wait long for that sail to turn?",
          "Forty minutes and two thermos cups. Then it was over in four seconds.",
          "Worth every cup.",
        ],
        [
          "My grandfather was the last but one keeper. He counted the twelve seconds in his sleep, and we counted him.",
          "May I come and see you before the spring? I would like to write that down properly.",
        ],
        [
          "Why are they switching it off?",
          "The ships have had satellites for years. The rest of us have not been asked.",
        ],
        ["I proposed to my wife on those steps. The tide came in. She said yes standing on a bollard."],
        ["Once a month, please. I will read every one."],
        ["Is it safe to walk out that far?", "With the tide table in your pocket, yes. Turn round when the boats do."],
        ["The birds look as if they had booked."],
        ["I am eight and I like the stripes."],
        ["Which film is this?", "An old slide film, a bit out of date. So am I."],
        [
          "Could the village buy the lamp? I would give something.",
          "I asked. They looked at me, and then they looked for a form.",
          "I would give something as well.",
          "There is a list in the bakery now. Forty names since this morning.",
          "Forty-one.",
        ],
        ["Twelve seconds is exactly as long as it takes me to read one sentence of yours."],
      ],
    },
    {
      title: "Windows after eight",
      text: "For a year I stood on the same bridge every Thursday and counted the lights.",
      tags: ["storytime", "bridges"],
      pictures: ["roofs"],
      article: [
        "The bridge has a ledge just wide enough for a camera and a cup. From there I can see a hundred and forty windows. On the first Thursday sixty-one were lit, and I wrote the number on my hand because I had forgotten the notebook.",
        "# What a street tells you",
        "You learn the regulars. Third floor, left: somebody irons and watches television at the same time, and irons better when there is football. Fifth floor: two people who cook in turns and always look into each other's pots. Ground floor: a dog that goes to bed at nine and expects the lamp to do the same.",
        "In April one window stayed dark for six weeks. I had no right to worry, and I worried. Then one Thursday there was a lamp, a cot, and a man walking up and down with a very small bundle, showing it the bridge.",
        "# The numbers",
        "The most lights were in November, ninety-eight. The fewest came in July, nineteen, and you could hear the gardens instead. I never found out what people do on the second Thursday in March, but they all do it somewhere else.",
        "I stopped after fifty-two weeks. On the way home I looked up at my own window. It was lit. I had left the light on all year, for nobody in particular, and I am leaving it on.",
      ],
    },
    {
      text: "The harbour office closes at the end of the month. The man at the desk has answered the same telephone for thirty-one years and asked me to photograph the telephone.",
      pictures: ["boats"],
      remarks: [["My grandfather painted that door every May. Thank you for showing it before it goes."]],
    },
    {
      title: "Six shades of one valley",
      text: "Same stone, same lens, six mornings. I changed nothing except my socks.",
      tags: ["nature"],
      pictures: ["hills", "coast", "dunes", "tide", "night", "harbour"],
    },
    {
      text: "They are going to straighten the coast road. I walked every bend of it today and said goodbye to them one at a time, which takes four hours and looks odd from a bus.",
      pictures: ["coast"],
    },
    {
      title: "The dune that swallowed a road",
      text: "On the old map there is a crossing here, with a bench and a letter box. I dug for ten minutes at the place where the letter box should be. Then I felt silly, wrote a postcard, and left it on top.",
      tags: ["history"],
      pictures: ["dunes", "coast"],
    },
    {
      text: "Question for people who get up early on purpose: what do you tell the others?",
      poll: ["The truth", "That I could not sleep", "There are no others at that hour"],
    },
    {
      title: "Forty seconds of fog",
      text: "It comes in like somebody closing a door quietly so as not to wake you. Sound on: that is the bell buoy.",
      video: "coast",
    },
    {
      text: "A boy watched me set up the tripod, wait an hour, and take one picture. He said: my phone is faster. He is right. I showed him the picture. He sat down and waited with me for the next one.",
      pictures: ["harbour"],
    },
  ],
  diary: {
    title: "The light, visit {n}",
    lines: [
      [
        "Still turning, every twelve seconds.",
        "Clouds down to the gallery, and the beam went through them like a spoon.",
        "Clear, cold, and not one other footprint.",
        "Rain from the side. I photographed it through the window of the bakery.",
      ],
      [
        "The keeper waved, or he was cleaning the glass.",
        "A seal looked at me the way my teacher used to.",
        "The first ferry was late and apologised with its horn.",
        "Somebody has painted the bench green. It was a good bench before and it still is.",
        "The gulls have learnt what a sandwich bag sounds like.",
      ],
      [
        "One frame, then home.",
        "I kept three pictures of ninety, which is a good day.",
        "My fingers came back around ten o'clock.",
        "The best one happened while I was changing the film.",
        "Next time I bring a second thermos.",
        "I will print this one large and hang it where the mirror was.",
        "Nobody was in the picture and it is full of people.",
      ],
    ],
    collected: "From the notebook of the lighthouse",
  },
  remarks: [
    ["I grew up two streets from there. I can smell this picture."],
    [
      "Please do the old fish market before they tidy it up.",
      "I will go there next week. Tell me what I should not miss.",
    ],
    ["You make me want to get up early, which nobody has managed so far."],
    [
      "Is this the side with the steps, or the other one?",
      "The side with the steps. Count them going down, there is one more than going up.",
    ],
  ],
};

/**
 * The three diary lists hold 4, 5 and 7 lines, lengths with no common factor. Stepping through all
 * three with one counter, each wrapped at its own length, repeats a combination only after 4 × 5 ×
 * 7 = 140 entries. Counter 9 would pick indexes 1, 4 and 2: six minutes late, the couple with the
 * tickets, nine kilometres walked. A fifth opening line would cut that cycle to 35. The lines must
 * therefore read well in any combination, and none may lean on a particular neighbour. The {n} in
 * the title is literal text, not interpolation, so it stays in the string until something replaces
 * it.
 */
export const samuel: Voice = {
  name: "Samuel Okoro",
  face: "person-samuel",
  about: "Night trains from the inside. I check tickets, collect sentences and know where the good water tap is.",
  site: "nightcoach.example",
  tags: ["trains", "travel", "nighttrain"],
  pictures: ["train", "signal", "clock", "hills", "night"],
  posts: [
    {
      title: "What people forget on the night train",
      text: `One umbrella per carriage, always. Left shoes, never right ones. A wedding speech, crossed out and much better after the crossing out. A set of teeth, collected by their owner with great dignity at the next station.

Last night: a birthday cake for somebody called Ines, forty candles, one slice missing. If you are Ines, it is in the office. We have not touched it again.`,
      tags: ["storytime"],
      pictures: ["train"],
    },
    {
      text: "At 3:14 the train stops in a field for eleven minutes. It is not in the timetable and it happens every night. I have decided that it belongs to the driver.",
      pictures: ["signal"],
    },
    {
      text: "A passenger asked me to wake him before the sea. Not before his station, before the sea. I have written it on the list: bunk 14, sea, 5:50.",
      pictures: ["coast", "train"],
      remarks: [
        ["Did bunk 14 see the sea?"],
        ["Which side should I sit on for the sea?", "Left side going south. Set your alarm for the second tunnel."],
      ],
    },
    {
      title: "How to sleep in a moving bed",
      text: `1. Feet towards the engine, unless you dream of falling.
2. Hang your jacket where it can swing. When it stops swinging you know you are in a station, without opening your eyes.
3. Do not fight the noise. Give it a tune.
4. Be kind to the one who snores. Tomorrow it is you.`,
      tags: ["diy"],
      remarks: [["I always take the top bunk. Nobody visits you there."]],
    },
    {
      text: "The station clock at the junction has been four minutes fast since March. Nobody misses a train there any more. We are all keeping very quiet about it.",
      tags: ["funny"],
      pictures: ["clock"],
    },
    {
      title: "Sunrise, carriage 7, no talking",
      text: "Two minutes from the corridor window. The hand in the corner is mine, the coffee is not.",
      video: "train",
    },
    {
      text: "An old lady paid for the empty bunk above her, so that nobody would have to climb. At midnight she gave it to a student with a cello. The cello got the bunk.",
      tags: ["music"],
    },
    {
      text: "What do you look at first when you get into a compartment?",
      poll: ["The window", "The other people's shoes", "The socket", "The way out"],
    },
    {
      text: "I have crossed the same river 2,900 times and seen it perhaps thirty. Last night there was a moon, and everybody was awake, and nobody said why.",
      pictures: ["moon"],
    },
  ],
  diary: {
    title: "Night run {n}",
    lines: [
      [
        "On time.",
        "Six minutes late and nobody awake to mind.",
        "Full to the last bunk.",
        "Half empty, every door open for the air.",
      ],
      [
        "A child asked if the train sleeps during the day. It does.",
        "Two strangers got on, three friends got off. I do not know how.",
        "Somebody practised a speech in the corridor until we all knew it.",
        "The man in bunk 9 folded his blanket better than the laundry does.",
        "A couple argued in whispers about who had packed the tickets. The ticket was in his hat.",
      ],
      [
        "Tea at four, with the signalman's biscuits.",
        "The mountains were there in the morning, as promised.",
        "I walked nine kilometres without leaving the train.",
        "Found: one glove. It is waiting for the other.",
        "Slept until noon and dreamt of announcements.",
        "The driver let me hold the cap, not the lever.",
        "Everybody said good morning, even carriage 3.",
      ],
    ],
    collected: "A month of night runs",
  },
  remarks: [
    [
      "I was in that carriage! I am the one with the thermos.",
      "I remember you. You gave me the window seat's newspaper.",
    ],
    ["My mother met my father because of a delayed night train. Please keep them a little late."],
    ["You should write a book, and leave it on the train.", "If I write it, I will forget it in bunk 6 on purpose."],
    [
      "Took this line with my son last year. He still announces our stations at dinner.",
      "Come in October. The heating is on and the poets are back.",
    ],
  ],
};

/**
 * Some remarks depend on figures in their post and must be edited together with it. The Saturn
 * text counts forty-three people who checked for the sticker, so the reader below is number
 * forty-four. Under the star trail video, four hundred exposures of thirty seconds make 12,000
 * seconds, or 3 hours 20 minutes, which fits the "three hours" of the title. The remarks at the
 * end of the object name no particular post, so they need no such match. Post tags are not limited
 * to the voice's own: "funny" and "diy" appear only on posts. The link is a full address with its
 * scheme, while site is a bare host name.
 */
export const priya: Voice = {
  name: "Priya Raman",
  face: "person-priya",
  about: "Backyard astronomer. The neighbours have stopped asking and started queueing.",
  site: "backyardsky.example",
  tags: ["nightsky", "science", "telescope"],
  pictures: ["telescope", "moon", "saturn", "startrails", "night"],
  posts: [
    {
      title: "Saturn, from behind the washing line",
      text: `I moved two shirts and there it was. It does not look like a photograph. It looks like somebody has cut it out very carefully and hung it up.

Everyone who sees it for the first time says the same thing: "No." Then they look at the front of the telescope to check for a sticker. I have a list of forty-three people who have checked for the sticker.`,
      pictures: ["saturn", "telescope"],
      remarks: [["I checked for the sticker too. I am number forty-four."]],
    },
    {
      text: "The postman came at dusk and stayed for Jupiter. Our letters are late and I know whose fault it is.",
      tags: ["funny"],
      pictures: ["telescope"],
    },
    {
      title: "You do not need a telescope yet",
      text: "Start with a blanket. Lie down, wait twenty minutes, and do not look at your phone, because it costs your eyes another twenty. Learn three stars by name, as you would in a new class. When you miss them on a cloudy night, buy binoculars. When you lend the binoculars to a friend and go out to check on them, buy the telescope.",
      tags: ["diy"],
      pictures: ["night"],
      remarks: [
        [
          "What would you buy for a nine-year-old who asks about black holes at breakfast?",
          "Binoculars, a deckchair, and permission to stay up.",
        ],
        ["Lay on the roof with a blanket as you said. Fell asleep. Very happy."],
      ],
    },
    {
      text: "Cloud. Cloud. Cloud. A hole. I ran out in one slipper. Cloud.",
      tags: ["funny"],
      remarks: [["We had cloud. We always have cloud. I live through your pictures."]],
    },
    {
      title: "Three hours in eleven seconds",
      text: "The dot that goes the wrong way is an aeroplane. The dot that goes the right way but in a hurry is my neighbour with a torch.",
      video: "startrails",
      remarks: [
        ["How long did you expose?", "Thirty seconds each, four hundred of them, and one bat."],
        [
          "I showed this to my father, who was a sailor. He named eleven of them.",
          "Your father should be giving this talk.",
        ],
      ],
    },
    {
      text: "My daughter asked how far away that star is. I said: the light you see left when your great-grandmother was learning to swim. She thought about it and waved.",
      pictures: ["startrails"],
    },
    {
      text: "The council is replacing the street lamps. I have written them a polite letter with a drawing of what is above the lamps.",
      tags: ["nightsky"],
      link: "https://backyardsky.example/a-letter-about-lamps",
    },
    {
      title: "A short guide to the Moon for people who have only seen it",
      text: "Do not look when it is full. It is like meeting somebody under a ceiling lamp. Look at half moon, along the line between day and night, where every small hill throws a shadow ten times its size. Those shadows move. If you are patient you can watch a mountain get up.",
      pictures: ["moon"],
    },
    {
      text: "A man on the bus said that astronomy is useless. It was the number 12, it was on time, and I did not have the heart to explain calendars to him.",
    },
  ],
  diary: {
    title: "Observing log {n}",
    lines: [
      [
        "Clear until one.",
        "Thin cloud, thick socks.",
        "Steady air, the best since spring.",
        "Dew on everything, me included.",
      ],
      [
        "Found the little ring nebula without the map. Told the cat.",
        "Split a double star that had refused me for years.",
        "Counted nineteen satellites and one bat.",
        "Spent an hour on one crater and would do it again.",
        "Showed the neighbours' twins the Moon. They asked who cleans it.",
      ],
      [
        "Cocoa count: two.",
        "Neighbours in the queue: three, one in a dressing gown.",
        "I drew it badly and remember it well.",
        "The fox came at the usual time.",
        "Went in when I could no longer feel the focuser.",
        "Note to self: the red torch is in the bread bin.",
        "Somebody's bathroom light is brighter than Vega.",
      ],
    ],
    collected: "Ten nights in one garden",
  },
  remarks: [
    ["I went out to look. There was a cloud with my name on it."],
    ["How do you stay awake at work?", "I do not. We have agreed not to discuss it."],
    ["We turned off the porch light for you."],
    ["My son now waves at everything above the roof."],
    ["Is that orange one a star or a planet?", "A planet. Stars twinkle, planets stare."],
  ],
};

/**
 * The seat number 61 is repeated as plain text in the introduction, a post, its remark, a poll
 * option and a closing remark, so a change in one place must be made in all of them. The 84 seats
 * are likewise spelled out in the site name, and 61 has to stay within that total. Poll options
 * are plain strings without votes or ids, which leaves their text and position as the only things
 * to tell them apart. The const protects only the binding: importers share this one object, so
 * sorting or pushing to its arrays in place would change it for all of them.
 */
export const kenji: Voice = {
  name: "Kenji Moriyama",
  face: "person-kenji",
  about: "Films on film. Projectionist of a cinema with 84 seats and a leaking roof above number 61.",
  site: "eightyfourseats.example",
  tags: ["film", "cinema", "art"],
  pictures: ["cinema", "film", "roofs"],
  posts: [
    {
      title: "The cue mark",
      text: `In the upper right corner of an old film, eight seconds before the end of a reel, there is a small dot. It is a message for one person in the building. Everyone else sees a love scene. I see: now.

I have taught my wife about the dot, and I am sorry. She cannot see films any more. She sees dots, and squeezes my hand.`,
      tags: ["history"],
      pictures: ["film", "cinema"],
      remarks: [["Now I see the dots. I want my innocence back."]],
    },
    {
      text: "The film broke tonight at the kiss. I needed four minutes. When the light came back, three couples in the audience had continued without us.",
      pictures: ["cinema"],
    },
    {
      text: "Seat 61 has a leak above it. We sell it for half price, with an umbrella, and it is always the first to go.",
      tags: ["funny"],
      remarks: [["Seat 61 was mine in 1998. Same leak."]],
    },
    {
      title: "What a projector sounds like when it is happy",
      text: "One minute, no picture worth mentioning. Engineers will hear the left bearing. Please do not write to me about the left bearing.",
      video: "film",
      remarks: [["The left bearing, though.", "We do not talk about the left bearing."]],
    },
    {
      text: "A boy of six asked where the film goes when it has passed the light. I took him up and showed him the second reel. He said: so nothing is lost. I have been repeating this to myself all week.",
      pictures: ["film"],
    },
    {
      text: "Which seat?",
      poll: ["Exactly in the middle", "On the aisle, I have long legs", "Last row, I have my reasons", "Number 61"],
    },
    {
      title: "Programme for people who say they have no time",
      text: "Monday: a film of nine minutes. Tuesday: a film of seven minutes. Wednesday: both again, because on Tuesday somebody laughed at a place where nobody had laughed before.",
      pictures: ["cinema", "roofs"],
      remarks: [["I cried at the nine-minute one. Please warn people."]],
    },
    {
      text: "We found a reel without a label behind the boiler. A street, a tram, a woman who notices the camera and hides behind her hat. That is all. We have shown it before every film since, and people have begun to greet her.",
      tags: ["history", "film"],
      pictures: ["film"],
      remarks: [
        [
          "Who is the woman with the hat? Has anyone asked the tram museum?",
          "The tram museum says line 5, before the war. They have started greeting her as well.",
        ],
      ],
    },
  ],
  diary: {
    title: "Evening show {n}",
    lines: [
      [
        "Sold out, if you count the coats.",
        "Eleven people and one dog.",
        "Forty-two seats, nobody late.",
        "Four people. They sat together by the second reel.",
      ],
      [
        "Focus held until the last five minutes, like most of us.",
        "Someone laughed alone, then everybody did.",
        "The second reel still smells of vinegar and summer.",
        "A lady corrected the subtitles aloud. She was right.",
        "The sound was a little low, so the room leaned forward.",
      ],
      [
        "Nobody left during the credits.",
        "Swept up: popcorn, one earring, a shopping list with the word courage on it.",
        "The roof dripped in time with the music.",
        "I rewound by hand, for the exercise.",
        "Two people asked what it meant. I gave them different answers.",
        "Walked home in black and white.",
        "Tomorrow the same film, other people, so another film.",
      ],
    ],
    collected: "Notes from the projection room",
  },
  remarks: [
    ["Does number 61 need a reservation?", "And an umbrella."],
    [
      "Do you ever show anything for people who are afraid of subtitles?",
      "On Thursdays. Bring someone who reads aloud.",
    ],
    [
      "My grandfather did this job. He could thread a projector while eating soup.",
      "Your grandfather and I would have got along. What kind of soup?",
    ],
    ["See you on Thursday, as always."],
  ],
};

/**
 * The chess story keeps seven paragraphs in one text string, parted by blank lines, whereas the
 * long piece about lit windows uses a short text plus an article list. Inside backticks the line
 * breaks are part of the value, and so would be any spaces added to indent the continuation lines,
 * which is why those start at the left margin. The curly quotation marks are ordinary characters
 * and need no escaping, even in the double-quoted strings. Details carry over between entries: the
 * boot lost in the story turns up in its last remark, and the disappointed sheep return in the
 * diary, so rewording one can strand the other.
 */
export const callum: Voice = {
  name: "Callum Firth",
  face: "person-callum",
  about: "Post boat to four islands, weather permitting. It is not often asked.",
  site: "fourislands.example",
  tags: ["islands", "nature", "letters"],
  pictures: ["island", "boats", "letters", "coast", "sheep"],
  posts: [
    {
      title: "Today's post for the outer islands",
      text: `Eleven letters, four parcels, one wheelbarrow, a wedding dress in a herring box, and a hen who was not addressed to anyone.

The dress is dry. The hen has opinions about the sea. The wheelbarrow was carried by all nine inhabitants in a procession, because it is the first new one since 1987.`,
      tags: ["storytime"],
      pictures: ["island", "letters"],
      remarks: [["What happened to the hen?", "The hen runs the north island now."]],
    },
    {
      text: "Mrs Rennie on the north island writes to her sister on the south island every day. They can see each other's kitchen light. I asked why she does not wave. She said: one cannot fold a wave.",
      pictures: ["letters"],
      remarks: [["One cannot fold a wave. I have written that on the kitchen wall."]],
    },
    { text: "Forecast: good. So we all stayed at home, and we were right.", tags: ["funny"], pictures: ["coast"] },
    {
      text: "The sheep on the middle island have learnt the engine. They come down to the pier for the boat, look at what we unload, and go away disappointed. Every time. For eleven years.",
      tags: ["animals", "funny"],
      pictures: ["sheep"],
      remarks: [["The sheep deserve better.", "I will tell the sheep. It will not help."]],
    },
    {
      title: "How to read the sea in one minute",
      text: "Look at the birds first. If they are sitting, sit. If they are flying low, hurry. If they are looking at you, you have fish on deck. After that look at the water, and only then at the telephone.",
      tags: ["diy"],
      pictures: ["boats"],
    },
    {
      title: "Crossing on a flat day",
      text: "It happens four times a year, so I filmed it. No wind, no engine, only Donald eating an apple.",
      video: "boats",
    },
    {
      title: "The longest delivery I ever made",
      text: `It was a chess move. One, on a postcard: knight to f6. It was addressed to old Petrie on the west island, and it came from a lighthouse keeper four hundred miles up the coast. They had started the game in 1979.

The sea was up that week. I set out on Monday and turned back at the buoy. On Tuesday I turned back at the pier. On Wednesday I did not turn back, I only stood still for two hours with the engine running, which uses the same amount of diesel and more biscuits.

On Thursday I put the postcard in my hat and went round the north side, where nobody goes, because there is a current there with a bad character. I arrived at four in the afternoon with one boot. Petrie was on the beach. He had seen me coming since lunch and had not been able to do anything but put the kettle on, take it off and put it on again.

He read the card standing. He did not say anything for a while. Then he said: “He has been thinking about that since Easter.” He went inside, moved the knight, and looked at the board for the time it takes to drink two cups of tea. I dried my foot by the stove.

“Well?” I asked.

“It is a terrible move,” said Petrie, and he was so happy that he had to sit down.

He wrote his answer on the spot. I am not allowed to tell you what it was. I can tell you that I took it back the same evening, round the north side, with one boot, and that I sang.`,
      tags: ["storytime", "letters"],
      pictures: ["letters", "island", "coast"],
      remarks: [
        ["Who is winning?", "The post office."],
        ["I read this in one breath and now I am dizzy.", "That was the current. It has a bad character."],
        [
          "What happened to the other boot?",
          "It arrived on the south island in March. Mrs Rennie has planted a geranium in it.",
        ],
      ],
    },
    {
      text: "A parcel came back marked “unknown”. There are nine people on that island. I went round and asked all nine who they were. One of them had forgotten that he had married.",
      tags: ["funny"],
    },
    {
      text: "The lighthouse on the skerry is run by a computer now. I still lift my cap. You never know.",
      pictures: ["harbour"],
    },
  ],
  diary: {
    title: "Crossing {n}",
    lines: [
      [
        "Wind four, spirits five.",
        "Swell from the west.",
        "Calm enough to read addresses.",
        "Rain in several directions.",
      ],
      [
        "Seven letters and a clock that was still ticking.",
        "Two sacks, one of them barking.",
        "Mostly seeds. It will be a green year.",
        "A postcard from the other side of the world, with a picture of an island.",
        "One parcel, forty stamps, no string. I admired it for a while.",
      ],
      [
        "Tea on the pier, as the regulations demand.",
        "The dolphins came as far as the buoy and turned back.",
        "Mrs Rennie had the answer ready before I brought the question.",
        "Home by dark, boots by the stove.",
        "Donald steered. We do not speak of the second pier.",
        "Nobody was at home and every door was open.",
        "The sheep were disappointed.",
      ],
    ],
    collected: "One winter of crossings",
  },
  remarks: [
    ["My aunt lives on the south island. She says you are never late, only weather."],
    [
      "I would like to send a letter to somebody there. Anybody.",
      "Write “to whoever is in” and mention the weather. You will get nine answers.",
    ],
    [
      "How does one get a job like this, and does one get the hat?",
      "The hat you buy yourself. The job you inherit, usually during a storm.",
    ],
    ["Reading this on the underground. I can nearly smell it."],
  ],
};

/**
 * Text is the one field each post here has; title, tags, pictures, remarks, poll and link come and
 * go, and the last post is text alone. Code that reads posts must therefore cope with a post that
 * has no title or picture. The list of names is a single string whose numbers and line breaks are
 * typed by hand, so inserting an item means renumbering the rest. The Voice annotation checks the
 * literal as it is written: a misspelt field is a compile error here, not a value silently ignored
 * later. "Ten weeks" in the collected title is fixed wording and follows no count.
 */
export const jonas: Voice = {
  name: "Jonas Pell",
  face: "person-jonas",
  about: "Writes software for libraries. Reads the error messages so that librarians do not have to.",
  site: "quietcode.example",
  tags: ["code", "technology", "libraries"],
  pictures: ["code", "desk", "cat", "books"],
  posts: [
    {
      title: "The bug that only happened on Tuesdays",
      text: `For two years the catalogue lost exactly one book a week. Always on a Tuesday, always a cookery book. I read the code. I read the logs. I wrote a program to read the logs.

On Tuesday I went there. At four o'clock the head librarian took a cookery book from the returns trolley, put it into her bag, and said: "Choir supper." The software is fine.`,
      tags: ["storytime", "funny"],
      pictures: ["books", "code"],
      remarks: [["I am a librarian. We know about the choir supper.", "Then I have said too much."]],
    },
    { text: "Deleted 400 lines today. Nobody noticed, which is the highest praise.", pictures: ["code"] },
    {
      text: "The cat walked over the keyboard and the tests passed. I have kept the change and added her to the list of authors.",
      tags: ["animals", "funny"],
      pictures: ["cat", "desk"],
      remarks: [["Please thank the cat.", "The cat accepts thanks in the form of warm laptops."]],
    },
    {
      title: "Names for things, in order of regret",
      text: `1. data
2. data2
3. newData
4. theRealData
5. temp, written in 2009, still there, load-bearing`,
      tags: ["funny"],
    },
    {
      text: "A reader asked if the library's computer could recommend something “like the sea, but indoors”. I have been working on this query since Wednesday and it is the best one I have ever had.",
      pictures: ["desk"],
      remarks: [
        [
          "What did you recommend for “the sea, but indoors”?",
          "A history of lighthouses, and a seat near the radiator.",
        ],
      ],
    },
    {
      title: "Explain it to the duck",
      text: "When I am stuck I explain the problem to a wooden duck. Last week I lent her to a colleague. He solved his problem. She came back with a sticky note: “It was the cache. Again.”",
      tags: ["diy"],
      link: "https://quietcode.example/the-duck",
      remarks: [
        ["It was the cache. It is always the cache."],
        ["Do you ship the duck?", "The duck travels only as hand luggage."],
      ],
    },
    {
      text: "How do you indent?",
      poll: ["Tabs", "Spaces", "I let the machine do it and feel nothing", "With a ruler"],
    },
    {
      title: "A small thank-you to whoever wrote the comment on line 212",
      text: "“I know this looks wrong. I thought so too. Do not touch it before reading about leap seconds. Sorry. There is cake in the fridge.” The comment is eleven years old. I looked in the fridge anyway.",
      pictures: ["code"],
      remarks: [["I read line 212 aloud to my team. We had cake."]],
    },
    { text: "Every test I write begins as an apology to somebody I will never meet." },
  ],
  diary: {
    title: "Release notes, week {n}",
    lines: [
      [
        "Fixed: the date.",
        "Faster: the search.",
        "Removed: a button nobody could explain.",
        "Added: one test, for a fault I was proud of.",
      ],
      [
        "Books with an apostrophe can be borrowed again.",
        "The printer in branch 3 has been spoken to.",
        "Returning a book you never borrowed now says thank you.",
        "Overdue notices no longer sound disappointed.",
        "The letter Ø is back where it belongs.",
      ],
      [
        "Known problem: the cat.",
        "Thanks to the reader who found it by sneezing on the enter key.",
        "It worked the first time, so I am looking for the mistake.",
        "Nobody will notice. Good.",
        "The duck approves.",
        "There was cake.",
        "If anything breaks, it was like that before, but I am sorry.",
      ],
    ],
    collected: "Ten weeks of small repairs",
  },
  remarks: [
    [
      "Does the library have a night shift? Asking for a friend with a lamp.",
      "There is a window with a good ledge. Bring the lamp.",
    ],
    ["I understood one word in three and enjoyed all of them."],
    ["Our library still stamps the cards by hand. It has never been down."],
    ["I read these before the news.", "The news has more bugs."],
  ],
};
