/** What the network has reached, and what it wants to. */
import type { Documents, LongText } from "../../documents";

declare module "../../documents" {
  interface Documents {
    /**
     * This shape is written out by hand and not inferred, so the constant below can be annotated
     * with it without a circular type. A new field has to be declared here before readers of
     * `Documents` can see it.
     */
    readonly roadmap: {
      readonly entries: readonly {
        /**
         * Free text for display, not a date to calculate with: some values are a month and a year,
         * others just "2022". Sorting them as strings would put "April 2020" before "February
         * 2019". Three entries share "2022", so it can't serve as a unique key either.
         */
        readonly d: string;
        readonly n: string;
        /** It is done. */
        readonly r: boolean;
      }[];
    };
  }
}

/**
 * The order of the list is kept by hand, from the earliest to the latest, and `r` is set for each
 * entry on its own. Finished entries don't form an unbroken run: "April 2021" is false while the
 * later "June 2021" and "August 2021" are true. Code that stopped at the first false would miss
 * those two.
 */
const roadmap: LongText<Documents["roadmap"]> = ({ name }) => ({
  entries: [
    { d: "February 2019", n: "The first block, and the first post.", r: true },
    { d: "March 2019", n: "Ratings with stars, and a reputation that grows with them.", r: true },
    { d: "May 2019", n: "Comments, and answers to comments.", r: true },
    { d: "July 2019", n: `${name} for Windows, macOS and Linux.`, r: true },
    { d: "September 2019", n: "The interface in more than one language.", r: true },
    { d: "November 2019", n: "A wallet of one’s own beside the account, and links that ask for coins.", r: true },
    { d: "January 2020", n: "The block explorer: everybody can look into the chain.", r: true },
    { d: "April 2020", n: "Long articles with pictures, headings and lists.", r: true },
    { d: "July 2020", n: `${name} for Android.`, r: true },
    { d: "September 2020", n: "Private chats, encrypted from one device to the other.", r: true },
    { d: "December 2020", n: "Videos on servers that many people run.", r: true },
    { d: "February 2021", n: "Donations, and posts that are shown more often.", r: true },
    { d: "April 2021", n: "Payments between strangers that a third person can watch over.", r: false },
    { d: "June 2021", n: "Live streams.", r: true },
    { d: "August 2021", n: "The way through Tor, for places where the network is blocked.", r: true },
    { d: "October 2021", n: "Groups that have rules of their own.", r: false },
    { d: "December 2021", n: "A market with offers from the neighbourhood.", r: false },
    { d: "2022", n: "Nodes that run on a phone.", r: false },
    { d: "2022", n: "Votes on the network’s own rules.", r: false },
    { d: "2022", n: "A name for every account that other networks understand, too.", r: false },
  ],
});

export default roadmap;
