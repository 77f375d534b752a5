/*
 * Shows the sundae, its gauge and its chests, first as the player last saw them and then counting
 * up to what he has earned. OnWillEnter draws from the counted scoops, CountUp adds the others one
 * by one and stops at each full chest to have it opened, and AddToSundae plays the new stage. The
 * member stage links them: it says how much of the sundae is already drawn. Leaving settles the
 * season if nothing is owed.
 */
#include "game/events/ultimate_sundae/UltimateSundaePopup.h"

#include "engine/core/Clock.h"
#include "game/data/SimpleSound.h"
#include "game/events/ultimate_sundae/UltimateSundae.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"
#include "game/ui/EventLocks.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

REGISTER(UltimateSundaePopup)

auto UltimateSundaePopup::Samples() const -> std::vector<Sample>
{
    // Captures by value, because the sample is run after these arguments are gone.
    const auto of = [](int earned, int opened, bool isOver = false)
    { return Sample({}, [=] { Sundae().Pretend(earned, opened, earned, isOver); }); };
    // Any season would do, as LadderOf ignores its index.
    const int first = Sundae().LadderOf(1).GoalBefore(1), all = Sundae().LadderOf(1).TotalGoal();
    return {of(2, 0), of(first, 1), of(all - 1, 2, true), of(all, 3)};
}

/// All scoops reach up to the last chest, and the last stage of the sundae fills the rest.
static constexpr float UpToLastChest = 0.95f;

// Of 60 scoops, 30 fill 0.475 and all 60 fill 0.95. The full 1 is set apart by the callers.
static float FillOf(int scoops) { return UpToLastChest * float(scoops) / float(Sundae().Ladder().TotalGoal()); }

void UltimateSundaePopup::OnWillEnter()
{
    const RewardLadder& ladder = Sundae().Ladder();
    // Capped, so that the test for a full gauge below can compare for equality.
    const int counted = std::min(Sundae().Progress().Counted(), ladder.TotalGoal());
    Sundae().HasNewChest = false;
    DrawWords();
    PlaceChests();
    stage = ladder.StepAt(counted);
    glass->Play(fmt::format("{:02}idle", stage));
    gauge->ChangeImmediately(counted == ladder.TotalGoal() ? 1 : FillOf(counted));
    SideBarController::RedrawAll();
}

void UltimateSundaePopup::DrawWords()
{
    const RewardLadder& ladder = Sundae().Ladder();
    const int earned = Sundae().Progress().Earned(), step = ladder.ShownStepAt(earned);
    const SeasonPhase phase = Sundae().Phase();
    const bool isOver = phase == SeasonPhase::Owing || phase == SeasonPhase::Closed, isFull = earned >= ladder.TotalGoal();
    const bool isLocked = Custom::PlayerInfo::HighestClearedLevelIndex() < Sundae().UnlockLevel; // whether or not it is open today
    description->SetText(Localized(isOver ? "Custom_UltimateSundae_EndDescription" : "Custom_UltimateSundae_ProgressDescription"));
    remaining->SetActive(!isFull && phase == SeasonPhase::Running); // else no level brings a scoop
    complete->SetActive(isFull);
    // With 10 as the goal and 7 earned, 3 scoops are missing; a normal and a hard level make that
    // 2 levels. At zero neither text is written.
    const int levels = Sundae().LevelsFor(ladder.GoalBefore(step + 1) - earned);
    if (levels > 1) remainingText->SetText(Localized("Custom_UltimateSundae_RemainLevel", levels));
    else if (levels == 1) remainingText->SetText(Localized("Custom_UltimateSundae_RemainOneLevel"));
    playText->SetText(Localized(isOver ? "Continue" : "Play"));
    playButton->SetActive(!isLocked);
    lockButton->SetActive(isLocked, Sundae().UnlockLevel);
}

/// Each stands beside the gauge where its step ends.
void UltimateSundaePopup::PlaceChests()
{
    const RewardLadder& ladder = Sundae().Ladder();
    const float height = gauge->GetNode().Size().x;
    for (int step = 0; step < int(chests.size()); ++step)
    {
        Node& chest = chests[size_t(step)]->GetNode();
        // Uses the same FillOf as the gauge, so a chest stands just where the filling reaches its
        // goal. The gauge's length is its x size, though it is laid out upwards here.
        chest.SetAnchoredPosition({chest.AnchoredPosition().x, height * FillOf(ladder.GoalBefore(step + 1)), 0});
        chests[size_t(step)]->Draw(Sundae(), step);
    }
}

/// A chest that was reached and is closed opens first, however far was counted before. One that cannot be opened waits for another time.
Task<> UltimateSundaePopup::CountUp()
{
    constexpr float secondsForTheRest = 0.12f, secondsPerScoop = UpToLastChest * secondsForTheRest;
    const Cancellation::Token token = WhileInUse();
    const RewardLadder& ladder = Sundae().Ladder();
    LadderProgress& progress = Sundae().Progress();
    int counted = progress.Counted();
    // Blocks input while counting. It is lifted for the chest's popup and taken again after it,
    // and any way out of the method releases it.
    std::optional<ScreenMultiLock> lock(std::in_place);
    while (!token.IsCancelled())
    {
        const int step = Sundae().RewardReceivedCount();
        if (Sundae().AvailableRewardCount() > 0 && counted >= ladder.GoalBefore(step + 1))
        {
            // Stored before the chest opens, so that leaving there does not make the same scoops
            // count again.
            progress.Counted = counted;
            // The stage is already drawn if these scoops were counted at an earlier visit.
            if (stage <= step)
            {
                const Task<> fillsTheRest = counted == ladder.TotalGoal() ? gauge->ChangeAsync(1, secondsForTheRest) : Task<>::Done();
                co_await AddToSundae(step);
                co_await fillsTheRest;
            }
            lock.reset();
            co_await ChestPopup::ShowOf(Sundae());
            // An unchanged number means that the chest stayed closed. Going on would offer the
            // same one again and again.
            if (token.IsCancelled() || Sundae().RewardReceivedCount() == step) co_return;
            lock.emplace();
            chests.at(size_t(step))->MarkOpened().Start();
            // Back to the top without counting, for the next chest may have been reached too.
            continue;
        }
        if (counted >= std::min(progress.Earned(), ladder.TotalGoal())) break;
        ++counted;
        SimpleSound::Play("tier_up", false, 0);
        co_await gauge->ChangeAsync(FillOf(counted), secondsPerScoop);
    }
    // If the popup goes away in the middle, the old number stays and the next visit counts from
    // there.
    if (!token.IsCancelled()) progress.Counted = counted;
}

Task<> UltimateSundaePopup::AddToSundae(int step)
{
    constexpr double throwing = 0.5;
    // Set before the first wait, so that the stage counts as drawn from here on. Step 0 plays
    // "01".
    stage = step + 1;
    chick->SetTrigger("booster");
    co_await Frame.Delay(throwing, WhileInUse());
    SimpleSound::Play("magichat_knock");
    glass->Play(fmt::format("{:02}", stage));
    co_await glass->StateEnded();
}

// OpenStartPopup and IntroduceSeason receive this as wantsToPlay; ShowScreen drops it.
void UltimateSundaePopup::OnClickPlay() { Close(true); }

void UltimateSundaePopup::OnDidLeave()
{
    // Only now, as the popup draws from this season's progress while it is open. A new season is
    // left to BeginIfDue.
    Sundae().SettleIfNothingIsOwed();
    SideBarController::RedrawAll();
}
