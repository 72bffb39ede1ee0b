// stand-in: alliance cup

export const headings = () => ({});
