#include "game/events/hero_rush/HeroRushIcon.h"

#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/events/hero_rush/HeroRushPopups.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/event_tab/EventWidget.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/notifications/GamePushes.h"
#include "game/Prelude.h"
#include "game/ui/tutorial/Step.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

REGISTER(HeroRushIcon)

static const ListEntry hasIcon(SideBarController::Icons, 50, [] { return "HeroRushIcon"; });
static const ListEntry hasTile(TabEvent::Widgets, 50, [] { return "HeroRushEventItem"; });
static const ListEntry showsTheRise(IconGainAnimations::Icons, 60, [](Ref<IconGainAnimations> run) -> Task<bool>
{
    const HeroRush& rush = *HeroRush::Instance();
    const Ptr<HeroRushIcon> icon = SideBarController::GetIcon<HeroRushIcon>();
    if (std::exchange(HeroRush::Instance()->HasScored, false) && rush.GetState() == Contest::State::Progressing && icon &&
        icon->GetNode().IsActive())
        co_await run->Overlap(icon->AnimateGain());
    co_return false;
});

void HeroRushIcon::OnCreated()
{
    rush.Changed.Add(*this, [] { SideBarController::RedrawAll(); });
}

Task<> HeroRushIcon::RedrawAsync()
{
    co_await SideBarIcon::RedrawAsync();
    if (!IsAlive() || !CanShow()) co_return;
    const auto mine = rush.MyRow();
    const bool hasPrize = rush.GetState() == Contest::State::Finished && mine && !rush.RewardsFor(mine->Rank).empty();
    prize->SetActive(hasPrize);
    timer->GetNode().SetActive(!hasPrize);
    timer->CountDown([] { return HeroRush::Instance()->RemainTime(); });
    const bool waitsForItsLeap = rush.HasScored && mine && mine->Rank < shownRank;
    if (mine && !waitsForItsLeap) ShowPlace(mine->Rank);
}

void HeroRushIcon::ShowPlace(int rank)
{
    place->SetText(rank < 1 ? "-" : fmt::format("#{}", rank));
    shownRank = rank;
}

/// The hero crouches, leaps up and lands on his new place.
Task<> HeroRushIcon::AnimateGain()
{
    constexpr float landing = 1.2f;
    const Q7NModule::Core::ScreenMultiLock lock;
    Tween& jump = Sequence::Make()
                      .Append(ScaleTo(*figure, {1.15f, 0.8f, 1}, 0.35f).SetEase(EaseKind::OutQuad))
                      .Append(ScaleTo(*figure, {0.9f, 1.15f, 1}, 0.15f).SetEase(EaseKind::OutQuad))
                      .Insert(0.4f, JumpLocalTo(*figure, figure->LocalPosition(), 60, 1, landing - 0.4f).SetEase(EaseKind::Linear))
                      .Insert(landing, ScaleTo(*figure, {1.2f, 0.8f, 1}, 0.1f))
                      .Append(ScaleTo(*figure, 1, 0.3f).SetEase(EaseKind::OutBack))
                      .CallAt(landing, [this]
    {
        SimpleSound::Play("icon_badge");
        VibrationHelper::VibrateLevel2();
        ShowPlace(rush.MyRow() ? rush.MyRow()->Rank : -1);
    }).SetTarget(*this);
    leap = jump;
    co_await jump.Ended();
}

// ---- what a tap opens

void HeroRushIcon::OnClick()
{
    UITutorial::SetTrigger("HeroRushIcon");
    visit = rush.Open();
}

Task<bool> HeroRushIcon::ShowTheWay()
{
    if (!co_await SideBarController::PointAt([] { return SideBarController::GetIcon<HeroRushIcon>(); }, "HeroRushIcon")) co_return false;
    const Ref<HeroRushIcon> icon(SideBarController::GetIcon<HeroRushIcon>());
    if (icon) co_await icon->visit;
    co_return true;
}

/// The tile in the event tab.
class HeroRushEventItem final : public TimedPlayableEventWidget
{
    DESCRIBE(HeroRushEventItem, TimedPlayableEventWidget, timer)

public:
    std::string EventName() const override { return "HERO_RUSH_TITLE"; }
    bool CanShow() const override { return HeroRush::Instance()->HasJoined() || HeroRush::Instance()->IsJoinable(); }
    int UnlockLevel() const override { return HeroRush::UnlockLevel; }
    TimeSpan RemainTime() const override { return HeroRush::Instance()->RemainTime(); }
    void OpenWhenUnlock() override { HeroRush::Instance()->Open().Start(); }
    void OpenWhenLock() override { PopupUtility::Show<HeroRushTutorialPopup>(); }

    void SetView() override
    {
        TimedPlayableEventWidget::SetView();
        timer->CountDown([] { return HeroRush::Instance()->RemainTime(); });
    }

private:
    Weak<CountdownText> timer;
};
REGISTER(HeroRushEventItem)

/// That it ends in seven hours.
class HeroRushPush final : public Q7NModule::PushCenter::PushBase
{
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        const HeroRush& rush = *HeroRush::Instance();
        if (rush.GetState() == Contest::State::Progressing && rush.CurrentSeason())
            co_yield PushInfoFactory::Create(PushMessageKey::HeroRushEndSoon, rush.CurrentSeason()->endTime.ToLocalTime().AddHours(-7));
    }
};
static const GamePushes::Entry<HeroRushPush> remindsOfTheEnd;

}
