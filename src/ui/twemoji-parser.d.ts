declare module "@twemoji/parser" {
  export function parse(
    text: string,
    options: { readonly buildUrl: (code: string) => string },
  ): { readonly text: string; readonly url: string; readonly indices: readonly [start: number, end: number] }[];
}
