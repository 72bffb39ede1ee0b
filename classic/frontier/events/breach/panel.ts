// stand-in: breach defence

export const headings = () => ({});
