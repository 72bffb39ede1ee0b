/** Ends a command that was asked for something that it doesn't have. */
export function demandKnown(words, names, fits = (name, word) => name.includes(word)) {
  const unknown = words.filter((word) => !names.some((name) => fits(name, word)));
  if (!unknown.length) return;
  console.error(`Nothing here is called ${unknown.join(', ')}. There are: ${names.join(', ')}`);
  process.exit(1);
}
