/** The build whose worker is a file of its own: the app's content policy allows no other. */
declare module 'maplibre-gl/dist/maplibre-gl-csp' {
  export * from 'maplibre-gl';
}
