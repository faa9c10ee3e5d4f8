const names = new Map<string, string>();
let sheet: CSSStyleSheet | null = null;

/**
 * The name of a class with these rules, written into the page once. For small things that a list repeats by the
 * hundred: a style of their own would be parsed anew for each of them.
 */
export function pageClass(rules: string): string {
  let name = names.get(rules);
  if (!name) {
    name = `p${names.size}`;
    names.set(rules, name);
    sheet ??= document.head.appendChild(document.createElement('style')).sheet;
    sheet?.insertRule(`.${name}{${rules}}`);
  }
  return name;
}

/** A picture that did not come is asked for again only by a new rule. */
export function renewPictures() {
  const rules = [...(sheet?.cssRules ?? [])].map(({ cssText }) => cssText);
  for (const [place, rule] of rules.entries()) {
    if (!rule.includes('url(')) continue;
    sheet?.deleteRule(place);
    sheet?.insertRule(rule, place);
  }
}
