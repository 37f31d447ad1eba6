import { useEffect, useState } from 'react';
import type { OperationalConfig } from '#/proto/gen/peltra/config_pb';
import { cachedOperationalConfig, watchOperationalConfig } from '#/services/operationalConfig';

/** The stored one first, then what the backend says. */
export function useOperationalConfig(): OperationalConfig | undefined {
  const [config, setConfig] = useState<OperationalConfig>();
  useEffect(() => {
    async function watch() {
      for await (const next of watchOperationalConfig()) setConfig(next);
    }
    void watch();
  }, []);
  // After a failure it may have come for somebody else who asked.
  return config ?? cachedOperationalConfig();
}
