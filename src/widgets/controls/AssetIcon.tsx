interface AssetIconProps {
  src: string;
  size?: number;
  /** Paints the picture's shape in one colour, for instance "currentColor". */
  color?: string;
}

/** One of the app's own pictures, as decoration: the control around it has the accessible name. */
export function AssetIcon({ src, size = 24, color }: AssetIconProps) {
  if (!color) return <img src={src} width={size} height={size} alt="" />;
  const mask = `url("${src}") center / contain no-repeat`;
  return <span style={{ width: size, height: size, flex: 'none', background: color, mask }} />;
}
