/**
 * Changes what a film on the network's video servers is called, its words and its tags. Settles with true when its
 * server has taken them:
 *
 *     if (await nav.api.ask("editVideoDescription", { link })) this.#show();
 */
declare module "../../frame/load-record" {
  interface ScreenData {
    editVideoDescription: FilmEditorOptions;
  }
  interface ScreenAnswers {
    editVideoDescription: true;
  }
}

export interface FilmEditorOptions {
  readonly link: string;
  /** Called when the film's server has taken the new words, also after the window was closed. */
  readonly taken?: () => void;
}
