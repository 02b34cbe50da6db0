import type { Looks } from "../../frame/looks";

export default {
  "as a page": { as: "Nora Vance", open: { href: "wallet", history: true }, shows: "Payments" },
  "sending to somebody": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "wallet",
      inWnd: true,
      essenseData: { simple: true, action: "send", address: address("Marta Lindqvist"), amount: 5 },
    }),
    async steps(page) {
      await page.getByRole("button", { name: "Next" }).click();
    },
    shows: "To be paid by Sender",
  },
  "a locked transfer": {
    as: "Nora Vance",
    open: ({ posts }) => ({
      id: "wallet",
      inWnd: true,
      essenseData: { api: true, action: "htls", htls: posts("Marta Lindqvist")[0] ?? "" },
    }),
    async steps(page) {
      await page.getByRole("textbox", { name: "Amount" }).fill("5");
      await page.getByRole("button", { name: "Send", exact: true }).waitFor();
    },
    shows: "can neither claim these coins nor take them back",
  },
  "getting coins": {
    as: "Nora Vance",
    open: { id: "wallet", inWnd: true, essenseData: { simple: true, action: "recieve" } },
    shows: "Copy address",
  },
  "ways to buy coins": {
    as: "Nora Vance",
    open: { id: "wallet", inWnd: true, essenseData: { simple: true, action: "buy" } },
    shows: "Buy from other people",
  },
  staking: {
    as: "Nora Vance",
    open: { id: "wallet", inWnd: true, essenseData: { simple: true, action: "stake" } },
    shows: "WZELT is ZELT",
  },
  "a deal with the exchange desk": {
    as: "Nora Vance",
    open: { id: "wallet", inWnd: true, essenseData: { simple: true, action: "crowdfunding" } },
    async steps(page) {
      await page.getByText("1 ZELT =").waitFor();
      await page.getByLabel("Amount of ZELT").fill("5");
      await page.getByRole("button", { name: "New payment" }).click();
    },
    shows: "The address is valid for",
  },
} satisfies Looks<"wallet">;
