/**
 * The application with sample screens in the place of real ones, for tests of the frame. Tests reach it as `window.app`, and with real
 * screens only if they set `hasRealScreens` first.
 */
import { boot } from "../../src/app/boot";
import { moduleMap } from "../../src/app/module-map";
import { captcha, channel, comments, feed, help, people, plain, post, recommendations } from "./screens";

const samples = {
  main: { ...moduleMap.main, load: () => Promise.resolve({ default: feed }) },
  post: { ...moduleMap.post, load: () => Promise.resolve({ default: post }) },
  help: { ...moduleMap.help, load: () => Promise.resolve({ default: help }) },
  diagnosticsPage: { ...moduleMap.diagnosticsPage, load: () => Promise.resolve({ default: people }) },
  comments: { ...moduleMap.comments, load: () => Promise.resolve({ default: comments }) },
  captcha: { ...moduleMap.captcha, load: () => Promise.resolve({ default: captcha }) },
  channel: { ...moduleMap.channel, load: () => Promise.resolve({ default: channel }) },
  recommendations: { ...moduleMap.recommendations, load: () => Promise.resolve({ default: recommendations }) },
  wallet: { ...moduleMap.wallet, load: () => Promise.resolve({ default: plain("wallet") }) },
  accounts: { ...moduleMap.accounts, load: () => Promise.resolve({ default: plain("accounts") }) },
  authorization: { ...moduleMap.authorization, load: () => Promise.resolve({ default: plain("authorization") }) },
};
const app = boot(window.hasRealScreens ? moduleMap : { ...moduleMap, ...samples });

Object.assign(window, { app });

declare global {
  interface Window {
    app: NonNullable<typeof app>;
    hasRealScreens?: boolean;
  }
}
