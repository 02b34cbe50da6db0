/** Links that a mini-app can open. */
export const texts = () => ({
  reportminiapp: "Report",
  askdefaultapplink: (app: string) => `Should I open this link in the ${app} mini-app?`,
  // Two strings are needed, so they come as named fields and can't be swapped by mistake. The
  // English test passes a plain string, whose missing fields simply read as undefined.
  nomoreaskdefaultapplink: (app: { scope: string; name: string }) =>
    `Always open ${app.scope} links in the ${app.name} mini app`,
  // Takes the bare name, unlike the entry above, which takes a record.
  redirectminiappsuccess: (app: string) => `Link opened in ${app} mini-app`,
});

/**
 * Function entries keep their parameter types in English, so a caller that passes a bare name
 * where the record is needed doesn't compile.
 */
declare module "../../texts" {
  interface English extends ReturnType<typeof texts> {}
}
