import { useEffect } from 'react';
import { showTogetherTab } from '../routes';

/** Leads to the tab on the main page: there is one map with one workout. */
export default function PlayTogetherPage() {
  useEffect(() => {
    void showTogetherTab();
  }, []);
  return null;
}
