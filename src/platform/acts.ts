/** A tap into a text field, or beside everything, does nothing yet. */
const pressable = 'a, button, select, [tabindex="0"], [type="checkbox"], [type="radio"]';

/**
 * Calls `act` when the user has changed or pressed something, or gone back, before the page itself hears of it. What he
 * does in the elements of `aside` doesn't count. It hears what was pressed. Hands back how to stop it.
 */
export function onAct(act: (pressed?: Element) => void, aside: string): () => void {
  const listen = (event: Event): void => {
    const path = event.composedPath().filter(node => node instanceof Element);
    const within = (selector: string): Element | undefined => path.find(element => element.matches(selector));
    const isPress = event.type === 'click' || (event instanceof KeyboardEvent && event.key === 'Enter');
    const pressed = isPress ? within(pressable) : undefined;
    const counts = !!pressed || ['input', 'popstate'].includes(event.type);
    if (counts && !within(aside)) act(pressed);
  };
  const events = ['input', 'click', 'keydown', 'popstate'];
  for (const event of events) window.addEventListener(event, listen, true);
  return () => events.forEach(event => window.removeEventListener(event, listen, true));
}
