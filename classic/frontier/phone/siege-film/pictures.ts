// stand-in: siege theatre

/** Loads the pictures of a siege against this alliance. */
export function prepareSiege(_alliance: string | null): void {}
