/*
 * Shows how far the player is to an episode's chest, once as a popup and once as a small icon that
 * opens it. The icon hands over the numbers of its own gauge, so both agree without a look at the
 * level data.
 */
#include "game/economy/rewards/LuckyStar.h"

#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/economy/rewards/RewardChests.h"
#include "game/ui/EffectHandler.h"

using namespace Engine;

REGISTER(LuckyStarPopup)
REGISTER(LuckyStarIcon)

void LuckyStarPopup::OnWillEnter()
{
    animator->SetTrigger("moveidle");
    gaugeWithText->UpdateGauge(Param().clearedLevelCount, Param().levelCount, true).Start();
}

Ptr<EpisodeChest> LuckyStarIcon::GetChest() const { return episodeChest; }

void LuckyStarIcon::SetActiveChest(bool activate) { episodeChest->GetNode().SetActive(activate); }

void LuckyStarIcon::OnGainStar()
{
    SimpleSound::Play("sfx_reward_chest_get_item");
    EffectHandler::CreateEffect("GainParticleBig", GetNode());
    VibrationHelper::VibrateLevel2();
    // Dips to 0.88 within 0.1 s and springs back to 1 within 0.3 s. The slot keeps it so that
    // OnDisabled can stop it.
    pulse =
        Sequence::Make().Append(ScaleTo(GetNode(), 0.88f, 0.1f)).Append(ScaleTo(GetNode(), 1, 0.3f).SetEase(Ease(EaseKind::OutBack, 3)));
}

void LuckyStarIcon::OnClick() { PopupUtility::Show<LuckyStarPopup>({gaugeWithText->PrevValue(), gaugeWithText->PrevMaxValue()}); }
