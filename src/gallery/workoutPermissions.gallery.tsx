import {
  type PermissionGuideKind,
  permissionGuides,
  showPermissionGuide,
} from '#/together/recording/permissions/permissionGuideSheet';
import { PillButton } from '#/widgets/controls/PillButton';
import styles from './gallery.module.css';

export const examples = {
  showPermissionGuide: (
    <div className={styles.row}>
      {Object.entries(permissionGuides).map(([kind, { title }]) => (
        <PillButton
          key={kind}
          size="small"
          tone="plain"
          onClick={() => showPermissionGuide(kind as PermissionGuideKind)}
        >
          {title}
        </PillButton>
      ))}
    </div>
  ),
};
