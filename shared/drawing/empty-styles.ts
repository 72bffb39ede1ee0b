/**
 * In a café that wants a sign-in first, every address brings its own page, and one that comes in place of a style sheet
 * counts as loaded, only without a rule. Whoever asked for the sheet hears that it has failed, and asks again.
 */
export function heedEmptyStyles(): void {
  const isEmpty = (target: EventTarget | null): target is HTMLLinkElement =>
    target instanceof HTMLLinkElement && target.rel === 'stylesheet' && !target.sheet?.cssRules.length;
  document.addEventListener(
    'load',
    (event) => {
      if (!isEmpty(event.target)) return;
      event.stopImmediatePropagation();
      event.target.dispatchEvent(new Event('error'));
    },
    true,
  );
}
