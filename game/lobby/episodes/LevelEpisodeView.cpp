/*
 * Draws the lobby's map page and plays what a cleared level has earned. Initialize decides whether
 * a star is still to come and shows the gauge and the background as they were before it; the steps
 * of the entry then let the star fly, fill the gauge, pay chest and milestone, and move on to the
 * next background. What NextToPlay answers comes before the player's own level in the place name,
 * the theme, the button's label and the click. The coroutines check the entry's token after their
 * waits, because the player may have left the lobby meanwhile.
 */
#include "game/lobby/episodes/LevelEpisodeView.h"

#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/episodes/EpisodeBgView.h"
#include "game/lobby/episodes/EpisodeClearPopup.h"
#include "game/lobby/episodes/LuckyStar.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/rewards/MilestoneRewardPopup.h"
#include "game/rewards/RewardChests.h"
#include "game/ui/ComingSoonPopup.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/PageSpeedHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/makers/CheatManager.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;
using Q7NModule::Fennix::CheatManager;

REGISTER(LevelEpisodeView, {"Cheat", "AnimateEpisodeCheat", "Walk into the next episode"},
         {"Cheat", "AnimateButtonCheat", "Label the play button anew"}, {"Cheat", "AnimateStarCheat", "Let a star and coins fly"},
         {"Cheat", "GainEpisodeChestCheat", "Open the episode's chest"}, {"Cheat", "IterateBgCheat", "Show the next background"})

void LevelEpisodeView::OnEnabled()
{
    CheatManager::AddCheatButtons(*this);
    // Labels and theme depend on NextToPlay, so they are drawn anew when it changes; OnDisabled
    // takes this back.
    NextToPlay::Changed.Add(*this, &LevelEpisodeView::Redraw);
}

void LevelEpisodeView::OnDisabled()
{
    CheatManager::RemoveCheatButtons(*this);
    NextToPlay::Changed.Remove(*this);
}

// ---- at rest

void LevelEpisodeView::Initialize(bool highestClear)
{
    // No star is gained while an event has the map. The value holds until the next Initialize, and
    // the later steps go by it.
    gainsStar = highestClear && !NextToPlay::IsMapTaken();
    currentEpisodeInfo = LevelEpisodeData::GetCurrentEpisodeInfo(gainsStar);
    // After the last level there is no place to go on to.
    changesBg = gainsStar && LevelEpisodeData::NeedEpisodeChangeAnimation(currentEpisodeInfo) && !LevelEpisodeData::IsAllClear();
    Guard([&]
    {
        luckyStarIcon->SetActiveChest(true);
        // One star short, so that FillGauge has something to add: with 7 levels of 20 cleared, the
        // gauge starts at 6.
        ShowProgress(gainsStar ? 1 : 0);
        if (changesBg) episodeBgView->SetBgPrev();
        else episodeBgView->SetBgByCurrentProgress();
    });
    Redraw();
}

void LevelEpisodeView::ShowProgress(int starsToCome)
{
    luckyStarIcon->UpdateProgress(currentEpisodeInfo.clearedLevelCount - starsToCome, currentEpisodeInfo.levelCount);
    const auto& episodes = LevelEpisodeData::ThemeInfo().DrawInfos;
    // An index past the end shows the last episode: with 10 entries, index 12 becomes 9. The list
    // must not be empty, as size() - 1 would then wrap round.
    const ThemeDrawInfo& episode = episodes[std::min(size_t(currentEpisodeInfo.zeroBasedEpisodeIndex), episodes.size() - 1)];
    const auto next = NextToPlay::Choices.FirstAnswer();
    // A choice without a place of its own leaves the episode's name standing.
    episodeNameText->SetText(next && !next->place.empty() ? next->place : Localized(episode.DisplayName.value_or("")));
}

void LevelEpisodeView::Redraw()
{
    // Guarded one by one, so that the button and the theme do not depend on each other.
    Guard([&] { SetPlayButtonByCurrentStatus(); });
    Guard(SetThemeByCurrentStatus);
}

void LevelEpisodeView::SetPrevTheme() { episodeBgView->SetPrevThemeBG(); }

void LevelEpisodeView::SetThemeByCurrentStatus()
{
    Q7NLogger::Log("Called LevelEpisodeView:SetThemeByCurrentStatus()");
    if (const auto next = NextToPlay::Choices.FirstAnswer()) DynamicThemeHelper::SetTheme(next->theme);
    else LevelDifficultyHelper::Instance().SetThemeByDifficulty(LevelEpisodeData::NextLevelIndex());
}

void LevelEpisodeView::SetPlayButtonByCurrentStatus()
{
    Q7NLogger::Log("Called LevelEpisodeView:SetPlayButtonByCurrentStatus()");
    if (!playButtonText || !playButton)
    {
        Q7NLogger::LogError("(LevelEpisodeView.SetPlayButton) Level PlayButton Is Null!! Text:{0} / Btn:{1}", bool(playButtonText),
                            bool(playButton));
        if (playButtonText) playButtonText->SetText("-");
        MessageBoxAnim::Show("Something Wrong...\nPlease Rerun", 1000000, 1);
    }
    // The label comes from the event's choice if there is one, else from the next level, such as
    // "Level 25"; "Continue" is left for a player who has cleared them all.
    if (const auto next = NextToPlay::Choices.FirstAnswer()) playButtonText->SetText(next->label);
    else if (!PlayerInfo::IsClearedMaxLevel())
        playButtonText->SetText(fmt::format("{0} {1}", Localized("Level"), LevelEpisodeData::NextLevelIndex()));
    else playButtonText->SetText(Localized("Continue"));
}

void LevelEpisodeView::OnClickPlay()
{
    Q7NLogger::Log("Called LevelEpisodeView:OnClickPlay()");
    // Open answers false when there is nothing to play.
    if (!NextToPlay::Open()) PopupUtility::Show<ComingSoonPopup>();
}

// ---- what a level has earned

Task<bool> LevelEpisodeView::AnimateGainEpisodeReward()
{
    Q7NLogger::Log("Called LevelEpisodeView:AnimateGainEpisodeReward()");
    const Cancellation::Token entered = Lobby::WhileEntered();
    bool showReadyPopup = false;
    {
        // Lasts to the end of this block, so it covers coins, star and introduction but not the
        // paying of chest and milestone.
        const PageSpeedHandler::Hurry hurry;
        if (GainAnimateHelper::NeedAnimate(GainWhere::BonusCoin))
        {
            const Task<> coins = GainAnimateHelper::GainRewardsIfCan(GainWhere::BonusCoin);
            // With a star to come, 1.5 is enough of a wait, and the star need not stand back until
            // the last coin has landed. Without one, the coins are all there is to wait for.
            if (gainsStar) co_await Frame.Delay(1.5);
            else co_await coins;
            entered.ThrowIfCancelled();
        }
        // What may still be unpaid is left to AnimateEpisodeUI, which pays before it looks at
        // gainsStar.
        if (!gainsStar) co_return false;
        co_await ReportFailure("AnimateGainEpisodeReward", FillGauge());
        entered.ThrowIfCancelled();
        // Shown until it has been seen once. Its answer goes back to the step, which adds the
        // ready popup if it is true.
        if (!BasePopupHandler::HaveEverSeen(LuckyStarPopup::DescribedName))
            showReadyPopup = co_await PopupUtility::ShowAsync<LuckyStarPopup>(true);
    }
    entered.ThrowIfCancelled();
    co_await PayUnpaidRewards();
    entered.ThrowIfCancelled();
    co_return showReadyPopup;
}

Task<> LevelEpisodeView::FillGauge()
{
    // Held from the star's appearance until the gauge is full, so no touch gets between the two.
    const Q7NModule::Core::ScreenMultiLock lock;
    const Cancellation::Token entered = Lobby::WhileEntered();
    co_await AnimateGainStar();
    entered.ThrowIfCancelled();
    co_await luckyStarIcon->UpdateProgressAsync(currentEpisodeInfo.clearedLevelCount, currentEpisodeInfo.levelCount);
}

Task<> LevelEpisodeView::AnimateGainStar()
{
    using Q7NModule::VQPool::Pool;
    const Ref<Node> star = Pool::GetItem("StarIcon", iconRoot);
    if (!Assertion::Check(bool(star), "(AnimateGainStar) starTr is null!")) co_return;
    // The star comes from a pool and may still have the scale of 0.3 and the turn of its last
    // flight.
    star->SetScale(0);
    star->SetPosition({});
    star->SetAngle(0);
    EffectHandler::CreateEffect("AppearIconBig", star->Position());
    co_await Sequence::Make().Append(ScaleTo(*star, 1, 0.3f).SetEase(EaseKind::OutBack)).Wait(0.2f).SetTarget(*star).Ended();
    // The star may have been destroyed with the page during the wait of 0.5.
    if (!star) co_return;

    const Vector3 target = luckyStarIcon->GetNode().Position();
    // X and Y move as separate tweens, and Y pulls back by a different amount, so the path is a
    // curve and not a straight line.
    co_await Sequence::Make()
        .Append(MoveTo(*star, Axis::X, target.x, 0.8f).SetEase(EaseKind::InBack))
        .Join(RotateTo(*star, 360, 0.8f).SetEase(EaseKind::InCirc))
        .Join(ScaleTo(*star, 0.3f, 0.8f).SetEase(EaseKind::InQuart))
        .Join(MoveTo(*star, Axis::Y, target.y, 0.8f).SetEase(Ease(EaseKind::InBack, 2.5f)))
        .SetTarget(*star)
        .OnComplete([this]
    {
        luckyStarIcon->OnGainStar();
    }).Ended();
    if (star) Pool::AbandonImmediate(star);
}

Task<> LevelEpisodeView::PayUnpaidRewards()
{
    const Cancellation::Token entered = Lobby::WhileEntered();
    // Read before the waits, so the milestone is marked for the level that was cleared when the
    // paying began.
    const int cleared = PlayerInfo::HighestClearedLevelIndex();
    // The chest comes before the milestone. More than one step calls this in an entry, and a call
    // that finds nothing unpaid passes straight through.
    if (LevelEpisodeData::IsEpisodeRewardUnpaid()) co_await OpenEpisodeChest();
    entered.ThrowIfCancelled();
    if (!LevelEpisodeData::IsMilestoneUnpaid()) co_return;
    const MilestoneReward milestone{LevelEpisodeData::GetMilestoneRewards(),
                                    [cleared] { LevelEpisodeData::LastGainedMilestoneLevel = cleared; }};
    co_await PopupUtility::ShowAsync<MilestoneRewardPopup>(milestone);
}

Task<> LevelEpisodeView::OpenEpisodeChest()
{
    const Cancellation::Token entered = Lobby::WhileEntered();
    co_await PopupUtility::ShowAsync<EpisodeClearPopup>({luckyStarIcon->GetChest(), PlayerInfo::HighestClearedLevelIndex()});
    // Set before the token is looked at, so it holds even if the player left while the popup was
    // open.
    HasOpenedChest = true;
    entered.ThrowIfCancelled();
    // Read again without a star to come, since the gauge now shows where the player stands after
    // the chest.
    currentEpisodeInfo = LevelEpisodeData::GetCurrentEpisodeInfo(false);
    // EpisodeClearPopup leaves the lobby's own chest hidden after copying it.
    luckyStarIcon->SetActiveChest(true);
    ShowProgress();
    // The popup has claimed these rewards already; here they fly to their places.
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::EpisodeClear);
}

Task<> LevelEpisodeView::AnimateEpisodeUI()
{
    Q7NLogger::Log("Called LevelEpisodeView:AnimateEpisodeUI()");
    const Cancellation::Token entered = Lobby::WhileEntered();
    co_await PayUnpaidRewards();
    entered.ThrowIfCancelled();
    // Without a star the player has not moved on, so only the theme is brought up to date.
    if (!gainsStar) co_return SetThemeByCurrentStatus();
    if (changesBg) co_await episodeBgView->AnimateEpisodeChange();
    entered.ThrowIfCancelled();
    // After the last level the player is told that more is coming, unless an event has the map or
    // offers something to play.
    if (LevelEpisodeData::IsAllClear() && !NextToPlay::IsMapTaken() && !NextToPlay::CanStartAfterLastLevel.FirstAnswer())
        co_await PopupUtility::ShowAsync<ComingSoonPopup>();
}

Task<> LevelEpisodeView::HandOverMap()
{
    co_await episodeBgView->BringBackdrop();
    if (!IsAlive()) co_return;
    // The event's place name and label are drawn after its backdrop has come in, so they do not
    // change ahead of it.
    ShowProgress();
    Redraw();
}

// ---- for testers

void LevelEpisodeView::AnimateEpisodeCheat()
{
    if (CheatElements::ClearTheView()) episodeBgView->AnimateEpisodeChange().Start();
}

void LevelEpisodeView::AnimateButtonCheat()
{
    if (CheatElements::ClearTheView()) SetPlayButtonByCurrentStatus();
}

void LevelEpisodeView::AnimateStarCheat()
{
    if (!CheatElements::ClearTheView()) return;
    AnimateGainStar().Start();
    // Puts 50 coins in store for the next line, which would otherwise have nothing to let fly.
    GainAnimateHelper::CacheNeedAnimateReward(RewardInfo::Coin(50), GainWhere::BonusCoin);
    GainAnimateHelper::GainRewardsIfCan(GainWhere::BonusCoin).Start();
}

void LevelEpisodeView::GainEpisodeChestCheat()
{
    if (!CheatElements::ClearTheView()) return;
    // Below every level, so the popup does not take the chest for one already opened.
    LevelEpisodeData::LastGainedRewardLevel = -1;
    OpenEpisodeChest().Start();
}

void LevelEpisodeView::IterateBgCheat()
{
    if (CheatElements::ClearTheView()) episodeBgView->IterateBg();
}
