import { drawJpeg } from '#/platform/media/pictures';

const previewWidth = 480;

/** A small copy as a `data:` address: sharp in a tile of the form, and kept with its texts. */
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
