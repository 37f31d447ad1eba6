import { type DescMessage, isFieldSet, type MessageShape } from '@bufbuild/protobuf';

/** True when a message carries nothing. A field set to its default, such as "", is something. */
export function isDefaultMessage<Schema extends DescMessage>(
  schema: Schema,
  message: MessageShape<Schema>,
): boolean {
  return !message.$unknown?.length && !schema.fields.some((field) => isFieldSet(message, field));
}
