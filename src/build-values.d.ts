/** What the build fills in, in the page, in plain files and in processes alike. */
declare const __VERSION__: string;
declare const __BUILD__: string;
