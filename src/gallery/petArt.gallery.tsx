/*
 * Shows the pet badges, stars and the eating animation, with a button to play most of them again.
 * Replayed does this by remounting whatever it wraps, so the animations need no restart method.
 */
import { type ReactNode, useState } from 'react';
import { EatingAnimation } from '#/together/pet/profile/EatingAnimation';
import { EquippedPetBadge, NewPetBadge, RarityLabel } from '#/together/pet/shared/PetBadges';
import { VitalityStar } from '#/together/pet/shared/VitalityStar';
import { PillButton } from '#/widgets/controls/PillButton';

/** The button restarts the animation. */
function Replayed({ children }: { children: ReactNode }) {
  // The round is used as a key. A new number makes React discard the children and mount them anew,
  // which also resets their state.
  const [round, setRound] = useState(0);
  return (
    <>
      <div key={round} style={{ '--star': '28px', display: 'flex', gap: 8, minHeight: 28 }}>
        {children}
      </div>
      <PillButton size="medium" tone="plain" onClick={() => setRound(round + 1)}>
        再来一次
      </PillButton>
    </>
  );
}

/**
 * Once the animation ends, the text takes its place until Replayed mounts a fresh Meal with isOver
 * false.
 */
function Meal() {
  const [isOver, setIsOver] = useState(false);
  if (isOver) return '吃饱了';
  return (
    <EatingAnimation
      foodUrl={`${location.origin}/pictures/food/apple.svg`}
      onEnd={() => setIsOver(true)}
    />
  );
}

export const examples = {
  'VitalityStar, as it arrives': (
    <Replayed>
      {(['default', 'sad', 'normal', 'happy'] as const).map((kind) => (
        <VitalityStar key={kind} kind={kind} isPlaying />
      ))}
    </Replayed>
  ),
  RarityLabel: [1, 2, 3].map((rarity) => <RarityLabel key={rarity} rarity={rarity} />),
  'NewPetBadge, EquippedPetBadge': (
    <Replayed>
      <NewPetBadge />
      <EquippedPetBadge />
      <EquippedPetBadge isAnimated />
    </Replayed>
  ),
  EatingAnimation: (
    <Replayed>
      <Meal />
    </Replayed>
  ),
};
