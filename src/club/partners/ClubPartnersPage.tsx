/*
 * Shows a brand's organisers as a full page, handing the route's clubID to the same list that
 * showClubPartnersSheet puts in a sheet.
 */
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import type { ClubIdArgs } from '../routes';
import { ClubPartnersList } from './ClubPartnersList';
import styles from './partners.module.css';

export default function ClubPartnersPage({ args: { clubID } }: PageProps<ClubIdArgs>) {
  return (
    <Page title="品牌主理人" className={styles.page}>
      <ClubPartnersList clubId={clubID} />
    </Page>
  );
}
