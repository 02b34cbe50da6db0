/** The page of a mini-app without files of its own: its picture, its name and what it says of itself. Enough to be installed and opened. */
export const leaflet = (name: string, about: string): string => `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, initial-scale=1" />
  <title>${name}</title>
  <style>
    body { display: grid; align-items: end; margin: 0; min-height: 100vh; font: 1.25rem/1.4 system-ui, sans-serif; color: #fff; background: url("/b_icon.png") center / cover }
    main { padding: 4rem 1.5rem 2rem; background: linear-gradient(transparent, rgb(0 0 0 / 70%)) }
    h1, p { max-width: 40rem; margin: 0.25rem auto }
  </style>
  <main><h1>${name}</h1><p>${about}</p></main>
  <script type="module">parent.postMessage({ event: "loaded" }, "*")</script>
</html>
`;
