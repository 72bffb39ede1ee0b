/** What an ally's city gets from a guest. */
export const GIFT = { food: 50, metal: 50 };
