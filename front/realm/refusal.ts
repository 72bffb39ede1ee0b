/** Why an order is not carried out: one short sentence for the player. Everything it had changed is undone. */
export class Refusal extends Error {
  override name = 'Refusal';
}

export function refuse(text: string): never {
  throw new Refusal(text);
}

/** Refuses unless the condition holds. */
export function must(condition: unknown, text: string): asserts condition {
  if (!condition) throw new Refusal(text);
}
