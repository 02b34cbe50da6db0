// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { unbuilt } from "./later";
import { moduleMap } from "./module-map";

test("every path opens one screen, and visitors may open 75 of 111", () => {
  const entries = Object.values(moduleMap);
  expect(entries).toHaveLength(111);
  expect(new Set(entries.map(({ href }) => href)).size).toBe(111);
  expect(entries.filter(({ anonimus }) => anonimus)).toHaveLength(75);
  expect([moduleMap.main.href, moduleMap.imageGalleryEdit.href]).toEqual(["index", "imagesEdit"]);
});

/** Whoever builds a screen takes it out here. */
const TO_COME = `
  abilityincrease about aboutFacebook aboutHIW aboutHome aboutTwitter aboutYoutube aboutus accounts actions
  activities addaccount addcategory advertising application applicationmeta applications articlesv articlev
  author authorn boost boosts camerapreview captcha categories channel collection
  collections commentBanner comments complain corvella_iphone devapplication devapplications diagnosticsPage
  donate donateAnimations donations downloadMedia dust earnings easynode editVideoDescription embeding
  external faq fastsend getpaidsubscription help home howtobuy imageGalleryEdit imagegallery lastcomments
  leftpanel managepaidsubscription miniapps mobilesearch monetization newcollection
  nodecontrol notifications panel pinlock pkview post postscores qrscanner recommendationinfo recommendations
  recommendedusers registration requestpermission searchusers share slides socialshare2 staking streampeertube
  support system16 tagcloud taginput terms test testApi transactionslist transactionview transportsmanagement
  updatenotifier uploadpeertube userpage usersettings userslist ustate video videoCabinet wallet welcome zelt
`;

test("screens that are not built yet", async () => {
  await Promise.all(Object.values(moduleMap).map((entry) => entry.load()));
  expect([...unbuilt].toSorted()).toEqual(TO_COME.split(/\s+/).filter(Boolean).toSorted());
});
