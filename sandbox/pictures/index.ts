import type { Reply } from '../reply.ts';

export function drawPicture(_kind: string, _file: string, _width: number): Reply | undefined {
  return undefined;
}
