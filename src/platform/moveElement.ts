/** Moves an element without restarting the animations in it, where the browser can do that. */
export function moveElement(element: Element, parent: Element): void {
  const keepsState = 'moveBefore' in parent && element.isConnected && parent.isConnected;
  if (keepsState) parent.moveBefore(element, null);
  else parent.append(element);
}
