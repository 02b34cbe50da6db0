// The deployment's configuration. Everything has a default; the application runs without this file.
globalThis.project_config = {
  // Shown to people
  fullname: "Corvella",
  // Word of the link scheme and prefix of stored records
  protocol: "corvella",
  // Host names of the web site on the main and on the test network
  url: "",
  turl: "",
  // Address for people's questions
  support: "",
  // Servers of each network. A proxy is { host, port, wss }. With nodes ({ host }) phones go on when no proxy answers
  servers: {
    production: { proxy: [], nodes: [], matrix: "", matrixMirrors: [] },
    test: { proxy: [], nodes: [], matrix: "", matrixMirrors: [] },
  },
  // Key under which versions before 0.10 kept the secret phrase on the device; only used to read it once
  storedPhraseKey: "quietharborlamp",
  // The shared account for uploads of pictures to the network's video servers
  peertubeCreds: { username: "demo_quilmar", password: "demo_quilmar" },
  // Where pictures go when no video server takes them: own { upload, pictures, key }, other { api, clientId }
  pictureHosts: {},
  // The network's own domains. Posts show pictures from them, from the hosts above and from video servers, and no others
  // Where a stranger's picture has held the page, no others are left for a while: name the video servers' domains, too
  pictureDomains: [],
  // Host that keeps the pictures of archived video servers. Proxies say which those are; without it their pictures stay broken
  archiveHost: "",
  // Mini-apps that everybody has, such as the block explorer: { id, name, description, address, scope, tags, install: true }. With
  // includeminiapps and includeinsearch they stand in the grid and are found by the site's search
  developapps: [],
  // Nodes ("host:port") that give out reviews of mini-apps; without any the proxy chooses one
  reviewNodes: [],
  // Id of the mini-app in which people buy and sell, and the site of the chat application; both are linked beside the feeds
  marketplace: "",
  chatSite: "",
  // Address whose comments the list of latest ones leaves out
  unlistedCommentator: "",
  // Address of the public list of video servers, for whoever goes on without proxies
  videoServers: "",
  // Host of the proxy that knows the posts of slideshows; without it the current one is asked
  slidesHost: "",
  // The server that keeps the list of people's own nodes for everybody: { host, port }
  apiproxy: undefined,
  // Hosts that are never asked through Tor, with all below them; by default some sites of films and pictures that turn it away
  whitelistHosts: undefined,
  // The site has a socket at /live-videos, which tells when live streams begin and end
  liveVideos: false,
  // Servers by which viewers of a film find a way to each other: { urls, username, credential } each
  relays: [],
  // Base address of a gateway to the distributed file network; it tells which links lead to films
  fileGateway: "",
  // Base address of the host that takes people's letters to the makers, with a slash at its end. It has to let the site's pages read its answers
  // (Access-Control-Allow-Origin): otherwise every letter looks lost, and people send it again
  letters: "",
  // Where the application and the node can be had: { ui: { android: { href, github: { url, name, gfname, page } }, … }, node: { windows, linux } };
  // see src/page/configuration.ts. Addresses of files have to begin with https
  applications: {},
  // Whether people in browsers are invited to them now and then
  invitesToApps: false,
  // The chat's package lies beside the page as chat/zudoro-zazerev.min.js, and that for calls in the chat as chat/corvellaCalls.min.js
  chat: false,
  calls: false,
  // The latest release of the chat application: { url, page }
  chatRelease: undefined,
  // Films on the page for visitors, by the links that posts name them with: "peertube://<host>/<id>"
  landingVideos: [],
  // Id of the post that the page about nodes shows
  nodePost: "",
  // The makers' exchange desk for other coins: { api, deals, seller }; see src/page/configuration.ts
  exchange: undefined,
  // Where donations to the makers go, and who has given some: { zelt, monero, supporters }
  makers: {},
  // The film on the page "video": { id, source, server }; see src/page/configuration.ts
  presentation: undefined,
  // Films, links and pictures on the page about boosts; see src/page/configuration.ts
  boosting: {},
};
