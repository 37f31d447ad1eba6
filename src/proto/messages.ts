import { type DescMessage, isFieldSet, type MessageShape } from '@bufbuild/protobuf';

/** True when no field is set. A field that is set to its default, such as "", counts as set. */
export function isDefaultMessage<Schema extends DescMessage>(
  schema: Schema,
  message: MessageShape<Schema>,
): boolean {
  return !message.$unknown?.length && !schema.fields.some((field) => isFieldSet(message, field));
}
