// Before anything is drawn. The reader's own colours come first, so that a dark page never flashes white.
try {
  const theme = localStorage.getItem("usertheme");
  if (theme === "black" || theme === "gray") document.documentElement.setAttribute("theme", theme);
} catch {
  // Without storage the page is light
}

// On a phone's line words come first, in a font that the device has
const { rtt = 0, saveData } = navigator.connection ?? {};
if (rtt < 150 && !saveData) document.getElementById("font").media = "all";
