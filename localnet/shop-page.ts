/**
 * The shop as its customers see it: a button for bread, a printed code, and a way to sign in, all made by the library that the application
 * offers to other sites. `http://localhost:PORT/?app=HOST` names another application than the one that was started with the shop.
 */
export const shopPage = (
  app: string,
  address: (path: "shipping" | "paid" | "in") => string,
  receiver: string,
): string => `
<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <title>Slow bread</title>
  <script src="http://${app}/js/lib/external/index.min.js"></script>
  <h1>Slow bread</h1>
  <p id="buttons"></p>
  <p id="code"></p>
  <script type="module">
    // The library's links are those of real sites; this machine has no certificate
    const open = window.open.bind(window);
    window.open = (link, target) => open(link.replace("https:", "http:"), target);
    const corvella = new __CorvellaLib({ url: ${JSON.stringify(app)}, name: "Corvella" });
    const payment = {
      address: ${JSON.stringify(receiver)},
      items: [{ name: "Rye bread", value: 3, count: 2 }],
      store: { name: "Slow bread", site: location.origin },
      c_url: ${JSON.stringify(address("paid"))},
      payload: { order: new URLSearchParams(location.search).get("order") ?? String(Date.now()) },
    };
    const bread = corvella.payments({ payment });
    const guest = corvella.auth({ auth: { c_url: ${JSON.stringify(address("in"))} } });
    document.querySelector("#buttons").append(bread.makeButton(), " ", guest.makeButton());
    const picture = Object.assign(new Image(240, 240), { src: await bread.makeQR(), alt: bread.makeURL(true) });
    document.querySelector("#code").append(picture);
  </script>
</html>
`;
