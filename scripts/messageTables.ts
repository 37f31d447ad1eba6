/*
 * Shrinks the generated protobuf code at build time. The plugin finds the encoded file description
 * in a generated module, tabulate decodes it, and the functions below it turn messages, fields and
 * enums into nested arrays and short strings. The result takes the place of the encoded text, as
 * the argument of describeFile. Both sides must agree on this notation, so a change here needs one
 * in describeMessages.ts, too.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { protoCamelCase, safeObjectProperty } from '@bufbuild/protobuf/reflect';
import { base64Decode } from '@bufbuild/protobuf/wire';
import {
  type DescriptorProto,
  type EnumDescriptorProto,
  FeatureSet_EnumType,
  type FieldDescriptorProto,
  FieldDescriptorProto_Label,
  FieldDescriptorProto_Type,
  FieldOptions_JSType,
  type FileDescriptorProto,
  FileDescriptorProtoSchema,
} from '@bufbuild/protobuf/wkt';
import type { Plugin } from 'vite';
import type { EnumRow, MessageRow, MessageTable } from '../src/proto/describeMessages.ts';

/**
 * Replaces the descriptions of messages in the built app by tables: a cheap phone needs a third of a second to parse
 * the descriptions, before it can send a request.
 */
export function messageTables(): Plugin {
  return {
    name: 'message-tables',
    apply: 'build',
    transform: {
      filter: { id: /_pb\.(ts|js)$/, code: 'fileDesc("' },
      // The pattern ends at the closing quote of the first argument, so any further arguments and
      // the closing parenthesis of the call stay as they are.
      handler: (code) => ({
        code: `import { describeFile } from '#/proto/describeMessages';\n${code.replace(
          /\bfileDesc\("([^"]+)"/,
          (_, description) => `describeFile(${JSON.stringify(tabulate(description))}`,
        )}`,
        map: null,
      }),
    },
  };
}

export function tabulate(description: string): MessageTable {
  const file = fromBinary(FileDescriptorProtoSchema, base64Decode(description));
  // In a package a.b, the type .a.b.C.D is shortened to C.D. A type of another package keeps its
  // full name, and the leading dot tells the two apart.
  const own = `.${file.package}.`;
  const nameType = (name: string) => (name.startsWith(own) ? name.slice(own.length) : name);
  return {
    package: file.package,
    edition: file.syntax === 'proto3' ? 999 : file.edition,
    messages: file.messageType.map((message) => tabulateMessage(message, file, nameType)),
    enums: file.enumType.map((one) => tabulateEnum(one, file)),
    services: file.service.map(({ name, method }) => [
      name,
      method.map((one) => [one.name, nameType(one.inputType), nameType(one.outputType)]),
    ]),
  };
}

type NameType = (name: string) => string;

function tabulateMessage(
  message: DescriptorProto,
  file: FileDescriptorProto,
  nameType: NameType,
): MessageRow {
  const isMapEntry = ({ options }: DescriptorProto) => options?.mapEntry === true;
  // Protobuf describes a map as a repeated field of a nested message with a key and a value. These
  // entries are looked up here, and left out of the nested messages below.
  const mapEntries = new Map(
    message.nestedType.filter(isMapEntry).map((entry) => [entry.name, entry.field]),
  );
  // Gives the number, the name and the type, separated by spaces. A repeated int32 field pet_ids
  // with number 4 becomes "4 petIds *5", and a map from strings to int32 "4 petIds {9}5". The
  // fields are later joined by commas.
  const describeField = (field: FieldDescriptorProto) => {
    const name = safeObjectProperty(protoCamelCase(field.name));
    const entry = mapEntries.get(field.typeName.split('.').at(-1) ?? '');
    const [key, value] = entry ?? [];
    const isList = field.label === FieldDescriptorProto_Label.REPEATED;
    // The map has to be checked first, because a map field is labelled as repeated, too.
    const container = key ? `{${key.type}}` : isList ? '*' : '';
    // An unset oneofIndex still reads as 0, which is a valid index, so only an own property
    // counts. A proto3 optional field has a oneof of its own that exists just in the description,
    // and isn't a choice.
    const isChosen = Object.hasOwn(field, 'oneofIndex') && !field.proto3Optional;
    const choice = isChosen
      ? `/${protoCamelCase(message.oneofDecl[field.oneofIndex]?.name ?? '')}`
      : '';
    return `${field.number} ${name} ${container}${describeType(value ?? field, nameType)}${choice}`;
  };
  return [
    message.name,
    message.field.map(describeField).join(','),
    message.nestedType
      .filter((nested) => !isMapEntry(nested))
      .map((nested) => tabulateMessage(nested, file, nameType)),
    message.enumType.map((nested) => tabulateEnum(nested, file)),
  ];
}

function describeType({ type, typeName, options }: FieldDescriptorProto, nameType: NameType) {
  if (type === FieldDescriptorProto_Type.MESSAGE) return `m${nameType(typeName)}`;
  if (type === FieldDescriptorProto_Type.ENUM) return `e${nameType(typeName)}`;
  // The apostrophe marks 64-bit integers that the code wants as strings.
  return `${type}${options?.jstype === FieldOptions_JSType.JS_STRING ? "'" : ''}`;
}

function tabulateEnum(
  { name, value, options }: EnumDescriptorProto,
  file: FileDescriptorProto,
): EnumRow {
  // A setting of the enum itself wins over that of its file. An unknown type is 0, so it falls
  // through to the file as well.
  const kind = options?.features?.enumType || file.options?.features?.enumType;
  return [name, kind !== FeatureSet_EnumType.CLOSED, value.map(({ number }) => number)];
}
