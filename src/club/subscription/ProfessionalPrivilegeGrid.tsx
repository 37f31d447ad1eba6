/*
 * Renders a fixed list of benefits, each with an icon, a title and a subtitle. The isOneRow flag
 * picks the row style and drops the subtitles, as the upgrade sheet does.
 */
import { BadgeCheck, CalendarPlus, type LucideIcon, MonitorSmartphone, Wrench } from 'lucide-react';
import styles from './privileges.module.css';

interface ProfessionalPrivilege {
  icon: LucideIcon;
  title: string;
  subtitle: string;
}

/**
 * Titles double as React keys, so they must differ. A line break in a subtitle shows only if the
 * style preserves white space.
 */
const privileges: ProfessionalPrivilege[] = [
  { icon: BadgeCheck, title: '绿金标识', subtitle: '展示专属标识\n凸显俱乐部身份' },
  { icon: CalendarPlus, title: '10+发布特权', subtitle: '更多人数、分组等\n高级发布功能' },
  { icon: Wrench, title: '专业工具优先权', subtitle: '问卷、保险前置必填\n等更多专属工具' },
  {
    icon: MonitorSmartphone,
    title: '多端经营工具',
    subtitle: '支持小红书、微信、\nAPP、WEB多平台联营',
  },
];

/** The benefits of the professional edition. One row has space only for their names. */
export function ProfessionalPrivilegeGrid({ isOneRow = false }: { isOneRow?: boolean }) {
  return (
    <ul className={isOneRow ? styles.row : styles.grid}>
      {privileges.map(({ icon: Icon, title, subtitle }) => (
        <li key={title}>
          <span className={styles.icon}>
            <Icon size={22} />
          </span>
          <b>{title}</b>
          {!isOneRow && <small>{subtitle}</small>}
        </li>
      ))}
    </ul>
  );
}
