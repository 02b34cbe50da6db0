/** English voices that make and mend things: bread, wheels, bowls, type, beans, houses and pianos. */
import type { Voice } from "./voice";

export const nora: Voice = {
  name: "Nora Vance",
  face: "person-nora",
  about: "Bread that waits for you. One oven, three flours, no hurry.",
  site: "slowbread.example",
  tags: ["slowbread", "kitchen", "diy"],
  pictures: ["loaf", "rolls", "bowls", "lemons"],
  posts: [
    {
      title: "Bread that waits for you",
      text: `Mix it at night, forget it, bake it when you are ready. Three flours, one bowl, no kneading.

500 g flour, whichever you have most of. 380 g water. 10 g salt. As much yeast as fits on the tip of a knife that you would not lend to anyone. Stir, cover, go to bed. The lemon is not a mistake: a little juice keeps the crumb white.`,
      pictures: ["loaf", "bowls", "lemons"],
      remarks: [
        ["Made it last night. It is the first thing I have ever finished."],
        [
          "Mine came out flat. My husband calls it a biscuit and is eating all of it.",
          "Flat bread has fed more people than round bread. Carry on.",
        ],
        ["Does it work with rye only?", "More water with rye, and lower your voice."],
        ["The lemon! I laughed, then I tried it. Sorry I laughed."],
        ["What if the knife is bigger?", "A smaller knife, then."],
      ],
    },
    {
      text: "My sourdough is nine years old today. That is older than my marriage and it has been fed more regularly.",
      tags: ["funny"],
      pictures: ["bowls"],
      remarks: [["Feeding my starter now. His name is Gerald.", "Give my regards to Gerald."]],
    },
    {
      title: "What the baker across the road told me",
      text: "I asked him for the secret. He looked left and right, bent over the counter and said: “Sleep.” I thought he meant the dough. He meant me.",
      tags: ["storytime"],
      pictures: ["rolls"],
    },
    { text: "Burnt the bottom. Cut it off. Called it rustic. Sold out.", pictures: ["loaf"] },
    {
      title: "Folding, not kneading",
      text: "Wet hand, lift one side, fold it over, turn the bowl. Four times. Then leave the poor thing alone for half an hour. The noise in the background is my sister explaining why this cannot work.",
      video: "rolls",
    },
    {
      text: "A neighbour brought back my tin with a loaf in it. Better than mine. I am smiling as I type this and I will find out what she did.",
    },
    {
      text: "The heel of the loaf belongs to:",
      poll: ["Whoever cut it", "Whoever baked it", "The child", "Nobody sees who took it"],
    },
    {
      title: "Flour arrives",
      text: "Twenty-five kilos, up four floors, because the miller refuses to deliver to people who use the lift. He says you should know what you are eating.",
      pictures: ["bowls", "rolls"],
    },
  ],
  diary: {
    title: "Loaf {n}",
    lines: [
      [
        "Half rye, half patience.",
        "Plain white, no apology.",
        "With walnuts from the tree behind the school.",
        "Spelt, and a spoon of honey nobody has to know about.",
      ],
      [
        "It rose while I was on the telephone with my sister, who does not believe in yeast.",
        "The crust sang when it came out, that small crackling they do.",
        "The crumb was open enough to post letters through.",
        "Flat, but in a confident way.",
        "The dough escaped from the bowl during the night and was found near the radio.",
      ],
      [
        "I ate the heel standing up, as the law demands.",
        "The upstairs children smelled it and came to borrow an egg.",
        "Butter, salt, silence.",
        ["One half stayed here, one half went to number 14.", "I live at number 14. Confirmed."],
        "Tomorrow: toast.",
        "I wrote the recipe down and then could not read it.",
        "It lasted forty minutes.",
      ],
    ],
    collected: "Ten loaves and what went wrong",
  },
  remarks: [
    ["What do you do when the kitchen is cold?", "I take the bowl to bed. My husband has got used to it."],
    ["The upstairs children here. Do you have an egg?", "Come down. There is also a heel."],
    ["I can smell this through the screen."],
    ["Reading this with jam on my elbow.", "That is where it belongs."],
  ],
};

/**
 * The backtick texts keep their line breaks as content. In the list of noises each break separates
 * one sound from the next, and in the post about the oldest bicycle the blank line separates two
 * paragraphs. Continuation lines therefore start at the left margin: indenting them to match the
 * code would put those spaces into the text. The `link` of the first post uses the same host as
 * `site`, written out in full, so changing one means changing the other by hand. Its first remark
 * repeats the zip tie from the post and loses its sense if that tool is edited out.
 */
export const theo: Voice = {
  name: "Theo Baxter",
  face: "person-theo",
  about: "Slow repairs. If it has two wheels and a history, bring it in. Mostly I sell patience and inner tubes.",
  site: "slowrepair.example",
  tags: ["bicycles", "repair", "diy"],
  pictures: ["wheel", "bicycle", "tools", "gears"],
  posts: [
    {
      text: "True your own wheels. It takes one evening, one spoke key and a zip tie, and it saves you thirty coins every spring.",
      link: "https://slowrepair.example/true-a-wheel",
      pictures: ["wheel"],
      remarks: [
        ["Did it with a zip tie, as you said. I have not felt this clever since school."],
        [
          "Which spoke key do I need for an old three-speed?",
          "The round one with slots. Try all of them, one will fit, it is always the last.",
        ],
      ],
    },
    {
      title: "The oldest bicycle in the shop",
      text: `It came in under a tarpaulin, with a man who said it had been his father's, and his father's father's, and that it pulled to the left.

I looked for an hour. The frame is straight. The wheels are straight. Three generations of men who looked to the left while riding past the same bakery. I have adjusted the saddle and told him about the bakery.`,
      tags: ["history", "storytime"],
      pictures: ["bicycle"],
      remarks: [["My grandmother's bicycle also pulls towards a bakery."]],
    },
    {
      text: "A girl paid for her new brakes in coins and one very good drawing of me. The drawing hangs above the till. In it I have wheels.",
      pictures: ["bicycle", "tools"],
    },
    {
      title: "Noises and what they mean",
      text: `Click, once per turn: pedal.
Click, twice per turn: also the pedal, and you are tense.
Squeak in the rain: chain.
Squeak in the sun: you, going uphill.
Rattle: the bell. It is always the bell. People bring me whole bicycles because of a bell.`,
      tags: ["funny"],
      pictures: ["gears"],
      remarks: [["It was the bell. I am so ashamed.", "Never be ashamed of a bell."]],
    },
    {
      text: "Patched a tube that had nineteen patches. There was more patch than tube. At what point is it a different tube? We closed early to discuss it.",
      tags: ["funny"],
      remarks: [["Nineteen patches is a quilt."]],
    },
    {
      title: "A wheel, finding its centre",
      text: "Ninety seconds of spinning. Watch the gap by the brake block. When it stops breathing, the wheel is true.",
      video: "wheel",
    },
    {
      text: "Someone left a bicycle here in 2011 “for an hour”. It has new tyres and gets a turn round the block on Sundays. Sir, whenever you are ready.",
      pictures: ["bicycle"],
      remarks: [
        ["I think the man from 2011 is my uncle. I will ask.", "If it is your uncle: tell him the tyres are on me."],
      ],
    },
    { text: "Best invention?", poll: ["The freewheel", "The bell", "The basket", "Downhill"] },
  ],
  diary: {
    title: "Job card {n}",
    lines: [
      [
        "Touring bike, red under the dust.",
        "Child's bike, serious owner.",
        "Three-speed, two of them working.",
        "Tandem, and both of them said it was the other one.",
      ],
      [
        "The chain had been oiled with something from the kitchen.",
        "Found a love letter in the handlebar and put it back.",
        "One nut, one washer, twenty minutes of looking for the washer.",
        "It needed air. It very often needs air.",
        "The brake cable was older than the brakes, and held better.",
      ],
      [
        "Rode it round the block to be sure, and once more because it was sunny.",
        "No charge. I had fun.",
        "Paid in plums.",
        "The owner rang the bell all the way down the street.",
        "It will outlive us, with a little grease.",
        "I have one screw left over and have decided not to think about it.",
        "Ready on Thursday, as I say about everything.",
      ],
    ],
    collected: "A week of job cards",
  },
  remarks: [
    ["Do you also do prams?", "Anything that squeaks, except husbands."],
    ["You fixed my father's. He has started whistling again."],
    ["What is the best oil?", "The one you actually use."],
    ["Could you teach a class? I can bring plums.", "Saturdays at ten. Bring the plums."],
    ["I ride past your window every morning and ring.", "I know. I ring back."],
  ],
};

/**
 * The three lists in `diary.lines` hold an opening, a middle and a close, in that order, with 4, 5
 * and 7 entries. One pick from each gives 4 × 5 × 7 = 140 different pages. No two of those lengths
 * share a factor, so even stepping through the three lists together would repeat a page only after
 * 140. Adding a fifth opening would break that, since 5 and 5 fall into step and the count drops
 * to 35. Any opening can meet any middle and any close, so a line must not depend on a particular
 * neighbour: “Mostly mugs.” has to work before “Every handle held.” too.
 */
export const ilse: Voice = {
  name: "Ilse Okonkwo-Brandt",
  face: "person-ilse",
  about: "Potter. Bowls for soup, bowls for keys, bowls for nothing in particular.",
  site: "twelfthfiring.example",
  tags: ["ceramics", "art", "glaze"],
  pictures: ["bowls", "vases", "tiles"],
  posts: [
    {
      title: "Eleven firings",
      text: `The blue is ash from our own apple tree. It took eleven firings, and the twelfth one forgave everything.

Number four was green. Number seven was the colour of a wet dog. Number nine was beautiful, and I had forgotten to write down what I did. I keep nine on the windowsill, as a warning.`,
      pictures: ["bowls", "tiles"],
      remarks: [
        ["Is number nine for sale?", "Nine is not for sale. Nine is evidence."],
        ["What temperature was the blue?", "1,240 degrees, slowly, and do not open the door. Do as I say."],
      ],
    },
    {
      text: "Opened the kiln an hour too early because I am a grown woman and nobody can stop me. Everything cracked. I can be stopped after all.",
      tags: ["funny"],
      pictures: ["vases"],
    },
    {
      title: "Why your mug has a foot",
      text: "So that the glaze does not glue it to the shelf. So that your table stays dry. So that a thing which holds something hot all day may stand a little above the world. Two of these are in the textbook.",
      tags: ["diy"],
      pictures: ["bowls"],
    },
    {
      text: "A restaurant ordered sixty identical plates. I have made sixty plates. We are having a conversation about the word identical.",
      pictures: ["tiles"],
      remarks: [["Sixty cousins, not sixty plates."]],
    },
    {
      title: "Centring, first try of the morning",
      text: "No talking, wet hands, a radio in the next room. At second forty it stops being a lump.",
      video: "bowls",
    },
    {
      text: "My student made a vase that leans. She wanted to throw it away. I put a single tulip in it, leaning the other way. She is keeping the vase. I am keeping the trick.",
      pictures: ["vases"],
      remarks: [["That leaning vase is the best thing I have seen all week."]],
    },
    {
      text: "If you only read one thing about glaze this week: it is glass that has not decided to leave.",
      tags: ["science"],
      link: "https://twelfthfiring.example/what-glaze-is",
    },
    {
      text: "Broke my own favourite bowl. Swept up the pieces, and there was my thumbprint from 2006, on the inside of the foot, where nobody was ever meant to meet it.",
      remarks: [["My grandmother's jug has a thumbprint too. I check it every time."]],
    },
  ],
  diary: {
    title: "Kiln log {n}",
    lines: [
      [
        "Twenty bowls, nineteen lids.",
        "Mostly mugs.",
        "One big platter, and it knew.",
        "Test tiles only, in order of hope.",
      ],
      [
        "The blue stayed blue.",
        "The white came out warm, like milk in a dark kitchen.",
        "Something ran. It always runs towards the good shelf.",
        "The copper went red where the flame had touched it, and I will never manage it again.",
        "Every handle held.",
      ],
      [
        "Opened it with oven gloves and a prayer.",
        "Three are for the market, one is for me.",
        "The cat has chosen a casserole.",
        "I wrote everything down this time.",
        "One crack, on the inside, like a small river. I kept it.",
        "Tea from number 6, to be sure.",
        "Shelf two is now part of a teapot.",
      ],
    ],
    collected: "What came out of the kiln this season",
  },
  remarks: [
    ["What do you do with the broken ones?", "They go under the flower pots and think about it."],
    ["Ordered a mug for my left hand. You did not even laugh."],
    ["Is it open on Sunday?"],
    ["I have one of your bowls. It holds my keys and, once, a hedgehog.", "How is the hedgehog?"],
    [
      "Do you take beginners who are over seventy?",
      "Over seventy is the best age. You are no longer in a hurry and you know what soup is.",
    ],
  ],
};

/**
 * The first post has both a short `text` and a long `article`. The text carries the hook, and the
 * article tells the story without repeating it, so neither replaces the other. Within `article`
 * the order is the reading order: nine strings, of which the three starting with “# ” are section
 * titles and the other six are paragraphs. A title belongs to the paragraphs after it, so moving
 * one string alone can put a passage under the wrong title. The bread notice turns on a single
 * comma: “the poor widows and soldiers” against “the poor, widows and soldiers”. Tidying the
 * punctuation there would destroy the story.
 */
export const odette: Voice = {
  name: "Odette Marsh",
  face: "person-odette",
  about:
    "Letterpress, by hand, in a garage. Cards, posters and apologies. I mind my p's and q's, they look the same in the tray.",
  site: "leadandink.example",
  tags: ["letterpress", "type", "art"],
  pictures: ["press", "woodtype", "letters"],
  posts: [
    {
      title: "The comma that stopped a printing house",
      text: "In 1894 a single piece of lead went missing in Trieste, and four hundred people learned what a sentence is worth.",
      tags: ["history", "storytime"],
      pictures: ["press"],
      article: [
        "My teacher told me this story, and his teacher told it to him, so I can promise only that it has been well polished.",
        "# A notice about bread",
        "The house printed the city's notices. One evening a compositor dropped the tray, and among a thousand letters on the floor one comma could not be found. It was late. He set the notice without it. In the morning the walls of the city announced that bread would be given to the poor widows and soldiers. With the comma, it would have been given to the poor, widows and soldiers.",
        "So every widow who was not poor stayed at home, and every soldier, it turned out, was rather poor, and by noon there were four hundred people in the yard with different opinions about grammar.",
        "# The search",
        "The owner stopped all the presses. He had the floor swept, then the stairs, then the apprentices. They found two buttons, a tooth, and a full alphabet of things that had been missing since his father's time. Towards evening the comma turned up in the trouser cuff of the man who had been shouting loudest.",
        "They printed the notice again, and they say he set the comma himself, and that it is a little higher than the line. I have looked at every poster in that museum. There is one comma that stands on its toes.",
        "# What I do about it",
        "I keep a spare comma in a matchbox by the door. I have never needed it. I have never once left the house without looking.",
      ],
      remarks: [["I now own a spare comma. Thank you for that."]],
    },
    {
      text: "Printed 200 wedding invitations. The bride's name has two n's. The invitations are charming, and I am printing 200 more.",
      tags: ["funny"],
      pictures: ["press"],
    },
    {
      text: "A man ordered one poster. One. It says SORRY ABOUT THE FENCE. I used the large wood type and he did not ask what it cost.",
      tags: ["funny"],
      pictures: ["woodtype"],
      remarks: [["I am the fence. Apology accepted.", "I am so glad. How are the boards?"]],
    },
    {
      title: "Why we say upper case",
      text: "Because the capitals lived in the upper case. It was a real case, made of wood, and you had to stretch for it. That is also why people used to shout less.",
      tags: ["history"],
      pictures: ["woodtype", "press"],
      remarks: [
        [
          "We have a case of old type in the attic. Should I be worried or excited?",
          "Excited. And do not let anyone pour it into a bucket.",
        ],
      ],
    },
    {
      title: "One sheet, start to finish",
      text: "Ink, paper, handle, kiss. That is really what it is called when the type only just touches.",
      video: "press",
    },
    {
      text: "The letter e is worn out first. Then t. My x is as young as on the day it was cast. I try to give it something to do: this week, an ad for a saxophone.",
      pictures: ["woodtype"],
      remarks: [["My x is also in very good condition."]],
    },
    {
      text: "What would you have printed, large, in black, on the good paper?",
      poll: ["My grandmother's advice", "A recipe", "The word ENOUGH", "Something for the neighbour"],
    },
    {
      text: "I dropped the tray. A thousand letters, in no order, on a concrete floor. I sat down next to them and read. It said: wertfog hn. I think about that a great deal.",
      tags: ["funny"],
      remarks: [["Wertfog hn to you too."]],
    },
  ],
  diary: {
    title: "Proof {n}",
    lines: [
      [
        "A menu.",
        "Forty birth cards, one of them for twins.",
        "A poster for the school play.",
        "Bookplates for a man with eleven books.",
      ],
      [
        "The ink was in a good mood.",
        "One letter stood upside down and nobody will ever know, except me, always.",
        "The paper came damp, so we both waited.",
        "I ran out of a's and rewrote the sentence.",
        "The red is redder than ordered. No complaints.",
      ],
      [
        "My hands are blue up to the story part.",
        "The press said tock, which is correct.",
        "Hung up to dry between the bicycles.",
        "The apprentice found the mistake. I bought the cake.",
        "First copy for the drawer, last copy for the cat.",
        "Everything else today was washing rollers.",
        "You can feel the words with your thumb.",
      ],
    ],
    collected: "Everything I printed this month",
  },
  remarks: [
    ["What does ink smell like, for those of us far away?", "Like a garage that has read a lot."],
    ["Do you print for people with no occasion at all?", "No occasion is my favourite occasion."],
    ["Framed it. Everyone touches it. I let them.", "With the thumb, please, never with the whole hand."],
    ["I can hear the paper."],
  ],
};

/**
 * Posts need not have the same fields: the one about rain is nothing but `text`, while the slug
 * post has a title, tags, pictures and remarks. Code reading this list has to cope with a missing
 * title or an absent picture. Several jokes span separate entries. The neighbour on plot 26
 * appears in the leek post, answers in its remarks, and returns in the diary line about his being
 * bigger and straighter, so renumbering his plot means changing all of them. Her own number, 27,
 * is likewise repeated in `about`, `site`, `diary.title` and `diary.collected`.
 */
export const hazel: Voice = {
  name: "Hazel Whitcombe",
  face: "person-hazel",
  about: "Allotment 27. Grandmother of six and of roughly forty pumpkins.",
  site: "plot27.example",
  tags: ["garden", "nature", "grandmothers"],
  pictures: ["pumpkins", "carrots", "wateringcan", "flowers", "bees"],
  posts: [
    {
      title: "The slug agreement",
      text: `I have stopped fighting them. The lower bed is theirs, the upper bed is mine. It is marked with string.

They have respected it for nine days. On the tenth I found one exactly on the string, looking both ways. I admired his nerve and gave him a lettuce.`,
      tags: ["animals", "funny"],
      pictures: ["carrots"],
      remarks: [["The slug on the string deserves a name.", "His name is Norman and he is doing very well."]],
    },
    {
      text: "My grandson asked what the difference is between a weed and a flower. I said: whether I have had my tea.",
      tags: ["grandmothers"],
      pictures: ["flowers"],
      remarks: [["My nan said the same about tea and weeds."]],
    },
    {
      title: "Beans, for beginners and the impatient",
      text: "Poke a hole as deep as your first knuckle. One bean. Cover it, and then, this is the difficult part, do not dig it up to see how it is getting on. I have been gardening for fifty-two years and I still dig up one.",
      tags: ["diy"],
      pictures: ["wateringcan"],
      remarks: [["I dug mine up too. It was getting on fine."]],
    },
    {
      text: "The man on plot 26 measures his leeks. I do not measure mine. I simply hold one up, slowly, while he is watching.",
      tags: ["funny"],
      remarks: [
        [
          "As the owner of plot 26 I would like to say that they are both bigger and straighter.",
          "Good evening, plot 26. How are the leeks?",
        ],
      ],
    },
    {
      title: "Bees, quarter past six",
      text: "They start earlier than I do and complain less. Sixty seconds, for anyone who is indoors today.",
      video: "bees",
    },
    {
      text: "Forty-one pumpkins. We are four people. If you live within two miles of me and leave your car unlocked, you will find out.",
      pictures: ["pumpkins"],
      remarks: [["There was a pumpkin on my back seat. I do not even know you.", "You are welcome. There are more."]],
    },
    {
      text: "Found my wedding ring in the carrot bed, on a carrot. Eleven years it was gone. My husband said nothing, went to the shed, and came back with his hair combed.",
      tags: ["storytime"],
      pictures: ["carrots"],
      remarks: [["The ring on the carrot. I have told everyone at work."]],
    },
    { text: "Rain at last. We all stood outside on our plots in our good cardigans and let it." },
    { text: "Talking to plants:", poll: ["Of course", "Only to the tomatoes", "They started it"] },
  ],
  diary: {
    title: "Plot 27, page {n}",
    lines: [
      ["Dry.", "Two hours before the rain, three during it.", "Warm enough for sleeves.", "A blackbird supervised."],
      [
        "The peas have found the net by themselves, clever things.",
        "Picked courgettes. Looked away. Picked courgettes.",
        "The rhubarb is taller than Maisie, and Maisie has noticed.",
        "Something has eaten exactly one bite of every strawberry.",
        "Sowed the second row because the first row was lonely.",
      ],
      [
        "Plot 26 says his are bigger. They are straighter.",
        "Tea from the flask, feet in the clover.",
        "Came home with mud on both elbows and no explanation.",
        "Gave away six lettuces and got back a jar of something.",
        "My knees have asked for a meeting.",
        "The robin took the worm out of my hand and did not say thank you.",
        "Tomorrow the potatoes.",
      ],
    ],
    collected: "A season on plot 27",
  },
  remarks: [
    ["Do you have a cutting of that, by any chance?", "I have eleven. Bring a pot and twenty minutes."],
    ["My grandmother smelled of tomato leaves. Thank you for that."],
    ["Could you say something stern to my cucumbers?", "Give them my name. That is usually enough."],
    ["What do you do about blackfly, other than swear?", "Soapy water, and then swear."],
    ["I read this on my balcony, next to my one tomato.", "One is how it starts."],
  ],
};

/**
 * The reply under the wallpaper post says “Mind the ninth step”, which points back to the
 * staircase in the first post. Change the step's number there and the reply must follow. The
 * remark on the poll likewise picks up its third option, the corridor, so rewording the options
 * can leave that reader answering something nobody offered. In the middle diary list the pantry
 * door entry is a pair, her line and a reader's response. It still counts as one of five choices,
 * and code that walks these lists must accept a nested array as well as a plain string.
 */
export const amara: Voice = {
  name: "Amara Diallo",
  face: "person-amara",
  about: "Architect. I draw old houses before they get new owners.",
  site: "oldhousesnewplans.example",
  tags: ["architecture", "oldhouses", "drawing"],
  pictures: ["facade", "plan", "stairs", "roofs"],
  posts: [
    {
      title: "The house with one stair too many",
      text: `Everybody stumbles on the ninth step. It is two centimetres higher than the others, in a staircase by a man who otherwise made no mistakes.

Then the old owner told me. His great-grandfather had it built like that. Everyone in the family lifts a foot there without thinking. Burglars do not. It has worked twice.`,
      tags: ["history", "storytime"],
      pictures: ["stairs", "plan"],
      remarks: [["We have a step like that. I always thought it was my fault."]],
    },
    {
      text: "Under the wallpaper: another wallpaper. Under that one, in pencil: “If you are reading this, we hope the roses are still here. 1932.” They are. I have written back, underneath.",
      pictures: ["facade"],
      remarks: [
        ["What did you write back under the wallpaper?", "“The roses are fine. So are we. Mind the ninth step.”"],
      ],
    },
    {
      text: "A client wants to take out the wall that holds up the house. We are exploring his feelings about the upper floor.",
      tags: ["funny"],
      pictures: ["plan"],
      remarks: [
        [
          "Please come and look at our kitchen before my brother-in-law does.",
          "I can come on Friday. Hide the hammer until then.",
        ],
      ],
    },
    {
      title: "How to look at a house in five minutes",
      text: "Find the window that does not match. Somebody was born, or left, or became rich. Then look at the door handle: polished where hands go, dark where they do not. A house is a slow photograph of everyone who came home to it.",
      tags: ["art"],
      pictures: ["facade", "roofs"],
      remarks: [
        [
          "Is it true that old windows are warmer than people think?",
          "With a good curtain and a second pane, yes. And with somebody to lean on.",
        ],
      ],
    },
    { title: "Drawing a roof in one line", text: "The trick is to breathe out at the chimney.", video: "roofs" },
    {
      text: "Measured a cottage today that has no right angle in it. Not one. Even the cat lies in it at a slant.",
      tags: ["funny"],
      pictures: ["plan", "facade"],
      remarks: [["My father built ours. Not one right angle either.", "Then your father and the cat would agree."]],
    },
    {
      text: "Which room do you live in, honestly?",
      poll: ["The kitchen", "The bed", "The corridor, on the telephone", "The one with the socket"],
      remarks: [["I live in the corridor. You are the first person to understand."]],
    },
    {
      text: "They kept the staircase. I had drawn it for them, every baluster, and they hung the drawing in the hall and looked at it for a week, and then they rang me up and kept the staircase.",
      pictures: ["stairs"],
    },
  ],
  diary: {
    title: "House {n}",
    lines: [
      [
        "Two rooms, nine doors.",
        "Brick, ivy, and a telephone that still rings.",
        "Narrow as a book and just as full.",
        "Built by a sailor, so everything folds.",
      ],
      [
        "The floor slopes towards the piano.",
        [
          "Someone has marked the heights of five children on the pantry door, and of one very patient dog.",
          "The dog's height on the pantry door. That is the whole story.",
        ],
        "There is a window onto a wall that was a garden.",
        "The cellar is cool and smells of apples that left long ago.",
        "Every key hangs on its nail, and no nail has a label.",
      ],
      [
        "Drew until the light went.",
        "The new owners want white. I have asked them to sleep there once first.",
        "Four centimetres out of true and perfectly content.",
        "I knocked before I went in. One does.",
        "The stairs creak a tune. I have noted it on the plan.",
        "Left everything as it was, apart from my pencil.",
        "If it were a person, I would let it tell me about the war of the tomatoes.",
      ],
    ],
    collected: "Houses I measured this year",
  },
  remarks: [
    ["Do you ever buy one yourself?", "Every week, until I look at the roof."],
    ["Our attic door is one metre high. What were they keeping in there?", "Short secrets."],
    ["Saving this for the day my landlord says “modern”."],
    ["You make me look at my own front door.", "And what does it say?"],
  ],
};

export const winifred: Voice = {
  name: "Winifred Talbot",
  face: "person-winifred",
  about: "Piano tuner. I have seen the inside of your piano, and we will say no more about the biscuit.",
  site: "a440.example",
  tags: ["music", "pianos", "repair"],
  pictures: ["piano", "tools"],
  posts: [
    {
      title: "Things found in pianos, an incomplete list",
      text: `Forty-one pencils. One kitten, asleep. A will. A ham sandwich that had become an antique. The middle of a jigsaw puzzle, whose edges had been hanging on the wall since 1974 with a hole in the sky.

We put the sky in. The whole family came to watch.`,
      tags: ["storytime"],
      pictures: ["piano"],
      remarks: [
        ["The hole in the sky! Please tell me there is a picture.", "The sky is complete. They have framed the table."],
      ],
    },
    { text: "“It only needs a little tuning,” said the man. The piano was in the garden.", tags: ["funny"] },
    {
      title: "Why it goes out of tune when you are sad",
      text: "Because you close the windows, heat the room and do not play. The wood dries, the soundboard sinks, the middle notes go first. It is physics. But you are right to say it the way you say it.",
      tags: ["science"],
      pictures: ["piano", "tools"],
    },
    {
      text: "Tuned for a lady of ninety-six. When I had finished she played one chord, shut the lid and said: “Good. That is how I left it.”",
      pictures: ["piano"],
    },
    {
      title: "One string, getting there",
      text: "Listen to the slow wobble between the two notes. It gets slower, and slower, and then it is one note. I have done this for thirty-four years and I still hold my breath.",
      video: "piano",
    },
    {
      text: "The school piano has one key that plays nothing. The children have written a piece for it. It is the best moment of the piece.",
      tags: ["music"],
      remarks: [["The one with the missing key made me cry on a tram."]],
    },
    {
      text: "Your piano is:",
      poll: ["In tune", "A shelf", "A shelf with a conscience"],
      remarks: [
        [
          "Ours is a shelf with a conscience. Can you come in May?",
          "I can come in May. Take the plants off it first, they know what they did.",
        ],
      ],
    },
  ],
  diary: {
    title: "Tuning {n}",
    lines: [
      [
        "Upright, brown, proud of itself.",
        "Grand piano, small room, one person can breathe in at a time.",
        "School piano. Brave.",
        "A piano nobody had opened since the wedding.",
      ],
      [
        "The A was flat by as much as a Monday.",
        "Two strings had been replaced with something from a fence.",
        "Under the keys: eleven coins and a tooth.",
        "The dog sang along, slightly sharp.",
        "Moths had eaten the felt, but only in the sad half of the keyboard.",
      ],
      [
        "They asked me to play something. I always play the same thing.",
        "A child put his ear on the wood and stayed there.",
        "Left it singing.",
        "Paid in cash and rhubarb.",
        "The neighbour knocked on the wall, in time.",
        "Come back in spring, I told the piano.",
        "It will hold until somebody moves it to look for the cat.",
      ],
    ],
    collected: "Twelve living rooms",
  },
  remarks: [
    ["We will say no more about the biscuit."],
    ["I have perfect pitch and a cheap piano. Pray for me."],
    ["How often, if one only plays at Christmas?", "Once a year. It is a birthday, not a repair."],
    ["What is the thing you always play?", "Eight bars my mother used to hum while looking for her glasses."],
  ],
};
