import type { DescEnum, DescField, DescService } from '@bufbuild/protobuf';

/**
 * The compact form of a `.proto` file in the built app, written by `scripts/messageTables.ts`. The library would parse
 * the whole description at once: the app has hundreds of messages, and a page needs a few.
 */
export interface MessageTable {
  package: string;
  edition: number;
  messages: MessageRow[];
  enums: EnumRow[];
  services: ServiceRow[];
}

export type MessageRow = [name: string, fields: string, messages: MessageRow[], enums: EnumRow[]];
export type EnumRow = [name: string, isOpen: boolean, numbers: number[]];
export type ServiceRow = [name: string, methods: [name: string, input: string, output: string][]];

interface Oneof {
  kind: 'oneof';
  parent: LazyMessage;
  localName: string;
  fields: DescField[];
}

const presence = { explicit: 1, implicit: 2 };
const proto3 = 999;
/** The numbers of the types text and bytes, which can't be packed in a list. */
const unpackedScalars = ['9', '12'];

const messages = new Map<string, LazyMessage>();
const enums = new Map<string, DescEnum>();

export function describeFile(table: MessageTable) {
  return {
    messages: table.messages.map((row) => describeMessage(table.package, row, table)),
    enums: table.enums.map((row) => describeEnum(table.package, row)),
    services: table.services.map((row) => describeService(table.package, row)),
  };
}

function describeMessage(parent: string, row: MessageRow, table: MessageTable): LazyMessage {
  const [name, fields, nestedMessages, nestedEnums] = row;
  const typeName = `${parent}.${name}`;
  const message = new LazyMessage(
    typeName,
    table,
    fields,
    nestedMessages.map((nested) => describeMessage(typeName, nested, table)),
    nestedEnums.map((nested) => describeEnum(typeName, nested)),
  );
  messages.set(typeName, message);
  return message;
}

function describeEnum(parent: string, [name, open, numbers]: EnumRow): DescEnum {
  const typeName = `${parent}.${name}`;
  const values = numbers.map((number) => ({ number }));
  const value = Object.fromEntries(values.map((one) => [one.number, one]));
  const description = { kind: 'enum', typeName, open, values, value } as unknown as DescEnum;
  enums.set(typeName, description);
  return description;
}

function describeService(parent: string, [name, rows]: ServiceRow): DescService {
  const service = { kind: 'service', name, typeName: `${parent}.${name}` };
  const methods = rows.map(([method, input, output]) => ({
    kind: 'rpc',
    name: method,
    localName: method[0]?.toLowerCase() + method.slice(1),
    methodKind: 'unary',
    parent: service,
    input: messages.get(findTypeName(input, parent)),
    output: messages.get(findTypeName(output, parent)),
  }));
  const method = Object.fromEntries(methods.map((one) => [one.localName, one]));
  return Object.assign(service, { methods, method }) as unknown as DescService;
}

/** Parses its fields at first use. */
class LazyMessage {
  readonly kind = 'message';
  private members_?: (DescField | Oneof)[];

  constructor(
    readonly typeName: string,
    readonly file: MessageTable,
    private readonly fieldTexts: string,
    readonly nestedMessages: LazyMessage[],
    readonly nestedEnums: DescEnum[],
  ) {}

  /** The fields, with a `oneof` in place of its fields. */
  get members() {
    this.members_ ??= readMembers(this.fieldTexts, this);
    return this.members_;
  }

  get fields(): DescField[] {
    return this.members.flatMap((member) => (member.kind === 'oneof' ? member.fields : member));
  }

  get oneofs() {
    return this.members.filter((member) => member.kind === 'oneof');
  }

  toString() {
    return `message ${this.typeName}`;
  }
}

function readMembers(texts: string, parent: LazyMessage): (DescField | Oneof)[] {
  const members = new Map<string, DescField | Oneof>();
  for (const text of texts ? texts.split(',') : []) {
    const [shape = '', choice] = text.split('/');
    const field = readField(shape, parent);
    if (!choice) {
      members.set(field.localName, field);
      continue;
    }
    const oneof = (members.get(choice) ?? {
      kind: 'oneof',
      parent,
      localName: choice,
      fields: [],
    }) as Oneof;
    oneof.fields.push(Object.assign(field, { oneof, presence: presence.explicit }));
    members.set(choice, oneof);
  }
  return [...members.values()];
}

/**
 * "3 nickname 9" is a text with the number 3. The shape is the number of a scalar type, or `m` or `e` with the name of
 * a message or an enum. `*` before it makes a list, `{9}` a map with texts as keys, and `'` after it keeps long numbers
 * as text.
 */
const fieldPattern = /^(\d+) (\w+) (?:(\*)|\{(\d+)\})?(?:(\d+)('?)|([me])([\w.]+))$/;

function readField(text: string, parent: LazyMessage): DescField {
  const [, number, localName, list, mapKey, scalar, long, letter, type = ''] =
    fieldPattern.exec(text) ?? [];
  const kind = scalar ? 'scalar' : letter === 'm' ? 'message' : 'enum';
  const typeName = findTypeName(type, parent.file.package);
  const isAlwaysThere = list || mapKey || (kind !== 'message' && parent.file.edition === proto3);
  const field = {
    kind: 'field',
    name: localName,
    localName,
    number: Number(number),
    parent,
    fieldKind: list ? 'list' : mapKey ? 'map' : kind,
    listKind: list && kind,
    mapKind: mapKey && kind,
    mapKey: mapKey && Number(mapKey),
    scalar: scalar && Number(scalar),
    message: letter === 'm' ? messages.get(typeName) : undefined,
    enum: letter === 'e' ? enums.get(typeName) : undefined,
    longAsString: Boolean(long),
    presence: isAlwaysThere ? presence.implicit : presence.explicit,
    packed: list && kind !== 'message' && !unpackedScalars.includes(scalar ?? ''),
    utf8Validation: true,
    delimitedEncoding: false,
    getDefaultValue: () => undefined,
    toString: () => `field ${parent.typeName}.${localName}`,
  };
  return field as unknown as DescField;
}

/** Types of the same package are named without it. All other names begin with a dot. */
const findTypeName = (name: string, ownPackage: string) =>
  name.startsWith('.') ? name.slice(1) : `${ownPackage}.${name}`;
