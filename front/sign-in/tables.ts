/** Characters of a password. */
export const PASSWORD = { least: 10, most: 128 };
