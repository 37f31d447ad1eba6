import { type IdentityInfo, IdentityType } from '#/proto/gen/peltra/identity_pb';

/** "身份证 330****0014". */
export const formatDocument = ({ cardType, cardNo }: IdentityInfo) =>
  `${cardType === IdentityType.ID_CARD ? '身份证' : '护照'} ${cardNo}`;
