/** Installing on Android is the wrapper application's business; nothing to do here. */
export {};
