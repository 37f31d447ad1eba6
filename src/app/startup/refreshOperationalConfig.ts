/** The configuration is imported at first use, since the log-in page doesn't need its messages. */
export function refreshOperationalConfig(): void {
  import('#/services/operationalConfig')
    .then(({ loadOperationalConfig }) => loadOperationalConfig())
    .catch((error) => console.debug('failed to refresh the operational configuration:', error));
}
