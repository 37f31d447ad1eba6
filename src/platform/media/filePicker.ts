export interface FilePickerOptions {
  /** MIME types, such as "image/*". */
  accept: string;
  multiple?: boolean;
  /** Opens the back camera, if there is one. */
  fromCamera?: boolean;
}

/**
 * Opens the phone's file picker, which browsers allow only shortly after a tap. Resolves with an empty list when the
 * user cancels, or when the tap was too long ago.
 */
export function pickFiles({ accept, multiple, fromCamera }: FilePickerOptions): Promise<File[]> {
  // The browser would refuse silently, and the promise would never settle.
  if (navigator.userActivation?.isActive === false) return Promise.resolve([]);
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  input.multiple = multiple ?? false;
  if (fromCamera) input.capture = 'environment';
  // Safari drops an input that isn't in the document.
  input.hidden = true;
  document.body.append(input);
  return new Promise<File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  }).finally(() => input.remove());
}
