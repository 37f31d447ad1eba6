import {
  create,
  type DescMessage,
  type DescMethod,
  type DescMethodUnary,
  type DescService,
  type MessageInitShape,
  type MessageShape,
} from '@bufbuild/protobuf';

/** Sends a request to the backend and resolves with its answer. */
export type UnaryCall<Options> = <Input extends DescMessage, Output extends DescMessage>(
  method: DescMethodUnary<Input, Output>,
  request: MessageShape<Input>,
  options?: Options,
) => Promise<MessageShape<Output>>;

/** The calls of a service: its method `GetClubInfo` is `callGetClubInfo(request)` here. */
export type ServiceClient<Service extends DescService, Options> = {
  [Name in keyof Service['method'] & string as `call${Capitalize<Name>}`]: (
    request?: MessageInitShape<Service['method'][Name]['input']>,
    options?: Options,
  ) => Promise<MessageShape<Service['method'][Name]['output']>>;
};

/**
 * The service is loaded with the first call. So a page can hold a client without loading the messages of a hundred
 * calls that it never makes.
 */
export function createServiceClient<Service extends DescService, Options>(
  loadService: () => Promise<Service>,
  call: UnaryCall<Options>,
): ServiceClient<Service, Options> {
  const callByName =
    (name: string) =>
    async (request: MessageInitShape<DescMessage> = {}, options?: Options) => {
      const service: DescService = await loadService();
      const method = service.methods.find((candidate) => `call${candidate.name}` === name);
      if (!isUnary(method)) throw new Error(`${service.typeName} has no ${name}`);
      return call(method, create(method.input, request), options);
    };
  return new Proxy({} as ServiceClient<Service, Options>, {
    // Other properties are undefined: a client with a `then` could not be returned from an async function.
    get: (_, name) =>
      typeof name === 'string' && name.startsWith('call') ? callByName(name) : undefined,
  });
}

function isUnary(method: DescMethod | undefined): method is DescMethodUnary {
  return method?.methodKind === 'unary';
}
