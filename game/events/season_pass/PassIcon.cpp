#include "game/events/season_pass/PassIcon.h"

#include "game/analytics/NamedFailure.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/entry_tasks/Invitations.h"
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

/// Those that he has seen open doors need not come in any more, perhaps on another phone of his.
static int KeysThatHaveArrived()
{
    const PassRecord& record = PassEvent::Instance().Record();
    return std::min(std::max(record.IconKeys(), record.ShownKeys()), PassEvent::Instance().Keys());
}

Task<> PassIcon::RedrawAsync()
{
    co_await EventIcon::RedrawAsync();
    if (!IsAlive() || isMoving || !CanShow()) co_return;
    const PassEvent& pass = PassEvent::Instance();
    const int keys = KeysThatHaveArrived();
    hasOpened = hasOpened && pass.Record().NewKeys() > 0;
    openSign->SetActive(hasOpened);
    timer->SetActive(!hasOpened);
    badge->Show(pass.Count(PassEvent::Door::Ready, keys));
    if (!hasOpened) co_await Fill(keys, 0);
}

Task<> PassIcon::Fill(int keys, float duration)
{
    const RewardLadder& ladder = PassEvent::Instance().Ladder();
    const int door = ladder.ShownStepAt(keys);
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
    const int before = KeysThatHaveArrived(), now = pass.Keys();
    pass.Record().IconKeys = now;
    co_await arrival->JumpIn(now - before);
    token.ThrowIfCancelled();
    const RewardLadder& ladder = pass.Ladder();
    const int door = ladder.ShownStepAt(before), goal = ladder.GetTier(door).goal, full = ladder.GoalBefore(door) + goal;
    const auto secondsFor = [&](int keys) { return float(keys) / float(goal); }; // the whole gauge takes one
    if (ladder.StepAt(now) == door) co_return co_await Fill(now, secondsFor(now - before));
    if (!hasOpened) co_await gauge->UpdateBarAsync(goal, goal, secondsFor(full - before));
    hasOpened = true;
}
