// Phones' shells may replace it; see src/base/page-file.ts
window.wFile = window.File;

// Before anything is drawn. The reader's own colours come first, so that a dark page never flashes white.
try {
  const theme = localStorage.getItem("usertheme");
  if (theme === "black" || theme === "gray") document.documentElement.setAttribute("theme", theme);
} catch {
  // Without storage the page is light
}

// The application needs a browser of 2022. In older ones nothing of it runs, and nobody would know why
if (!Array.prototype.findLast)
  addEventListener("DOMContentLoaded", () => {
    document.body.textContent = "This browser is too old for Corvella. Please open the page in a newer one.";
  });

// On a phone's line words come first, in a font that the device has
const { rtt = 0, saveData } = navigator.connection || {};
if (rtt < 150 && !saveData) document.getElementById("font").media = "all";
