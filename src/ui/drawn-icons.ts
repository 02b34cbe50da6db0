/**
 * The icons below every post. Each has its lines inside: for a symbol of a sheet browsers copy a tree of its own, five times a post, and whoever
 * scrolls through thousands of posts waits for it. The same source and rules as in `icons.svg`.
 */
import { html, type Template } from "./html";

type Drawing = (style: string) => Template;

export const drawnIcons = {
  "chat-circle": (style) =>
    html`<svg class="${style}" aria-hidden="true" viewBox="0 0 256 256">
      <path
        d="M128 24A104 104 0 0 0 36 177L25 211a16 16 0 0 0 20 20l34-11A104 104 0 1 0 128 24Zm0 192a88 88 0 0 1-44-12 8 8 0 0 0-7 0L40 216l12-37a8 8 0 0 0 0-7 88 88 0 1 1 76 44Z"
      />
    </svg>`,
  "dots-three": (style) =>
    html`<svg class="${style}" aria-hidden="true" viewBox="0 0 256 256">
      <path
        d="M140 128a12 12 0 1 1-12-12 12 12 0 0 1 12 12Zm56-12a12 12 0 1 0 12 12 12 12 0 0 0-12-12ZM60 116a12 12 0 1 0 12 12 12 12 0 0 0-12-12Z"
      />
    </svg>`,
  "hand-coins": (style) =>
    html`<svg class="${style}" aria-hidden="true" viewBox="0 0 256 256">
      <path
        d="M230 141a24 24 0 0 0-21-4l-42 9a28 28 0 0 0-27-34H90a32 32 0 0 0-23 9L45 144H16A16 16 0 0 0 0 160v40a16 16 0 0 0 16 16H120a8 8 0 0 0 2 0l64-16a7 7 0 0 0 1-1l39-16a25 25 0 0 0 4-42ZM16 160H40v40H16Zm203 8-38 16-62 16H56V155l23-22a16 16 0 0 1 11-5h50a12 12 0 0 1 0 24H112a8 8 0 0 0 0 16h32a8 8 0 0 0 2 0l67-16a9 9 0 0 1 6 16ZM164 96a36 36 0 0 0 6 0 36 36 0 1 0 28-47 36 36 0 1 0-34 47Zm60-12a20 20 0 1 1-20-20 20 20 0 0 1 20 20ZM164 40a20 20 0 0 1 19 15 36 36 0 0 0-15 25 20 20 0 0 1-4 0 20 20 0 0 1 0-40Z"
      />
    </svg>`,
  repeat: (style) =>
    html`<svg class="${style}" aria-hidden="true" viewBox="0 0 256 256">
      <path
        d="M24 128A72 72 0 0 1 96 56H205L194 46a8 8 0 0 1 12-12l24 24a8 8 0 0 1 0 12L206 94a8 8 0 0 1-12-12l11-10H96a56 56 0 0 0-56 56 8 8 0 0 1-16 0Zm200-8a8 8 0 0 0-8 8 56 56 0 0 1-56 56H51l11-10a8 8 0 0 0-12-12L26 186a8 8 0 0 0 0 12l24 24a8 8 0 0 0 12-12L51 200H160a72 72 0 0 0 72-72 8 8 0 0 0-8-8Z"
      />
    </svg>`,
  "share-fat": (style) =>
    html`<svg class="${style}" aria-hidden="true" viewBox="0 0 256 256">
      <path
        d="M238 106 158 26a8 8 0 0 0-14 6V72c-26 3-55 15-78 35-29 24-46 55-50 88a12 12 0 0 0 21 9c11-11 50-49 107-52v40a8 8 0 0 0 14 6l80-80a8 8 0 0 0 0-12Zm-78 67V144a8 8 0 0 0-8-8c-28 0-55 7-81 22a196 196 0 0 0-37 26c6-24 21-46 42-65 23-19 52-31 76-31a8 8 0 0 0 8-8V51l61 61Z"
      />
    </svg>`,
} satisfies Readonly<Record<string, Drawing>>;
