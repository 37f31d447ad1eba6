import { BreathingFade } from '#/widgets/decoration/BreathingFade';
import styles from './postDetail.module.css';

/** The page's blocks, for somebody who comes without knowing anything of the campaign. */
export function PostDetailSkeleton() {
  return (
    <div role="status" aria-label="加载中">
      <BreathingFade delay={500}>
        <div className={styles.skeleton} />
      </BreathingFade>
    </div>
  );
}
