const STATES = {
  ':hover': '.is-hover',
  ':active': '.is-active',
  ':focus-visible': '.is-focus',
  ':focus-within': ':is(.is-focused, .is-focused *)',
};

/** Copies the styles of each state (hover, pressed, focus) to a class, so that the page can show all states permanently. */
export function showStates(): void {
  for (const sheet of document.styleSheets) copyStates(sheet);
}

function copyStates(list: CSSStyleSheet | CSSGroupingRule) {
  for (const rule of [...list.cssRules]) {
    if (rule instanceof CSSMediaRule) copyStates(rule);
    if (!(rule instanceof CSSStyleRule)) continue;
    const copied = Object.entries(STATES).reduce(
      (text, [state, name]) => text.replaceAll(state, name),
      rule.cssText,
    );
    if (copied !== rule.cssText) list.insertRule(copied, [...list.cssRules].indexOf(rule) + 1);
  }
}
