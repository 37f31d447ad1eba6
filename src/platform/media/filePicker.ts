export interface FilePickerOptions {
  /** MIME types, such as "image/*". */
  accept: string;
  multiple?: boolean;
  /** Opens the back camera where the phone has one. */
  fromCamera?: boolean;
}

/**
 * Opens the phone's own picker, which browsers allow only shortly after a tap. Resolves with nothing
 * when the person leaves it, and when the tap was too long ago.
 */
export function pickFiles({ accept, multiple, fromCamera }: FilePickerOptions): Promise<File[]> {
  // The browser would refuse without an answer.
  if (navigator.userActivation?.isActive === false) return Promise.resolve([]);
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  input.multiple = multiple ?? false;
  if (fromCamera) input.capture = 'environment';
  // Safari forgets an input that is in no document.
  input.hidden = true;
  document.body.append(input);
  return new Promise<File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  }).finally(() => input.remove());
}
