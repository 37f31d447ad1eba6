/*
 * Connects RPC paths with the functions that answer them, and translates between binary Protobuf
 * and messages. `implement` checks functions against their service, and `collectEndpoints` merges
 * them into one map from path to endpoint. `answerCall` then finds the endpoint, decodes and
 * checks the request, runs the function and encodes its response. Methods without a function stay
 * in the map, so they are answered with 501 and unknown paths with 404.
 */
import {
  create,
  type DescMethod,
  type DescService,
  fromBinary,
  type MessageInitShape,
  type MessageShape,
  toBinary,
} from '@bufbuild/protobuf';
import { ApiError, type Call } from './call.ts';
import { refuseImpossibleNumbers } from './rules/numbers.ts';

type Answer<Output> = Output | Promise<Output>;

/** The implemented methods of a service, each a function from request to response. */
export type Methods<Service extends DescService> = {
  [Name in keyof Service['method']]?: (
    request: MessageShape<Service['method'][Name]['input']>,
    call: Call,
  ) => Answer<MessageInitShape<Service['method'][Name]['output']>>;
};

export interface ServiceMethods {
  service: DescService;
  /**
   * A request of type `never` lets functions for different messages share one record; callers have
   * to cast.
   */
  methods: Record<string, ((request: never, call: Call) => unknown) | undefined>;
}

/**
 * `NoInfer` takes the type from `service` alone, so `methods` is checked against it and can't
 * influence it.
 */
export function implement<Service extends DescService>(
  service: Service,
  methods: NoInfer<Methods<Service>>,
): ServiceMethods {
  return { service, methods };
}

interface Endpoint {
  descriptor: DescMethod;
  answer?: (request: never, call: Call) => unknown;
}

export type Endpoints = ReadonlyMap<string, Endpoint>;

/** Several files may implement parts of one service. */
export function collectEndpoints(
  services: readonly DescService[],
  implementations: readonly ServiceMethods[],
): Endpoints {
  const endpoints = new Map<string, Endpoint>();
  for (const service of services) {
    for (const descriptor of service.methods) {
      // Services are compared by identity. `flatMap` drops the empty list of an implementation
      // that lacks the method.
      const answers = implementations
        .filter((implementation) => implementation.service === service)
        .flatMap(({ methods }) => methods[descriptor.localName] ?? []);
      if (answers.length > 1) throw new Error(`${descriptor.name} is written twice`);
      endpoints.set(`${service.typeName}/${descriptor.name}`, { descriptor, answer: answers[0] });
    }
  }
  return endpoints;
}

export async function answerCall(
  endpoints: Endpoints,
  path: string,
  body: Uint8Array,
  call: Call,
): Promise<Uint8Array> {
  const endpoint = endpoints.get(path);
  if (!endpoint) throw new ApiError(404, 'UNKNOWN_METHOD', `没有 ${path} 这个接口`);
  const { descriptor, answer } = endpoint;
  if (!answer) {
    const name = `${descriptor.parent.name}.${descriptor.name}`;
    throw new ApiError(501, 'NOT_IMPLEMENTED', `沙盒里还没有 ${name} 这个接口`);
  }
  const request = readRequest(descriptor, body);
  // Runs before the function, which therefore gets only requests that passed this check.
  refuseImpossibleNumbers(request);
  const response = await answer(request as never, call);
  return toBinary(
    descriptor.output,
    create(descriptor.output, response as Record<string, unknown>),
  );
}

function readRequest(descriptor: DescMethod, body: Uint8Array) {
  try {
    return fromBinary(descriptor.input, body);
  } catch {
    throw new ApiError(400, 'BAD_REQUEST', '请求内容无法读取');
  }
}
