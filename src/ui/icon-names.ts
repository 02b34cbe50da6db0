/** The ids of the two icon sheets, as a type, so that a misspelt icon does not compile. `fa-` names come from catalogue records. */
import type { drawnIcons } from "./drawn-icons";

/** Those in `first-icons.svg`: a big sheet takes so long to read that the first posts would come later. */
export const firstIcons = [
  "arrow-left",
  "article",
  "bell",
  "bookmark-simple",
  "caret-up",
  "chats-circle",
  "check-circle",
  "clock",
  "download-simple",
  "fire",
  "funnel",
  "house",
  "lightning-fill",
  "link-simple",
  "list",
  "magnifying-glass",
  "play-fill",
  "plugs",
  "plus",
  "seal-check-fill",
  "seal-code-fill",
  "seal-crown-fill",
  "seal-flag-fill",
  "shield-check",
  "speaker-high",
  "squares-four",
  "translate",
  "user-circle",
  "users",
  "video-camera",
  "warning-circle",
  "wifi-slash",
  "x",
  "zelt",
] as const;

export type IconName =
  | (typeof firstIcons)[number]
  | keyof typeof drawnIcons
  | "arrow-bend-up-left"
  | "arrow-clockwise"
  | "arrow-down-left"
  | "arrow-elbow-down-right"
  | "arrow-right"
  | "arrow-square-out"
  | "arrow-up-right"
  | "arrows-clockwise"
  | "asterisk-simple"
  | "backspace"
  | "bell-fill"
  | "bell-slash"
  | "bookmark-simple-fill"
  | "broadcast"
  | "calendar-blank"
  | "camera"
  | "caret-down"
  | "caret-left"
  | "caret-right"
  | "chart-bar"
  | "chart-bar-horizontal"
  | "chart-line-up"
  | "chat-circle-fill"
  | "check"
  | "check-circle-fill"
  | "clock-counter-clockwise"
  | "cloud-arrow-up"
  | "coins"
  | "compass"
  | "compass-fill"
  | "copy"
  | "corners-in"
  | "corners-out"
  | "credit-card"
  | "crop"
  | "crown-simple"
  | "device-mobile"
  | "dots-six-vertical"
  | "export"
  | "eye"
  | "eye-slash"
  | "fa-android"
  | "fa-apple"
  | "fa-award"
  | "fa-bitcoin"
  | "fa-book"
  | "fa-bookmark"
  | "fa-btc"
  | "fa-check-circle"
  | "fa-cube"
  | "fa-dollar-sign"
  | "fa-film"
  | "fa-fist-raised"
  | "fa-flag-checkered"
  | "fa-gamepad"
  | "fa-history"
  | "fa-landmark"
  | "fa-linux"
  | "fa-microscope"
  | "fa-mouse-pointer"
  | "fa-music"
  | "fa-newspaper"
  | "fa-paw"
  | "fa-pencil-ruler"
  | "fa-route"
  | "fa-running"
  | "fa-smile"
  | "fa-space-shuttle"
  | "fa-thermometer"
  | "fa-windows"
  | "fast-forward"
  | "file-text"
  | "files"
  | "fingerprint"
  | "fire-fill"
  | "flag"
  | "folder-open"
  | "frame-corners"
  | "funnel-x"
  | "gear-six"
  | "gif"
  | "gift"
  | "globe-simple"
  | "hard-drives"
  | "hash"
  | "headphones"
  | "heart"
  | "heart-fill"
  | "hourglass-medium"
  | "house-fill"
  | "image"
  | "images"
  | "info"
  | "key"
  | "lightning"
  | "list-bullets"
  | "list-numbers"
  | "lock-key"
  | "lock-simple"
  | "magic-wand"
  | "map-pin"
  | "minus"
  | "minus-circle"
  | "monitor"
  | "moon"
  | "music-notes"
  | "package"
  | "paper-plane-tilt"
  | "pause"
  | "pause-fill"
  | "pencil-simple"
  | "picture-in-picture"
  | "play"
  | "prohibit"
  | "puzzle-piece"
  | "qr-code"
  | "question"
  | "quotes"
  | "receipt"
  | "rewind"
  | "scales"
  | "seal-check"
  | "shopping-bag"
  | "sign-out"
  | "skip-back"
  | "skip-forward"
  | "sliders-horizontal"
  | "slideshow"
  | "smiley"
  | "speaker-low"
  | "speaker-slash"
  | "squares-four-fill"
  | "stack"
  | "star"
  | "star-fill"
  | "storefront"
  | "subtitles"
  | "sun"
  | "tag"
  | "text-b"
  | "text-h"
  | "text-h-four"
  | "text-h-three"
  | "text-h-two"
  | "text-italic"
  | "thumbs-down"
  | "thumbs-down-fill"
  | "thumbs-up"
  | "thumbs-up-fill"
  | "trash"
  | "trend-up"
  | "trend-up-fill"
  | "truck"
  | "upload-simple"
  | "user"
  | "user-check"
  | "user-fill"
  | "user-minus"
  | "user-plus"
  | "user-switch"
  | "users-fill"
  | "wallet"
  | "wallet-fill"
  | "warning"
  | "warning-circle-fill"
  | "x-circle"
  | "zelt";
