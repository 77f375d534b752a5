#include "engine/animation/Tween.h"
#include "engine/input/Input.h"
#include "game/app/ConstantText.h"
#include "game/data/SimpleSound.h"
#include "game/events/race/Race.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/event_tab/EventWidget.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/notifications/GamePushes.h"
#include "game/Prelude.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/time/TextTimer.h"

namespace Custom
{

static const ListEntry hasIcon(SideBarController::Icons, 40, [] { return "MerrikRaceIcon"; });
static const ListEntry hasTile(TabEvent::Widgets, 40, [] { return "RaceEventWidget"; });

/// At the edge of the lobby, with the player's place. A balloon joins it after a level that raised him.
class MerrikRaceIcon final : public TimedSideBarIcon
{
    DESCRIBE(MerrikRaceIcon, TimedSideBarIcon, place, timer, arriving, iconRoot, news, OnClick)

public:
    bool CanShow() const override { return race.IsInSight(); }
    bool CanShowLockIcon() const override { return race.IsJoinable() && !race.IsUnlocked(); }
    int UnlockLevel() const override { return Race::UnlockLevel; }
    TimeSpan RemainTimeUntilEnd() const override { return race.RemainTime(); }
    void OnClick();

    void Initialize() override
    {
        TimedSideBarIcon::Initialize();
        race.Refresh().Start();
    }
    Task<> RedrawAsync() override;
    Task<> AnimateGain();

protected:
    void OnCreated() override
    {
        race.Changed.Add(*this, [] { SideBarController::RedrawAll(); });
        arriving->SetActive(false);
    }
    void OnDisabled() override
    {
        gain.Stop(true);
        news->GetNode().Parent()->SetActive(false);
    }

private:
    std::string News(int rank) const;
    Task<> Say(std::string words);

    Race& race = *Race::Instance();
    Weak<Node> place, arriving, iconRoot;
    Weak<Text> news;
    Weak<CountdownText> timer;
    AnimationSlot gain;
    static inline int lastRank = 0; // when it last had news
};
REGISTER(MerrikRaceIcon)

static const ListEntry showsTheClimb(IconGainAnimations::Icons, 40, [](Ref<IconGainAnimations> run) -> Task<bool>
{
    const Ptr<MerrikRaceIcon> icon = SideBarController::GetIcon<MerrikRaceIcon>();
    if (std::exchange(Race::Instance()->HasScored, false) && icon && icon->GetNode().IsActive()) co_await run->Overlap(icon->AnimateGain());
    co_return false;
});

void MerrikRaceIcon::OnClick() { race.Open().Start(); }

Task<> MerrikRaceIcon::RedrawAsync()
{
    co_await SideBarIcon::RedrawAsync();
    if (!IsAlive()) co_return;
    const auto mine = race.MyRow();
    place->SetActive(CanShow() && mine);
    if (mine) place->GetBelow<Text>()->SetText(std::to_string(mine->Rank));
    timer->GetNode().SetActive(CanShow() && !CanShowLockIcon());
    timer->CountDown([] { return Race::Instance()->RemainTime(); });
}

Task<> MerrikRaceIcon::AnimateGain()
{
    arriving->SetActive(true);
    arriving->SetLocalPosition({140, 0, 0});
    arriving->SetScale(0);
    Tween& arrival = Sequence::Make()
                         .Append(ScaleTo(*arriving, 1, 0.3f).SetEase(EaseKind::OutBack))
                         .Insert(0.5f, JumpLocalTo(*arriving, {}, 70, 1, 0.35f).SetEase(EaseKind::Linear))
                         .Insert(0.5f, ScaleTo(*arriving, 0, 0.5f).SetEase(EaseKind::InCubic))
                         .Insert(0.85f, ScaleTo(*iconRoot, 0.9f, 0.3f).SetEase(Ease(EaseKind::OutBack, 5)))
                         .Insert(1.15f, ScaleTo(*iconRoot, 1, 0.3f).SetEase(Ease(EaseKind::OutBack, 5)))
                         .CallAt(1.15f, [this]
    {
        EffectHandler::CreateEffect("AppearIcon", iconRoot, GetNode().Position());
        SimpleSound::Play("sfx_reward_chest_get_item");
    }).SetTarget(*this);
    gain = arrival;
    co_await arrival.Ended();

    const auto mine = race.MyRow();
    if (!IsAlive() || !mine) co_return;
    const std::string words = News(mine->Rank);
    lastRank = mine->Rank;
    if (!words.empty()) Say(words).Start();
}

/// Until the next touch, or for three seconds.
Task<> MerrikRaceIcon::Say(std::string words)
{
    Node& bubble = *news->GetNode().Parent();
    news->SetText(words);
    bubble.SetActive(true);
    bubble.SetScale(0);
    SimpleSound::Play("earn_block");
    gain = ScaleTo(bubble, 1, 0.3f).SetEase(EaseKind::OutBack);
    co_await Frame.Until([frames = 180]() mutable { return frames-- == 0 || Input::IsAnyDown(); }, WhileEnabled());
    gain = ScaleTo(bubble, 0, 0.25f).SetEase(EaseKind::InBack);
}

std::string MerrikRaceIcon::News(int rank) const
{
    using enum Const::ConstantTextKey;
    if (race.MyRow()->Score == race.Goal() - 1) return Const::Text::GetLocalizedString(BalloonRaceIconAlmostThere);
    if (rank == 1) return Const::Text::GetLocalizedString(BalloonRaceIconLead);
    return lastRank >= 1 && lastRank < rank ? Const::Text::GetLocalizedString(BalloonRaceIconRankDown) : "";
}

/// The tile in the event tab.
class RaceEventWidget final : public TimedPlayableEventWidget
{
    DESCRIBE(RaceEventWidget, TimedPlayableEventWidget, timer)

public:
    std::string EventName() const override { return "RACE_TITLE"; }
    bool CanShow() const override { return Race::Instance()->IsInSight() || Race::Instance()->IsJoinable(); }
    int UnlockLevel() const override { return Race::UnlockLevel; }
    TimeSpan RemainTime() const override { return Race::Instance()->RemainTime(); }
    void OpenWhenUnlock() override { Race::Instance()->Open().Start(); }
    void OpenWhenLock() override { Race::Instance()->Open().Start(); }

    void SetView() override
    {
        TimedPlayableEventWidget::SetView();
        timer->CountDown([] { return Race::Instance()->RemainTime(); });
    }

private:
    Weak<CountdownText> timer;
};
REGISTER(RaceEventWidget)

/// That a race waits for him, and that it ends in seven hours.
class RacePush final : public Q7NModule::PushCenter::PushBase
{
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        const Race& race = *Race::Instance();
        if (!race.IsUnlocked() || !race.CurrentSeason()) co_return;
        const DateTime end = race.CurrentSeason()->endTime.ToLocalTime();
        if (race.GetState() == Contest::State::NotJoined)
            co_yield PushInfoFactory::Create(PushMessageKey::BalloonRaceNotJoined, end.Date().AddDays(-2).AddHours(13));
        co_yield PushInfoFactory::Create(PushMessageKey::BalloonRaceEndSoon, end.AddHours(-7));
    }
};
static const GamePushes::Entry<RacePush> remindsOfTheRace;

}
