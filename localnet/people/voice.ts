/** What somebody of the seeded world writes. Each language has a file of voices. */

/** What a reader says below a post, then perhaps its author's answer, then what others add. */
export type Remark = readonly [remark: string, ...answers: readonly string[]];

export interface Written {
  /** Videos and articles need one. */
  readonly title?: string;
  readonly text: string;
  /** Besides the voice's first tag. */
  readonly tags?: readonly string[];
  readonly pictures?: readonly string[];
  readonly link?: string;
  /** The picture that a video begins with. */
  readonly video?: string;
  /** Questions get answers to choose from. */
  readonly poll?: readonly string[];
  /** An article's paragraphs; one that begins with "# " is a heading. `text` is the first. */
  readonly article?: readonly string[];
  readonly remarks?: readonly Remark[];
}

/** A line of a diary; some make a reader say something. */
export type Line = string | readonly [line: string, ...remark: Remark];

/**
 * Small entries that a voice writes for years. Each takes one line of every list, so the lists have lengths without a
 * common divisor: that way no entry returns before all of them have been.
 */
export interface Diary {
  /** `{n}` is the entry's number. */
  readonly title: string;
  readonly lines: readonly (readonly Line[])[];
  /** Title of an article that collects some entries. */
  readonly collected: string;
}

export interface Voice {
  readonly name: string;
  readonly face: string;
  readonly about: string;
  readonly site: string;
  readonly tags: readonly string[];
  readonly pictures: readonly string[];
  /** Newest first. */
  readonly posts: readonly Written[];
  readonly diary: Diary;
  /** What readers may say below any post. */
  readonly remarks: readonly Remark[];
}

/** Everybody who writes in one language. */
export interface Tongue {
  readonly language: string;
  /** Between two lines of a diary. */
  readonly space: string;
  readonly voices: readonly Voice[];
  /** People who rather read: their names, and the little they write, made as diaries are. */
  readonly quiet: {
    readonly names: readonly string[];
    readonly about: readonly string[];
    readonly lines: readonly (readonly string[])[];
    readonly tags: readonly string[];
  };
  /** What people write above somebody else's post, and below anybody's. */
  readonly reposts: readonly string[];
  readonly remarks: readonly string[];
}
