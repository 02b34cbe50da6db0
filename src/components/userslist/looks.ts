import type { Looks } from "../../frame/looks";

const SOME = ["Wren Okafor", "Tilda Brimm", "Priya Raman", "Marta Lindqvist"];

export default {
  "followers, for a member": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "userslist",
      essenseData: { addresses: SOME.map(address), caption: "Followers", count: 4, sort: "commonuserrelation" },
      inWnd: true,
    }),
    shows: "Marta Lindqvist",
  },
  "nobody, for a visitor": {
    open: { id: "userslist", essenseData: { caption: "Followers", empty: "Nobody follows yet" }, inWnd: true },
    shows: "Nobody follows yet",
  },
} satisfies Looks<"userslist">;
