/** This build has its worker in a separate file. The app's content policy forbids other workers. */
declare module 'maplibre-gl/dist/maplibre-gl-csp' {
  export * from 'maplibre-gl';
}
