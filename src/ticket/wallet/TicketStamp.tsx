/*
 * Draws the state of a ticket as a tilted frame with a small picture on its upper edge and a word
 * in the middle. A table maps each stamp name to its word and picture, and the type of the names
 * is derived from that table, so the two can't drift apart. The component looks up one entry and
 * places it in a frame that is the same for all stamps.
 */
import type { ReactNode } from 'react';
import styles from './ticketStamp.module.css';

interface Stamp {
  /**
   * Drawn inside the frame and also used as the accessible label of the image.
   */
  text: string;
  /** Drawn on the upper edge of the frame: 28 × 16, with the origin in its centre. */
  picture: ReactNode;
}

/**
 * `satisfies` checks each entry but keeps the exact keys. A type annotation with Record<string,
 * Stamp> would widen them to string, and a misspelt stamp name would then compile.
 */
const stamps = {
  /** A sunrise. */
  'wait-start': {
    text: '待出发',
    picture: (
      <>
        <path d="M-6 5a6 6 0 0 1 12 0M0-6v2.500M-8-3l1.8 1.800M8-3 6.2-1.200M-11 4h2.500M11 4H8.5" />
        <path d="M-13 6H13" />
      </>
    ),
  },
  /** A flag on a mountain. */
  staring: {
    text: '进行中',
    picture: <path d="m-13 6 8-10 5 6 4-5 9 9zM-5-4v-5l5 2-5 2" />,
  },
  /** The moon above a ridge. */
  ended: {
    text: '已结束',
    picture: <path d="m-13 6 7-7 5 4 4-3 10 6zM8-3a4 4 0 1 1-4-5 3.5 3.5 0 0 0 4 5" />,
  },
  /** A paw print. */
  used: {
    text: '已使用',
    picture: (
      <g fill="currentColor" stroke="none">
        <path d="M0-1c3 0 6 3 6 5.500S4 7 0 6s-6 1-6-1.500S-3-1 0-1" />
        <ellipse cx="-7" cy="-1" rx="1.9" ry="2.6" transform="rotate(-24 -7 -1)" />
        <ellipse cx="-2.6" cy="-4.6" rx="1.9" ry="2.8" />
        <ellipse cx="2.6" cy="-4.6" rx="1.9" ry="2.8" />
        <ellipse cx="7" cy="-1" rx="1.9" ry="2.6" transform="rotate(24 7 -1)" />
      </g>
    ),
  },
  'wait-pay': {
    text: '待支付',
    picture: <path d="M-5-8H5M-5 7H5M-4-8c0 5 8 10 8 15M4-8c0 5-8 10-8 15M-2 5h4" />,
  },
  /** People in a queue. */
  waiting: {
    text: '候补中',
    picture: (
      <path d="M-9-2a2.5 2.5 0 1 1 .1 0M0-2a2.5 2.5 0 1 1 .1 0M9-2A2.5 2.5 0 1 1 9.1-2M-12.5 6c0-6 7-6 7 0M-3.5 6c0-6 7-6 7 0M5.5 6c0-6 7-6 7 0" />
    ),
  },
  /** A way back. */
  refunded: {
    text: '已退票',
    picture: <path d="M-4-8-9-3l5 5M-9-3H4a4.5 4.5 0 0 1 0 9H-6" />,
  },
} satisfies Record<string, Stamp>;

export type TicketStampName = keyof typeof stamps;

/** The state of a ticket as an ink stamp. */
export function TicketStamp({ name }: { name: TicketStampName }) {
  // Both frame lines leave a gap between x = 28 and x = 62 for the picture. A picture 28 wide,
  // centred at 45, reaches from 31 to 59 and so keeps 3 units free on each side. A wider one would
  // touch the frame.
  const { text, picture } = stamps[name];
  return (
    <svg className={styles.stamp} data-name={name} viewBox="0 0 90 66" role="img" aria-label={text}>
      <g transform="rotate(-9 45 33)">
        <path d="M28 14H14a7 7 0 0 0-7 7v26a7 7 0 0 0 7 7h62a7 7 0 0 0 7-7V21a7 7 0 0 0-7-7H62" />
        <path
          strokeWidth="1"
          d="M28 18H14a3 3 0 0 0-3 3v26a3 3 0 0 0 3 3h62a3 3 0 0 0 3-3V21a3 3 0 0 0-3-3H62"
        />
        <g strokeWidth="1.7" transform="translate(45 14)">
          {picture}
        </g>
        <text x="45" y="43" textAnchor="middle">
          {text}
        </text>
      </g>
    </svg>
  );
}
