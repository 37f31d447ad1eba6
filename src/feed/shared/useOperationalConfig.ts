import { useEffect, useState } from 'react';
import type { OperationalConfig } from '#/proto/gen/peltra/config_pb';
import { cachedOperationalConfig, watchOperationalConfig } from '#/services/operationalConfig';

/** Returns the cached configuration first, then the backend's. */
export function useOperationalConfig(): OperationalConfig | undefined {
  const [config, setConfig] = useState<OperationalConfig>();
  useEffect(() => {
    async function watch() {
      for await (const next of watchOperationalConfig()) setConfig(next);
    }
    void watch();
  }, []);
  // Another caller may have loaded it after a failure here.
  return config ?? cachedOperationalConfig();
}
