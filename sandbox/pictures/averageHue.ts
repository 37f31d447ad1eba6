import { buffer } from 'node:stream/consumers';
import sharp from 'sharp';
import { jsonReply, type Reply } from '../reply.ts';

/** The name of this process in the URL of a picture. */
export const averageHueProcess = 'image/average-hue';

/** Returns the average colour of a picture in the format of the asset host. */
export async function measureAverageHue({ status, body = '' }: Reply): Promise<Reply> {
  if (status !== 200) return { status };
  const file =
    typeof body === 'string' || body instanceof Uint8Array ? Buffer.from(body) : await buffer(body);
  const pixel = await sharp(file).resize(1, 1, { fit: 'fill' }).flatten().raw().toBuffer();
  return jsonReply(200, { RGB: `0x${pixel.subarray(0, 3).toString('hex')}` });
}
