const STATES = {
  ':hover': '.is-hover',
  ':active': '.is-active',
  ':focus-visible': '.is-focus',
  ':focus-within': ':is(.is-focused, .is-focused *)',
};

/** Copies every style for a state (hover, press, focus) to a class, so that the page can show it standing still. */
export function showStates(): void {
  for (const sheet of document.styleSheets) {
    for (const rule of [...sheet.cssRules]) {
      const standing = Object.entries(STATES).reduce(
        (text, [state, name]) => text.replaceAll(state, name),
        rule.cssText,
      );
      if (standing !== rule.cssText) sheet.insertRule(standing, [...sheet.cssRules].indexOf(rule) + 1);
    }
  }
}
