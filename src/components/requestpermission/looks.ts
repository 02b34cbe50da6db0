import type { PermissionQuestion } from "../../apps/questions";
import { COIN, units } from "../../base/amounts";
import type { Looks } from "../../frame/looks";

const application: PermissionQuestion["application"] = {
  id: "trailbook.example",
  icon: "favicon.svg",
  name: "trailbook",
  path: "https://trailbook.example",
  manifest: { name: "Trailbook" },
};

export default {
  "an app wants to know the place": {
    open: {
      id: "requestpermission",
      inWnd: true,
      essenseData: {
        application,
        permission: "geolocation",
        meta: {
          name: "permissions_name_geolocation",
          description: "permissions_descriptions_geolocation",
          level: 2,
        },
      },
    },
    shows: "Access to location",
  },
  "an app wants coins for two people": {
    as: "Nora Vance",
    open: ({ address }) => ({
      id: "requestpermission",
      inWnd: true,
      essenseData: {
        application,
        permission: "payment",
        meta: {
          name: "permissions_name_payment",
          description: "permissions_descriptions_payment",
          level: 2,
          uniq: true,
        },
        data: {
          payment: {
            receivers: [
              { address: address("Marta Lindqvist"), amount: units(40 * COIN) },
              { address: address("Tilda Brimm"), amount: units(2.5 * COIN) },
            ],
            feemode: "exclude",
            message: "Order 1107: two jars of honey",
          },
        },
      },
    }),
    shows: "42.5",
  },
  "an app wants a signature under words that hide something": {
    as: "Nora Vance",
    open: {
      id: "requestpermission",
      inWnd: true,
      essenseData: {
        application,
        permission: "sign",
        meta: { name: "permissions_name_sign", description: "permissions_descriptions_sign", level: 1, uniq: true },
        data: { words: `I owe \u202enothing\u202c to ${"nobody".repeat(20)}/trailbook.example` },
      },
    },
    shows: "U+202E",
  },
  "an app wants to comment in somebody's name": {
    as: "Nora Vance",
    open: {
      id: "requestpermission",
      inWnd: true,
      essenseData: {
        application: { ...application, icon: "gone.png", manifest: { name: "A name that goes on and on ".repeat(9) } },
        data: { label: "appComments", words: "Lovely!\n\nRye bread without a recipe" },
        noonce: true,
      },
    },
    shows: "Comment in your name",
  },
} satisfies Looks<"requestpermission">;
