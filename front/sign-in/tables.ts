/** Characters of a password. */
export const PASSWORD = { least: 10, most: 128 };

/** What a page hears whose browser has let in somebody else since. */
export const OTHER_PLAYER = 'Dans ce navigateur, quelqu’un d’autre joue maintenant. Rien n’a été envoyé.';
