/** Elements that react to a press. A tap into a text field or on the page's background doesn't count as an action. */
const pressable = 'a, button, select, [tabindex="0"], [type="checkbox"], [type="radio"]';

/**
 * Calls `act`, with the pressed element if there is one, when the user types, presses something or goes back, before
 * the page's own handlers run. Events within elements that match `aside` are ignored. Returns a function that stops
 * this.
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
