import { useEffect } from 'react';
import { showTogetherTab } from '../routes';

/** Redirects to the tab on the main page, which has the only map with a workout. */
export default function PlayTogetherPage() {
  useEffect(() => {
    void showTogetherTab();
  }, []);
  return null;
}
