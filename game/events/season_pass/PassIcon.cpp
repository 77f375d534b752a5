#include "game/events/season_pass/PassIcon.h"

#include "game/analytics/NamedFailure.h"
#include "game/data/Extensions.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/ui/PopupUtility.h"

REGISTER(PassIcon)

static const ListEntry hasPassIcon(SideBarController::Icons, 52, [] { return "SeasonPassIcon"; });
/// The keys that open the doors come in first.
static Task<> ShowNewsBelow()
{
    const Cancellation::Token entered = Lobby::WhileEntered();
    const Ptr<PassIcon> icon = SideBarController::GetIcon<PassIcon>();
    if (icon && icon->HasNews()) co_await icon->ShowNews();
    entered.ThrowIfCancelled();
    PassEvent& pass = PassEvent::Instance();
    pass.BeginLessonIfDue();
    co_await PopupUtility::ShowByNameAsync("SeasonPassMainPopup");
    entered.ThrowIfCancelled();
    co_await GainAnimateHelper::GainRewardsIfCan(pass.Origin); // its season may have ended meanwhile
    co_await Extensions::SetMaxTime(SideBarController::RedrawAllAsync(), 1000);
}

static const ListEntry showsNewKeys(IconGainAnimations::Icons, 30, [](Ref<IconGainAnimations> run) -> Task<bool>
{
    const Ptr<PassIcon> icon = SideBarController::GetIcon<PassIcon>();
    if (PassEvent::Instance().HasNewsBelow() && Invitations::TakeTurn())
        co_await run->WithoutHurry(ReportFailure("CustomSeasonPassManager.CheckTutorial", ShowNewsBelow()));
    else if (icon && icon->HasNews()) co_await run->Overlap(icon->ShowNews());
    co_return false;
});
static const ListEntry forgetsTheOpenedDoor(Lobby::Leaving, 10, [] { PassEvent::Instance().IconShows.Forget(); });

static int KeysThatHaveArrived() { return std::max(PassEvent::Instance().Keys() - PassEvent::Instance().KeysToArrive, 0); }

/// He may have looked at the doors while the keys still came in.
static IconProgress ProgressToShow()
{
    const PassEvent& pass = PassEvent::Instance();
    if (const IconProgress kept = pass.IconShows();
        pass.IconShows.IsStored() && kept.lastTier >= pass.Ladder().StepAt(pass.Record().ShownKeys()))
        return kept;
    const int keys = KeysThatHaveArrived(), door = pass.Ladder().ShownStepAt(keys);
    return {.showAlert = false, .lastTier = door, .lastProgress = keys - pass.Ladder().GoalBefore(door)};
}

Task<> PassIcon::RedrawAsync()
{
    co_await EventIcon::RedrawAsync();
    if (!IsAlive() || isMoving || !CanShow()) co_return;
    const IconProgress progress = ProgressToShow();
    openSign->SetActive(progress.showAlert);
    ShowBadge(progress.showAlert);
    const float before = bar->Value();
    co_await Fill(progress, 0);
    const PassEvent& pass = PassEvent::Instance();
    if (pass.Record().ShownKeys() < pass.Ladder().TotalGoal()) co_return;
    bar->ChangeImmediately(before); // with all doors open it rises to its end, and the lobby does not wait for it
    bar->ChangeAsync(1, 1 - before).Start();
}

/// The treasure counts, too: it waits like any other gift. A door that has opened leaves a mark even if it needs the pass.
void PassIcon::ShowBadge(bool hasOpened)
{
    badge->Show(PassEvent::Instance().Count(PassEvent::Door::Ready, KeysThatHaveArrived()), hasOpened);
}

Task<> PassIcon::Fill(const IconProgress& progress, float duration)
{
    return gauge->UpdateBarAsync(progress.lastProgress, PassEvent::Instance().Ladder().GetTier(progress.lastTier).goal, duration);
}

bool PassIcon::HasNews() const { return CanShow() && PassEvent::Instance().KeysToArrive > 0; }

Task<> PassIcon::ShowNews()
{
    isMoving = true;
    co_await ReportFailure("CustomSeasonPassManager.AnimGainNormal", MoveNews());
    isMoving = false;
    if (IsAlive()) co_await RedrawAsync();
}

/// They fill the gauge no further than it takes to open the door.
Task<> PassIcon::MoveNews()
{
    const Cancellation::Token token = WhileInUse();
    PassEvent& pass = PassEvent::Instance();
    pass.NoteStartLevel();
    IconProgress progress = ProgressToShow();
    const int gained = pass.KeysToArrive, goal = pass.Ladder().GetTier(progress.lastTier).goal;
    co_await arrival->JumpIn(gained);
    token.ThrowIfCancelled();
    const int before = std::exchange(progress.lastProgress, std::min(progress.lastProgress + gained, goal));
    if (before < goal) co_await Fill(progress, float(progress.lastProgress - before) / float(goal)); // the whole gauge takes a second
    token.ThrowIfCancelled();
    progress.showAlert = progress.lastProgress == goal;
    pass.KeysToArrive = 0;
    pass.IconShows = progress;
    if (!progress.showAlert || badge->GetNode().IsActiveSelf()) co_return;
    ShowBadge(true);
    badgeMotion->Play("appear");
}
