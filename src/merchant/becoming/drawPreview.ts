import { drawJpeg } from '#/platform/media/pictures';

const previewWidth = 480;

/** A small copy as a `data:` URL, so that it can be stored in the draft. */
export async function drawPreview(file: File): Promise<string> {
  const picture = await createImageBitmap(file, { resizeWidth: previewWidth });
  const jpeg = await drawJpeg(picture, picture);
  picture.close();
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(jpeg);
  });
}
