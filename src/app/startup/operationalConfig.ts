/** Loaded apart, since the log-in page does without the messages of the configuration. */
export function refreshOperationalConfig(): void {
  import('#/services/operationalConfig')
    .then(({ loadOperationalConfig }) => loadOperationalConfig())
    .catch((error) => console.debug('operational configuration out of reach:', error));
}
