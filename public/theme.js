// Before anything is drawn: the reader's own colours, so that a dark page never flashes white.
try {
  const theme = localStorage.getItem("usertheme");
  if (theme === "black" || theme === "gray") document.documentElement.setAttribute("theme", theme);
} catch {
  // Without storage the page is light
}
