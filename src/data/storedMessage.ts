/*
 * Ties a schema, a box and a key together into a pair of functions. The writer stores a message as
 * JSON text, and the reader turns that text back into a success state, or into an empty one when
 * it yields no message.
 */
import type { DescMessage, MessageShape } from '@bufbuild/protobuf';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import type { KeyValueBox } from './stores/keyValueCache';
import { newEmptyViewState, newSuccessViewState, type ViewState } from './viewState';

/** Returns functions that read and write the last response of a cached request in the box. */
export function storedMessage<Schema extends DescMessage>(
  schema: Schema,
  box: KeyValueBox,
  key: string,
) {
  type Answer = ViewState<MessageShape<Schema>>;
  return {
    reader: async (): Promise<Answer> => {
      const message = messageFromProtoJson(schema, await box.readKeyValueString(key));
      return message ? newSuccessViewState(message) : newEmptyViewState();
    },
    writer: async ({ data }: Answer): Promise<void> => {
      // An answer without data leaves the stored one in place.
      if (data) await box.putKeyValue(key, messageToProtoJson(schema, data));
    },
  };
}
