/*
 * Draws the plans of a ProfessionalPurchaseSelection and reports taps back to it. The selection
 * owns the loaded plans and the chosen index, while the carousel itself keeps only a reference to
 * its list for scrolling. A failure, missing data and an empty list each get their own view before
 * the cards are drawn.
 */
import { useRef } from 'react';
import type { Plan } from '#/proto/gen/subscription_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { formatPrice } from '#/widgets/format/price';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import type { ProfessionalPurchaseSelection } from './ProfessionalPurchaseSelection';
import { describeDailyPrice } from './planTexts';
import styles from './purchase.module.css';

interface PlanCarouselProps {
  selection: ProfessionalPurchaseSelection;
}

/** The plans side by side as radio buttons. The height is the same in every state. */
export function PlanCarousel({ selection }: PlanCarouselProps) {
  const { viewState, selectedIndex, select, reloadViewState } = selection;
  const list = useRef<HTMLDivElement>(null);
  const plans = viewState.data?.plans;

  // Scrolls only for the cards at the ends, to bring them fully into view. Of four plans, index 0
  // scrolls to the start and index 3 to the end, while 1 and 2 leave the position alone.
  function choose(index: number) {
    select(index);
    const isLast = index + 1 === plans?.length;
    if (!isLast && index > 0) return;
    list.current?.scrollTo({ left: isLast ? list.current.scrollWidth : 0, behavior: 'smooth' });
  }

  // Checked before the plans, so that a failure shows the retry button even if the state still
  // carries data.
  if (viewState.state === 'failed') {
    return (
      <div className={styles.notice}>
        <p>套餐没有加载出来</p>
        <PillButton size="small" tone="plain" onClick={() => reloadViewState()}>
          再试一次
        </PillButton>
      </div>
    );
  }
  // Neither failed nor with data, so the placeholders stand in for the cards.
  if (!plans) {
    return (
      <Skeleton className={styles.plans} count={3}>
        <span className={styles.plan} />
      </Skeleton>
    );
  }
  if (plans.length === 0) return <p className={styles.notice}>现在没有可以购买的套餐</p>;
  return (
    <div ref={list} className={styles.plans} role="radiogroup" aria-label="套餐">
      {plans.map((plan, index) => (
        <PlanCard
          key={plan.id}
          plan={plan}
          isFirst={index === 0}
          isChosen={index === selectedIndex}
          onChoose={() => choose(index)}
        />
      ))}
    </div>
  );
}

interface PlanCardProps {
  plan: Plan;
  isFirst: boolean;
  isChosen: boolean;
  onChoose: () => void;
}

/**
 * The old price appears only if it has a value other than zero, and the daily price only on the
 * chosen card, if there is one to show.
 */
function PlanCard({ plan, isFirst, isChosen, onChoose }: PlanCardProps) {
  const { title, price, tagPrice } = plan;
  const dailyPrice = describeDailyPrice(plan);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a card with prices, as in `ChoiceRow`
    <button
      type="button"
      role="radio"
      aria-checked={isChosen}
      className={styles.plan}
      onClick={onChoose}
    >
      {isFirst && <span className={styles.recommended}>推荐</span>}
      <span className={styles.planTitle}>{title}</span>
      {tagPrice?.value && <s>¥{formatPrice(tagPrice)}</s>}
      <strong>¥{formatPrice(price)}</strong>
      {isChosen && dailyPrice && (
        <span className={styles.daily}>
          每天仅需
          <br />¥{dailyPrice}
        </span>
      )}
    </button>
  );
}
