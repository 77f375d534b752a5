/*
 * Shows the progress towards the episode's chest, as a small icon and as a popup that a click on
 * it opens. The popup reads its numbers from LevelEpisodeData when it enters, while the icon is
 * told its own from outside. The popup's answer comes back to the icon, which then opens the ready
 * popup.
 */
#include "game/lobby/episodes/LuckyStar.h"

#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/NextToPlay.h"
#include "game/rewards/RewardChests.h"
#include "game/ui/EffectHandler.h"

REGISTER(LuckyStarPopup)
REGISTER(LuckyStarIcon)

void LuckyStarPopup::OnWillEnter()
{
    animator->SetTrigger("moveidle");
    const auto episode = LevelEpisodeData::GetCurrentEpisodeInfo(Param());
    gaugeWithText->UpdateGauge(episode.clearedLevelCount, episode.levelCount, true).Start();
    // No level that could be played now has a star.
    if (!Param() && LevelEpisodeData::IsAllClear()) description->SetKey("LUCKY_STAR_WAITS");
}

bool LuckyStarIcon::CanShow() const { return !NextToPlay::IsMapTaken(); }

Ptr<EpisodeChest> LuckyStarIcon::GetChest() const { return episodeChest; }

void LuckyStarIcon::SetActiveChest(bool activate) { episodeChest->GetNode().SetActive(activate); }

void LuckyStarIcon::OnGainStar()
{
    SimpleSound::Play("sfx_reward_chest_get_item");
    EffectHandler::CreateEffect("GainParticleBig", GetNode().Position());
    VibrationHelper::VibrateLevel2();
    // Kept in the slot so that OnDisabled can stop it; the way back to full size overshoots a
    // little.
    pulse =
        Sequence::Make().Append(ScaleTo(GetNode(), 0.88f, 0.1f)).Append(ScaleTo(GetNode(), 1, 0.3f).SetEase(Ease(EaseKind::OutBack, 3)));
}

void LuckyStarIcon::OnClick()
{
    // False asks for the current episode, not for one that has just ended.
    PopupUtility::Show<LuckyStarPopup>(false, [](bool wantsToPlay)
    {
        if (wantsToPlay) NextToPlay::ShowReadyPopupAtIcon();
    });
}
