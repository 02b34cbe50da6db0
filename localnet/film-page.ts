/**
 * `embedVideo.php` of the network's site, which codes and copied links of films name. The site has a page of its own there, outside the application;
 * this one plays the film, so that those codes can be tried.
 */
export const filmPage = `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <title>Film</title>
  <style>
    body { margin: 0; background: #000; color: #fff; font: 1rem sans-serif }
    /* Its picture fills the frame; the film itself is seen whole */
    video { display: block; width: 100%; height: 100vh; object-fit: cover }
    video.begun { object-fit: contain }
  </style>
  <video controls playsinline></video>
  <script type="module">
    const query = new URLSearchParams(location.search);
    try {
      const answer = await fetch(location.protocol + "//" + query.get("host") + "/api/v1/videos/" + encodeURIComponent(query.get("id")));
      const { name, previewPath, streamingPlaylists: [{ files }] } = await answer.json();
      document.title = name;
      const [sharpest] = files.sort((one, other) => other.resolution.id - one.resolution.id);
      const poster = location.protocol + "//" + query.get("host") + previewPath;
      const onplay = ({ target }) => target.classList.add("begun");
      Object.assign(document.querySelector("video"), { src: sharpest.fileDownloadUrl, poster, onplay });
    } catch {
      document.body.textContent = "This film can't be found.";
    }
  </script>
</html>
`;
