/*
 * Answers requests for the insurer's documents. Names in the folder "policies" are looked up in
 * the database and the PDF is written anew for each request, while other folders are served from
 * disk. Both ways end in the same "not found" reply.
 */
import type { IncomingMessage } from 'node:http';
import { join } from 'node:path';
import { notFound, type Reply } from '../reply.ts';
import { WebFiles } from '../webFiles.ts';
import type { WorldDatabase } from '../world/index.ts';
import { writePolicy } from './policy.ts';

const files = new WebFiles(join(import.meta.dirname, 'files'), {});

/** Serves the insurer's public files, and policies to everybody who knows their URL. */
export async function answerStatic(
  request: IncomingMessage,
  folder: string,
  name: string,
  database: WorldDatabase,
): Promise<Reply> {
  if (folder !== 'policies') {
    return (await files.send(`/${folder}/${name}`, request.headers)) ?? notFound();
  }
  // The name in the URL is the policy's fileKey plus ".pdf", not the policy number that people
  // see.
  const policy = database.policies.find(({ fileKey }) => name === `${fileKey}.pdf`);
  return policy
    ? {
        status: 200,
        headers: { 'Content-Type': 'application/pdf', 'Cache-Control': 'private, no-store' },
        body: writePolicy(policy, database),
      }
    : notFound();
}
