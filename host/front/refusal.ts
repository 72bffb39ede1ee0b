/** What a page is told when a request does not pass: one short French sentence, and the status that goes with it. */
export class Refusal extends Error {
  constructor(
    text: string,
    readonly status = 400,
  ) {
    super(text);
  }
}

/** Refuses everybody behind one address. The operator hears which limit it was: a school may stand there. */
export class TooMany extends Refusal {
  constructor(
    text: string,
    readonly limit: string,
    status = 429,
  ) {
    super(text, status);
  }
}

export const UNSAVED = 'Le serveur ne peut rien enregistrer en ce moment. Rien n’a changé.';
