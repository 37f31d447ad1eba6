import { useEffect, useRef } from 'react';
import { scanWithCamera } from '#/platform/scanner/cameraScanner';
import styles from './scan.module.css';

interface CameraPreviewProps {
  /** Called repeatedly while the camera sees a code. */
  onCode: (text: string) => void;
  onFail: () => void;
}

/** The camera is on while this component is mounted. */
export function CameraPreview({ onCode, onFail }: CameraPreviewProps) {
  const video = useRef<HTMLVideoElement>(null);

  useEffect(() => {
    if (!video.current) return;
    const end = new AbortController();
    scanWithCamera(video.current, onCode, end.signal).catch((error) => {
      console.debug('no camera:', error);
      if (!end.signal.aborted) onFail();
    });
    return () => end.abort();
  }, [onCode, onFail]);

  return <video ref={video} className={styles.camera} autoPlay muted playsInline />;
}
