/** What a page is told when a request does not pass: one short French sentence, and the status that goes with it. */
export class Refusal extends Error {
  constructor(
    text: string,
    readonly status = 400,
  ) {
    super(text);
  }
}
