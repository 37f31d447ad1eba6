/*
 * Tests, with a fake `call` that records the method and its options, that the client finds the
 * right method of the service and loads the service no earlier than needed.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it, vi } from 'vitest';
import { createServiceClient, type UnaryCall } from './createServiceClient';
import { GetClubInfoRequestSchema, GetClubInfoResponseSchema } from './gen/peltra/club_pb';

const loadPeltraService = vi.fn(() =>
  import('./gen/peltra/peltra_pb').then((module) => module.PeltraService),
);

it('calls the method of the same name and loads the service only then', async () => {
  const paths: string[] = [];
  const call: UnaryCall<{ timeout: number }> = async (method, _request, options) => {
    paths.push(`${method.parent.typeName}/${method.name} ${options?.timeout}`);
    return create(method.output);
  };
  // Passing the client through a promise checks its `then`: if the proxy returned a function for
  // it, this `await` would never settle.
  const client = await Promise.resolve(createServiceClient(loadPeltraService, call));
  expect(loadPeltraService).not.toHaveBeenCalled();

  const request = create(GetClubInfoRequestSchema, { clubId: 'c1' });
  const response = await client.callGetClubInfo(request, { timeout: 3000 });

  expect(paths).toEqual(['ov.peltra.v1.PeltraService/GetClubInfo 3000']);
  expect(response).toEqual(create(GetClubInfoResponseSchema));
});
