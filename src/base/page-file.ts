/**
 * What files are made with. Some phones' shells put a constructor of their own in the place of the page's, so the page's first script
 * keeps that one (`public/theme.js`).
 */
export const PageFile = (globalThis as { readonly wFile?: typeof File }).wFile ?? File;
