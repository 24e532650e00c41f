/** A tap into a text field, or beside everything, does nothing yet. */
const pressable = 'a, button, select, [tabindex="0"], [type="checkbox"], [type="radio"]';

/**
 * Calls `act` when the user has changed or pressed something, or gone back, before the page itself hears of it. What he
 * does in the elements of `aside` doesn't count. Hands back how to stop it.
 */
export function onAct(act: () => void, aside: string): () => void {
  const listen = (event: Event): void => {
    const path = event.composedPath().filter(node => node instanceof Element);
    const isIn = (selector: string): boolean => path.some(element => element.matches(selector));
    const isPress = event.type === 'click' || (event instanceof KeyboardEvent && event.key === 'Enter');
    const counts = isPress ? isIn(pressable) : event.type !== 'keydown';
    if (counts && !isIn(aside)) act();
  };
  const events = ['input', 'click', 'keydown', 'popstate'];
  for (const event of events) window.addEventListener(event, listen, true);
  return () => events.forEach(event => window.removeEventListener(event, listen, true));
}
