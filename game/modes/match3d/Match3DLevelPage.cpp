/*
 * Shows the road of the weekend's episode, and leads from it into a level or back to the level
 * page. Entering draws the road one level short if the last win has not been shown there. Greet
 * then waits until loading is over, teaches him once, and plays that win with its bar and chest;
 * after the last level it tells him that the episode is complete and leaves. The progress itself
 * is kept by the event controller, which the page asks each time it draws.
 */
#include "game/modes/match3d/Match3DLevelPage.h"

#include "engine/animation/Tween.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/CurtainHelper.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/Extensions.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/economy/lives/HeartPurchasePopup.h"
#include "game/modes/match3d/Match3DEventController.h"
#include "game/modes/match3d/Match3DPlayPage.h"
#include "game/modes/match3d/Match3DPopups.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "platform/lives/HeartSystemHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using Q7NModule::Core::ScreenMultiLock;

REGISTER(Match3DLevelPage)

static const ListEntry levelsOfTheWeekend(SwitchSceneManager::Pages, PageType::Match3DLevel, []
{ return PageRoute{.pageName = "Match3DLevelPage", .needsPools = false, .Music = [] { return Match3DLevelPage::Music; }}; });

auto Match3DLevelPage::Samples() const -> std::vector<Sample>
{
    return {Sample({}, []
    {
        Match3DEventController::Instance().Season.Pretend(0);
        // Otherwise the sample would begin with the lesson.
        Match3DEventController::Instance().CheckedTutorial = true;
    })};
}

void Match3DLevelPage::OnWillEnter()
{
    LogHelper::SendVerboseLog("Match3DLevelPage.OnWillEnter");
    // A token for this visit: Greet and Teach check it after their popups.
    visit.Renew();
    const Match3DEventController& event = Match3DEventController::Instance();
    // With 5 cleared and the last not yet shown, 4 are drawn, and ShowLevelClearAnimation adds the
    // fifth.
    Refresh(event.CanShowClearAnim() ? event.Cleared() - 1 : event.Cleared());
    SimpleSound::PlayBGM(Music);
}

void Match3DLevelPage::OnWillLeave()
{
    LogHelper::SendVerboseLog("Match3DLevelPage.OnWillLeave");
    SimpleSound::StopBGM(1);
    GainAnimateHelper::ClearCachedRewardInfos(Match3DEventController::Instance().Origin);
}

void Match3DLevelPage::Refresh(int cleared)
{
    LogHelper::SendVerboseLog("Match3DLevelPage.Refresh");
    const int first = Match3DEventController::Instance().FirstLevel();
    std::vector<std::string> prizes; // what is wanted there
    for (int i = 0; i < Match3DEventController::MaxLevelCount; ++i) // a maker's own may be damaged
        prizes.push_back(Guard([&] { return Match3D::Level::Load(first + i).goals.at(0).Icon(); }));
    levelMap->Initialize(cleared, prizes);
    DrawChests(cleared);
    progress->UpdateBarAsync(cleared, Match3DEventController::MaxLevelCount, 0).Start();
    NameLevel(cleared);
}

void Match3DLevelPage::DrawChests(int cleared)
{
    const RewardLadder& ladder = Match3DEventController::Instance().Chests();
    for (int i = 0; i < int(chests.size()); ++i)
    {
        chests[size_t(i)]->Draw(ladder, i);
        // StepAt counts the chests that are reached: with 3 cleared it is 1, and chest 0 gets its
        // tick.
        chests[size_t(i)]->ShowTick(i < ladder.StepAt(cleared));
    }
}

/// After the last level there is no other to name.
void Match3DLevelPage::NameLevel(int cleared)
{
    // 20 cleared would give 21, and stays at 20.
    level->SetText(Localized("LEVEL_NUMBER", std::min(cleared + 1, Match3DEventController::MaxLevelCount)));
}

Task<> Match3DLevelPage::Greet()
{
    Match3DEventController& event = Match3DEventController::Instance();
    const Cancellation::Token here = visit.GetToken();
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading; }, here); // he has to see it
    LogHelper::SendVerboseLog("Match3DLevelPage.OnDidEnter Start");
    // A lesson that is broken off ends the greeting as well.
    if (!event.CheckedTutorial()) co_await Teach(here).OrThrow();
    if (!event.CanShowClearAnim()) co_return LogHelper::SendVerboseLog("Match3DLevelPage.OnDidEnter End");
    // Marked before it plays, so that an animation that fails or is left is not played again on
    // the next visit.
    event.OnShownAnim();
    co_await NameFailure("Match3DLevelPage.SHowLevelClearAnimation : ", ShowLevelClearAnimation());
    LogHelper::SendVerboseLog("Match3DLevelPage.OnDidEnter End");
    if (!event.IsComplete()) co_return;
    {
        // The lock ends with the block, before the popup that he has to touch.
        const ScreenMultiLock lock;
        co_await Frame.Delay(0.1, WhileInUse());
    }
    co_await PopupUtility::ShowAsync<Match3DInfoPopup>(Match3DNews::Complete);
    // He may have gone elsewhere while the popup was open, and must not be taken away from there.
    here.ThrowIfCancelled();
    SwitchSceneManager::SwitchPage(PageType::Level);
}

/// He sees the whole road, then how the game goes, and then where it begins.
Task<> Match3DLevelPage::Teach(Cancellation::Token here)
{
    LogHelper::SendVerboseLog("Match3DLevelPage.ShowTutorial");
    {
        const ScreenMultiLock lock;
        co_await levelMap->ShowWholeWay();
    }
    co_await PopupUtility::ShowAsync<Match3DEventTutorialPopup>();
    here.ThrowIfCancelled();
    UITutorial::Step begins;
    // The play button itself stays open to his touch on the mask, with the finger beside it.
    begins.showOnMask = playButton;
    begins.enableTouchOnMask = true;
    begins.fingerPosition = playButton->Position() + Vector3(60, -30, 0);
    begins.fingerRotation = 180;
    co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>({begins});
    here.ThrowIfCancelled();
    // Comes last, so that a lesson that was broken off begins again on the next visit.
    Match3DEventController::Instance().CheckedTutorial = true;
}

/// The level gets its sweet, which sends a trail to the bar. That moves on, and a chest that was reached opens.
Task<> Match3DLevelPage::ShowLevelClearAnimation()
{
    LogHelper::SendVerboseLog("Match3DLevelPage.ShowLevelClearAnimation");
    // The controller has counted the win already, so the level that was won has the index cleared
    // - 1.
    const int cleared = Match3DEventController::Instance().Cleared();
    const RewardLadder& ladder = Match3DEventController::Instance().Chests();
    {
        const ScreenMultiLock lock;
        co_await Frame.Delay(0.5, WhileInUse());
        levelMap->ShowClearEffect(cleared - 1);
        co_await Frame.Delay(0.3, WhileInUse());
        const Vector3 goal = progress->GetNode().Position();
        // Without a trail there is nothing to wait for, and the rest goes on.
        if (const auto trail = EffectHandler::CreateEffect("Match3DEventLeveTrail", levelMap->GetTargetButton(cleared - 1).Position()))
            co_await MoveTo(trail->GetNode(), goal, 0.8f).SetEase(EaseKind::InOutQuad).Ended();
        EffectHandler::CreateEffect("Match3DEventLeveTrailGoal", goal);
        PunchScale(progress->GetNode(), {0.15f, 0.15f, 0}, 0.2f, 1);
    }
    LogHelper::SendVerboseLog("Match3DEvent.Match3DEventProgressView.UpdateBarAsync Start");
    co_await progress->UpdateBarAsync(cleared, Match3DEventController::MaxLevelCount, 0.7f);
    // A level reaches one chest at most. From 9 to 10 cleared StepAt goes from 1 to 2, so before
    // is 1, which is the index of the second chest.
    if (const int before = ladder.StepAt(cleared - 1); before < ladder.StepAt(cleared))
        co_await NameFailure("Match3DEventGainItemPopup.OpenChest : ", OpenChest(before));
    else
    {
        const ScreenMultiLock lock;
        co_await Frame.Delay(0.2, WhileInUse());
    }
    DrawChests(cleared);
    LogHelper::SendVerboseLog("Match3DEvent.Match3DEventProgressView.UpdateBarAsync End");
    levelMap->RefreshButton(cleared);
    // After the last level there is no next one to celebrate or name.
    if (Match3DEventController::Instance().IsComplete()) co_return;
    levelButtonClearParticle->Play();
    VibrationHelper::VibrateLevel2();
    NameLevel(cleared);
}

/// It leaps at the player before it opens. What is in it is his already.
Task<> Match3DLevelPage::OpenChest(int step)
{
    constexpr float height = 250, seconds = 0.5f, size = 4;
    const Ref<Node> chest(&chests.at(size_t(step))->GetNode());
    // The leap changes both, so they are kept to put the chest back into its place.
    const Vector3 place = chest->LocalPosition(), scale = chest->Scale();
    {
        const ScreenMultiLock lock;
        CurtainHelper::ShowAsync(Camera::Main(), 0, seconds, {chest}).Start();
        co_await Sequence::Make()
            .Append(JumpTo(*chest, {}, height, seconds).SetEase(EaseKind::OutSine))
            .Join(ScaleTo(*chest, size, seconds))
            .SetTarget(*chest)
            .Ended();
    }
    const RewardInfos& rewards = Match3DEventController::Instance().Chests().steps.at(size_t(step)).rewards;
    const Task<> opening = EventStartRewardPopup::ShowBooked({.title = "Rewards",
                                                              .where = Match3DEventController::Instance().Origin,
                                                              .chestRewards = Extensions::SetCoinRewardOnCenter(rewards, true),
                                                              .isChestByCount = true},
                                                             "Match3DEventGainItemPopup");
    // Hidden first, so that he does not see it jump back. It appears again when the popup is done.
    chest->SetActive(false);
    chest->SetLocalPosition(place);
    chest->SetScale(scale);
    co_await NameFailure("Match3DEventGainItemPopup.ShowAnimateGainAndClose : ", opening);
    chest->SetActive(true);
    chests[size_t(step)]->AnimCheck().Start();
}

void Match3DLevelPage::OnClickPlay()
{
    LogHelper::SendVerboseLog("Match3DLevelPage.OnClickLevelButton");
    // The number runs on through the episodes, as Level::Load takes it; in the second one it
    // starts at 20.
    const int next = Match3DEventController::Instance().NextLevel();
    if (Match3DEventController::Instance().IsComplete()) return;
    if (!Q7NModule::HeartSystem::HeartSystemHelper::IsAnyHeart()) return PopupUtility::Show<HeartPurchasePopup>();
    // A level that cannot be loaded leaves the optional empty, and he stays on the road.
    const auto box = Guard([&] { return std::optional(Match3D::Level::Load(next)); });
    if (!Assertion::Check(bool(box), fmt::format("Match3DLevelPage levelData != null {0}", next))) return;
    SwitchSceneManager::SwitchPage<Match3DPlayPage>(Match3DPlayParam{next, *box});
}

void Match3DLevelPage::OnClickLesson()
{
    LogHelper::SendVerboseLog("Match3DLevelPage.OnClickTutorial");
    PopupUtility::Show<Match3DEventTutorialPopup>();
}

Task<> Match3DLevelPage::GoBack()
{
    LogHelper::SendVerboseLog("Match3DLevelPage.OnClickBack");
    const bool isOver = !Match3DEventController::Instance().Season.Current();
    // Once the weekend is over, he has to confirm the farewell; if he does not, he stays on the
    // road. While it runs, he goes at once.
    if (isOver && !co_await PopupUtility::ShowAsync<Match3DFinishPopup>()) co_return;
    SwitchSceneManager::SwitchPage(PageType::Level);
}

}
