import type { IdentityInfo } from '#/proto/gen/peltra/identity_pb';

type Insured = Pick<IdentityInfo, 'name' | 'cardNo'>;

/** The first stored person who isn't insured by another ticket of the campaign. */
export const chooseClaimant = <Identity extends Insured>(
  identities: readonly Identity[],
  insured: readonly Insured[],
): Identity | undefined =>
  identities.find(
    ({ name, cardNo }) => !insured.some((one) => one.name === name && one.cardNo === cardNo),
  );
