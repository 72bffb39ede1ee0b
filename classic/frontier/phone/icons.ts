/** Illustrated badges by icon key, drawn as markup; they stand in until the emblem picture has come. */
export const badges: Record<string, string> = {};
