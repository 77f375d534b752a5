#include "game/events/season_pass/PassIcon.h"

#include "game/analytics/NamedFailure.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/ui/PopupUtility.h"

using namespace Engine;

REGISTER(PassIcon)

static const ListEntry hasPassIcon(SideBarController::Icons, 50, [] { return "SeasonPassIcon"; });
static const ListEntry showsNewKeys(IconGainAnimations::Icons, 30, [](Ref<IconGainAnimations> run) -> Task<bool>
{
    const Ptr<PassIcon> icon = SideBarController::GetIcon<PassIcon>();
    if (icon && icon->HasNews()) co_await run->Overlap(icon->ShowNews());
    if (PassEvent::Instance().HasNewsBelow() && Invitations::TakeTurn())
        co_await run->WithoutHurry(
            ReportFailure("CustomSeasonPassManager.CheckTutorial", PopupUtility::ShowByNameAsync("SeasonPassMainPopup")));
    co_return false;
});
static const ListEntry forgetsTheOpenedDoor(LevelPage::Leaving, 10, [] { PassEvent::Instance().Record().OpenedDoor.Forget(); });

/// Those that he has seen open doors need not come in any more, perhaps on another phone of his.
static int KeysThatHaveArrived()
{
    const PassRecord& record = PassEvent::Instance().Record();
    return std::min(std::max(record.IconKeys(), record.ShownKeys()), PassEvent::Instance().Keys());
}

/// That the icon says has opened; -1. He may have looked meanwhile, perhaps on another phone.
static int OpenedDoor()
{
    const PassRecord& record = PassEvent::Instance().Record();
    const int door = record.OpenedDoor();
    return door < PassEvent::Instance().Ladder().StepAt(record.ShownKeys()) ? -1 : door;
}

Task<> PassIcon::RedrawAsync()
{
    co_await EventIcon::RedrawAsync();
    if (!IsAlive() || isMoving || !CanShow()) co_return;
    const PassEvent& pass = PassEvent::Instance();
    const int keys = KeysThatHaveArrived(), openedDoor = OpenedDoor();
    const bool hasOpened = openedDoor >= 0;
    openSign->SetActive(hasOpened);
    timer->SetActive(!hasOpened);
    badge->Show(pass.Count(PassEvent::Door::Ready, keys));
    co_await Fill(hasOpened ? openedDoor : pass.Ladder().ShownStepAt(keys), keys, 0);
}

/// No further than it takes to open the door.
Task<> PassIcon::Fill(int door, int keys, float duration)
{
    const RewardLadder& ladder = PassEvent::Instance().Ladder();
    co_await gauge->UpdateBarAsync(keys - ladder.GoalBefore(door), ladder.GetTier(door).goal, duration);
}

bool PassIcon::HasNews() const { return CanShow() && KeysThatHaveArrived() < PassEvent::Instance().Keys(); }

Task<> PassIcon::ShowNews()
{
    isMoving = true;
    co_await ReportFailure("CustomSeasonPassManager.AnimGainNormal", MoveNews());
    isMoving = false;
    if (IsAlive()) co_await RedrawAsync();
}

Task<> PassIcon::MoveNews()
{
    const Cancellation::Token token = WhileInUse();
    const PassEvent& pass = PassEvent::Instance();
    const RewardLadder& ladder = pass.Ladder();
    const int before = KeysThatHaveArrived(), now = pass.Keys(), door = ladder.ShownStepAt(before);
    const bool wasFull = OpenedDoor() >= 0;
    pass.Record().IconKeys = now;
    if (!wasFull && ladder.StepAt(now) > door) pass.Record().OpenedDoor = door;
    co_await arrival->JumpIn(now - before);
    token.ThrowIfCancelled();
    if (wasFull) co_return;
    const int goal = ladder.GetTier(door).goal, used = std::min(now, ladder.GoalBefore(door) + goal) - before;
    co_await Fill(door, now, float(used) / float(goal)); // the whole gauge takes a second
}
