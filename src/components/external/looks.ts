import type { Looks } from "../../frame/looks";

const ask = (parameters: object) =>
  `index?ext=${encodeURI(JSON.stringify(parameters).replaceAll("&", String.raw`\u0026`))}`;

export default {
  "a shop's bill": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "external",
      inWnd: true,
      essenseData: {
        request: {
          action: "pay",
          hash: ask({}),
          address: address("Marta Lindqvist"),
          value: 1_200_000_000,
          items: [{ image: "", name: "Rye bread", value: 600_000_000, count: 2 }],
          store: { name: "Slow bread", site: "https://slowbread.example" },
          description: "",
          discount: 0,
          tax: 0,
          s_url: "https://slowbread.example/shipping",
          c_url: "",
          c_url_type: "fetch",
          email: true,
          phone: false,
          anonimus: false,
          payload: {},
          paymentHash: "1",
          original: {},
        } as never,
      },
    }),
    shows: "Rye bread",
  },
  "a sign-in": {
    as: "Nora Vance",
    open: {
      id: "external",
      inWnd: true,
      essenseData: {
        request: {
          action: "auth",
          hash: "",
          host: "forum.example",
          c_url: "https://forum.example/in",
          c_url_type: "fetch",
        },
      },
    },
    shows: "forum.example",
  },
} satisfies Looks<"external">;
