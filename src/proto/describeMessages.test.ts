/*
 * Checks `describeFile` against the descriptions that the protobuf library builds from the same
 * files. Each file is turned into a compact table by `tabulate`, described again, and both
 * descriptions are reduced to plain outlines that can be compared. The outlines hold names instead
 * of linked objects, since messages, fields and files refer to each other.
 */
import type { DescEnum, DescField, DescFile, DescMessage } from '@bufbuild/protobuf';
import { toBinary } from '@bufbuild/protobuf';
import { base64Encode } from '@bufbuild/protobuf/wire';
import {
  FileDescriptorProtoSchema,
  file_google_protobuf_duration,
  file_google_protobuf_empty,
  file_google_protobuf_timestamp,
  file_google_protobuf_wrappers,
} from '@bufbuild/protobuf/wkt';
import { expect, test } from 'vitest';
import { tabulate } from '../../scripts/messageTables';
import { describeFile } from './describeMessages';

const modules = Object.values(
  import.meta.glob<Record<string, { kind?: string }>>('./gen/**/*_pb.ts', { eager: true }),
);
/**
 * The glob finds only the generated modules, so the library's own files are added by hand.
 */
const files = [
  file_google_protobuf_duration,
  file_google_protobuf_empty,
  file_google_protobuf_timestamp,
  file_google_protobuf_wrappers,
  ...modules.flatMap(Object.values).filter((value) => value?.kind === 'file'),
] as DescFile[];

/**
 * Puts each message before its nested ones, so both sides list them in the same order.
 */
const listMessages = ({ messages }: Pick<DescFile, 'messages'>): DescMessage[] =>
  messages.flatMap((message) => [message, ...listMessages({ messages: message.nestedMessages })]);

/**
 * Value names are left out, because a table row keeps only the numbers.
 */
const outlineEnum = ({ typeName, open, values, value }: DescEnum) => ({
  typeName,
  open,
  numbers: values.map(({ number }) => number),
  known: Object.keys(value),
});

/**
 * `outlineField` turns every falsy value into 0, so a property that is false on one side and
 * missing on the other counts as equal.
 */
const facts = [
  ...['number', 'localName', 'fieldKind', 'listKind', 'mapKind', 'mapKey', 'scalar'],
  ...['presence', 'packed', 'longAsString', 'delimitedEncoding', 'utf8Validation'],
];

/** The properties of a field that are used to create, read and write a message. */
const outlineField = (field: DescField) => ({
  facts: facts.map((name) => (field as unknown as Record<string, unknown>)[name] || 0),
  message: field.message?.typeName,
  enum: field.enum?.typeName,
  oneof: field.oneof?.localName,
  parent: field.parent.typeName,
  initial: 'getDefaultValue' in field && field.getDefaultValue?.(),
});

/**
 * The fields are sorted because `LazyMessage` puts all fields of a `oneof` where its first one
 * stands. The members keep their order, which is therefore compared too.
 */
const outlineMessage = (message: DescMessage) => ({
  typeName: message.typeName,
  isProto3: message.file.edition === 999,
  fields: message.fields.toSorted((one, other) => one.number - other.number).map(outlineField),
  members: message.members.map(({ localName }) => localName),
  oneofs: message.oneofs.map(({ localName }) => localName),
  enums: message.nestedEnums.map(outlineEnum),
});

const outline = (file: Pick<DescFile, 'messages' | 'enums' | 'services'>) => ({
  messages: listMessages(file).map(outlineMessage),
  enums: file.enums.map(outlineEnum),
  services: file.services.map(({ typeName, methods, method }) => ({
    typeName,
    names: Object.keys(method),
    methods: methods.map((one) => [one.name, one.input.typeName, one.output.typeName]),
  })),
});

test('the compact tables give the same descriptions as the library', () => {
  const byName = new Map(files.map((file) => [file.name, file]));
  const seen = new Set<DescFile>();
  const visit = (file: DescFile) => {
    if (seen.has(file)) return;
    seen.add(file);
    // Dependencies go first: `describeFile` registers messages and enums in maps shared by all
    // files, and a service looks up its inputs and outputs at once. A type described too late
    // would stay undefined.
    for (const needed of file.dependencies) visit(byName.get(needed.name) ?? needed);
    const description = base64Encode(toBinary(FileDescriptorProtoSchema, file.proto));
    const described = describeFile(tabulate(description)) as unknown as DescFile;
    // Reading the outline also makes each `LazyMessage` parse its fields, while all types it needs
    // are registered.
    expect(outline(described), file.name).toEqual(outline(file));
  };
  files.forEach(visit);
  // Without this, a glob that matches nothing would let the test pass with the library's files
  // alone.
  expect(seen.size).toBeGreaterThan(30);
});
