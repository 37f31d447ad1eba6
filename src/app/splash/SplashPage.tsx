import { type PointerEvent, useEffect, useRef } from 'react';
import { releaseFirstFrame } from '#/navigation/firstFrame';
import { navigation } from '#/navigation/navigator';
import { prefetchPages } from '#/navigation/pageLoader';
import { mainRoute } from '../routes';
import { SplashPicture } from './SplashPicture';
import styles from './splash.module.css';

const shownFor = 2000;
const flickSpeed = -1; // pixels a millisecond, upwards

/** Greets the person while the main page is made ready. */
export default function SplashPage() {
  const pressed = useRef({ y: 0, time: 0 });

  useEffect(() => {
    releaseFirstFrame();
    prefetchPages(mainRoute);
    const timer = setTimeout(leaveSplashPage, shownFor);
    return () => clearTimeout(timer);
  }, []);

  function leaveWhenFlicked({ clientY, timeStamp }: PointerEvent) {
    const { y, time } = pressed.current;
    if ((clientY - y) / (timeStamp - time) < flickSpeed) leaveSplashPage();
  }

  return (
    <main
      className={styles.splash}
      onPointerDown={({ clientY, timeStamp }) => {
        pressed.current = { y: clientY, time: timeStamp };
      }}
      onPointerUp={leaveWhenFlicked}
    >
      <SplashPicture />
    </main>
  );
}

function leaveSplashPage() {
  navigation.replaceLocation('/');
}
