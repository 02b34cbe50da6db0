/** What people have recorded to be listened to: a few posts for the feed that holds nothing else. */
import { DAY, type Chronicle } from "./chronicle";
import type { Writer } from "./publishing";
import { compact, type Media } from "./writing";

interface Recording {
  readonly by: string;
  readonly title: string;
  readonly text: string;
  readonly tags: readonly string[];
  readonly cover: string;
}

/** Newest first. */
const recordings: readonly Recording[] = [
  {
    by: "Winifred Talbot",
    title: "One note, before and after",
    text: "The A above middle C of a piano that stood in a garage for nineteen winters. First as I found it, then as it wants to be.",
    tags: ["pianos", "music"],
    cover: "piano",
  },
  {
    by: "Samuel Okoro",
    title: "Carriage 14, half past two in the morning",
    text: "Four minutes of rails, one snorer, and a child who asks whether the night is a tunnel.",
    tags: ["nighttrain", "trains"],
    cover: "train",
  },
  {
    by: "Hazel Whitcombe",
    title: "The whole allotment at five",
    text: "Blackbird, wren, Mr Doyle's radio. I have cut out the part where I talk to the beans.",
    tags: ["garden", "nature"],
    cover: "radio",
  },
  {
    by: "Callum Firth",
    title: "Letters nobody could deliver",
    text: "I read out three addresses from the drawer. If one of them is your great-aunt's house, the boat goes on Thursday.",
    tags: ["islands", "letters"],
    cover: "letters",
  },
  {
    by: "Kenji Moriyama",
    title: "What a projector says when it is happy",
    text: "It ticks. When it stops ticking you have eleven seconds. I put both sounds in, so that you know.",
    tags: ["cinema", "film"],
    cover: "film",
  },
  {
    by: "Nora Vance",
    title: "Listen to your crust",
    text: "A loaf sings for about two minutes after it leaves the oven. Put it close to the microphone and tell nobody you did.",
    tags: ["slowbread", "kitchen"],
    cover: "loaf",
  },
];

const FIRST = 3 * DAY;
const BETWEEN = 9 * DAY;

export function record(chronicle: Chronicle, writers: readonly Writer[], media: Media): void {
  recordings.forEach(({ by, title: c, text: m, tags: t, cover }, index) => {
    const writer = writers.find(({ person }) => person.name === by);
    if (!writer) return;
    const fields = { c, m, t, i: [media.picture(cover)], u: media.audio(c, cover, chronicle.chance) };
    const time = chronicle.now - FIRST - index * BETWEEN;
    chronicle.add(writer.person, "audio", compact(writer.tongue.language, fields), time);
  });
}
