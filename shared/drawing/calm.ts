const device = typeof matchMedia === 'function' ? matchMedia('(prefers-reduced-motion: reduce)') : null;

/** Whether the player or the device wants calm pictures. Ask in each frame: it may change while one looks. */
export const isCalm = (): boolean => !!device?.matches || document.documentElement.classList.contains('calm');
