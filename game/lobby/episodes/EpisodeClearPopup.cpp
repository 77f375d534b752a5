/*
 * Claims an episode's rewards and shows them coming out of a copy of the lobby's chest.
 * OnWillEnter closes the popup at once if there is no chest, the level's reward was taken before,
 * or the claim fails; otherwise OpenChest runs and then offers the claim button. That button plays
 * the way out through AnimateClaim, which closes the popup.
 */
#include "game/lobby/episodes/EpisodeClearPopup.h"

#include "engine/drawing/Fades.h"
#include "engine/scene/Template.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/Define.h"
#include "game/data/Extensions.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/rewards/RewardManager.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(EpisodeClearPopup)

void EpisodeClearPopup::OnWillEnter()
{
    claimButton->SetActive(false);
    titleImage->SetActive(false);
    const bool hasChest = Assertion::Check(bool(Param().chestPrefab), "(OnWillEnter) param is null or chestPrefab is null");
    // With 10 as the last rewarded level, level 10 closes at once and level 11 goes on.
    if (!hasChest || LevelEpisodeData::LastGainedRewardLevel() >= Param().levelIndex) return Close();

    const RewardInfos rewardInfos = Extensions::SetCoinRewardOnFirst(LevelEpisodeData::GetEpisodeRewards(Param().levelIndex));
    // Notes the highest cleared level, not the one in Param, so the rewards of all levels up to
    // there count as taken.
    const auto markTaken = [] { LevelEpisodeData::LastGainedRewardLevel = Custom::PlayerInfo::HighestClearedLevelIndex(); };
    if (RewardManager::Claim({rewardInfos, "EpisodeClearPopup", GainWhere::EpisodeClear}, markTaken)) OpenChest(rewardInfos).Start();
    else Close();
}

Task<> EpisodeClearPopup::OpenChest(RewardInfos rewardInfos)
{
    const Q7NModule::Core::ScreenMultiLock lock;
    co_await ReportFailure("OpenChest", BringChest(rewardInfos));
    // The popup may have gone during the wait, hence the check.
    if (claimButton) claimButton->SetActive(true); // whatever became of the chest
}

Task<> EpisodeClearPopup::BringChest(RewardInfos rewardInfos)
{
    Node& mold = Param().chestPrefab->GetNode();
    const Ref<Node> copy = mold.Copy(chestRoot);
    chest = copy->Get<EpisodeChest>();
    // The trigger is the number of rewards: three of them set trigger 3.
    chest->SetTrigger(int(rewardInfos.size()));
    chest->SetUp(*chestRoot, rewardInfos);
    // The copy takes the visible chest's position as that one is hidden, so a single chest seems
    // to jump. A hidden one leaves the copy where it was made.
    if (mold.IsActive())
    {
        copy->SetPosition(mold.Position());
        mold.SetActive(false);
    }

    curtain->SetColor({0, 0, 0, 0});
    copy->SetScale(0.375f);
    ScaleTo(*copy, 1, 0.8f);
    JumpLocalTo(*copy, {}, 250, 0.8f);
    FadeTo(*curtain, 0.8f, 0.5f);
    // As long as the jump and the growth from 0.375 to 1, so the title appears when the chest has
    // landed.
    co_await Frame.Delay(0.8, WhileInUse());
    titleImage->SetActive(true);
    titleImage->Get<Opacity>()->SetAlpha(0);
    FadeTo(*titleImage->Get<Opacity>(), 1, 0.3f);
    co_await chest->OpenChest(1).OrThrow();
}

Task<> EpisodeClearPopup::AnimateClaim()
{
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        // Stops what still moves the button, which would work against the shrinking.
        Tweens::KillTarget(*claimButton);
        ScaleTo(*claimButton, 0, 0.5f).SetEase(EaseKind::InBack).OnComplete([this] { claimButton->SetActive(false); });
        FadeTo(*titleImage->Get<Opacity>(), 0, 0.5f);
        FadeTo(*curtain, 0, 0.5f);
        if (chest) co_await ReportFailure("AnimateClaim", chest->CloseChest());
    }
    // The popup may have been destroyed while the chest closed.
    if (IsAlive()) OnClickClose();
}

bool EpisodeClearPopup::CanEscape() const { return Define::IsTesting() && BasePopupHandler::CanEscape(); }

void EpisodeClearPopup::HandleEscapeKey()
{
    // Takes the button's way, so the chest is closed here too.
    if (CanEscape()) OnClickClaim();
}

auto EpisodeClearPopup::Samples() const -> std::vector<Sample>
{
    const auto clearing = [](int level)
    {
        static const Ref<Template> chestTemplate = Template::Named("EpisodeChest");
        return Sample({chestTemplate->Prototype().Get<EpisodeChest>(), level}, [level]
        {
            // For the sample at 10 both values are set from 9, below the level asked for, so
            // OnWillEnter does not close it.
            Custom::PlayerInfo::SetHighestClear(level - 1);
            LevelEpisodeData::LastGainedRewardLevel = level - 1;
        });
    };
    return {clearing(10), clearing(100)};
}
