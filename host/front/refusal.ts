/** What a page is told when a request does not pass: one short French sentence, and the status that goes with it. */
export class Refusal extends Error {
  constructor(
    text: string,
    readonly status = 400,
  ) {
    super(text);
  }
}

export const UNSAVED = 'Le serveur ne peut rien enregistrer en ce moment. Rien n’a changé.';
