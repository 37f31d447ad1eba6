import { buffer } from 'node:stream/consumers';
import sharp from 'sharp';
import { jsonReply, type Reply } from '../reply.ts';

/** What the asset host answers for a picture that is asked for with this process. */
export const averageHueProcess = 'image/average-hue';

/** The colour of a picture as a whole, in the asset host's own form. */
export async function measureAverageHue({ status, body = '' }: Reply): Promise<Reply> {
  if (status !== 200) return { status };
  const file =
    typeof body === 'string' || body instanceof Uint8Array ? Buffer.from(body) : await buffer(body);
  const pixel = await sharp(file).resize(1, 1, { fit: 'fill' }).flatten().raw().toBuffer();
  return jsonReply(200, { RGB: `0x${pixel.subarray(0, 3).toString('hex')}` });
}
