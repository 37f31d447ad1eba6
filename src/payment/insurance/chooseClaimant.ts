import type { IdentityInfo } from '#/proto/gen/peltra/identity_pb';

type Insured = Pick<IdentityInfo, 'name' | 'cardNo'>;

/** The first stored person whom no other ticket of the campaign insures. */
export const chooseClaimant = <Identity extends Insured>(
  identities: readonly Identity[],
  insured: readonly Insured[],
): Identity | undefined =>
  identities.find(
    ({ name, cardNo }) => !insured.some((one) => one.name === name && one.cardNo === cardNo),
  );
