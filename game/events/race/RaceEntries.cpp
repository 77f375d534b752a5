/*
 * Puts the race into the lobby and into the push notices. Static entries add an icon to the side
 * bar and a tile to the event tab, hook the icon into the animations after a gain, and register
 * two reminders. The icon stays hidden until Race raises Changed for the first time, which
 * Initialize may bring about by a Refresh. After a gain AnimateGain flies a balloon into the icon,
 * then News compares the new rank with lastRank and Say puts the words in a bubble.
 */
#include "engine/input/Input.h"
#include "game/analytics/LogHelper.h"
#include "game/app/ConstantText.h"
#include "game/data/QualitySettingHandler.h"
#include "game/data/SimpleSound.h"
#include "game/events/common/ContestViews.h"
#include "game/events/race/Race.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/notifications/GamePushes.h"
#include "game/Prelude.h"
#include "game/ui/EffectHandler.h"

namespace Custom
{

// The lambda gives the icon's name as plain text, so the compiler does not notice if the class is
// renamed and this is not.
static const ListEntry hasIcon(SideBarController::Icons, 40, [] { return "MerrikRaceIcon"; });
static const ListEntry hasTile(TabEvent::Widgets, 40, [] { return "RaceEventWidget"; });

/// At the edge of the lobby. A balloon joins it after a level that raised the player's.
class MerrikRaceIcon final : public ContestIcon
{
    DESCRIBE(MerrikRaceIcon, ContestIcon, arriving, iconRoot, news)

public:
    // The flag is static: an icon that is built again later in the same run can show at once,
    // without waiting for Changed.
    bool CanShow() const override { return isIconInitialized && ContestIcon::CanShow(); }
    bool CanShowLockIcon() const override { return isIconInitialized && race.IsJoinable() && !race.IsUnlocked(); }
    Task<> RedrawAsync() override;

    void Initialize() override
    {
        ContestIcon::Initialize();
        // On a low-spec Android device nothing is asked from here, and the icon waits for a
        // Changed that something else brings about.
        if (!Optimization::QualitySettingHandler::IsLowSpecAndroidDevice()) race.Refresh().Start();
    }

protected:
    void OnCreated() override
    {
        race.Changed.Add(*this, [] { isIconInitialized = true; });
        ContestIcon::OnCreated();
        arriving->SetActive(false);
    }
    void OnDisabled() override
    {
        ContestIcon::OnDisabled();
        // The parent of the text is the bubble that Say opens. Hidden here, it cannot still stand
        // open when the icon is enabled again.
        news->GetNode().Parent()->SetActive(false);
    }
    Task<> AnimateGain() override;

private:
    std::string News(int rank) const;
    Task<> Say(std::string words);

    Race& race = *Race::Instance();
    Weak<Node> arriving, iconRoot;
    Weak<Text> news;
    static inline int lastRank = 0; // when it last had news
    static inline bool isIconInitialized = false; // the service has been asked since the start
};
REGISTER(MerrikRaceIcon)

static const ListEntry showsTheClimb(IconGainAnimations::Icons, 40, [](Ref<IconGainAnimations> run)
{ return ContestIcon::ShowGain(run, SideBarController::GetIcon<MerrikRaceIcon>()); });

/// Without his own balloon there is nothing to tell of a race.
Task<> MerrikRaceIcon::RedrawAsync()
{
    co_await ContestIcon::RedrawAsync();
    // The icon may be gone after the wait, so IsAlive has to come before all else.
    if (!IsAlive() || !CanShow() || race.GetState() == Contest::State::NotJoined || race.MyRow()) co_return;
    LogHelper::SendAssertLog("MerrikRaceIcon.SetData", fmt::format("myItemData is null!! | State: {}", NameOf(race.GetState())));
    GetNode().SetActive(false);
}

// The balloon grows beside the icon, leaves at 0.5 s and lands at 0.5 + 0.35 = 0.85 s, just as the
// icon begins to dip to 0.9. At 1.15 s the icon swells back, and with it come the effect, the
// sound and the new place.
Task<> MerrikRaceIcon::AnimateGain()
{
    arriving->SetActive(true);
    arriving->SetLocalPosition({140, 0, 0});
    arriving->SetScale(0);
    Tween& arrival = Sequence::Make()
                         .Append(ScaleTo(*arriving, 1, 0.3f).SetEase(EaseKind::OutBack))
                         .Insert(0.5f, JumpLocalTo(*arriving, {}, 70, 0.35f))
                         .Insert(0.5f, ScaleTo(*arriving, 0, 0.5f).SetEase(EaseKind::InCubic))
                         .Insert(0.85f, ScaleTo(*iconRoot, 0.9f, 0.3f).SetEase(Ease(EaseKind::OutBack, 5)))
                         .Insert(1.15f, ScaleTo(*iconRoot, 1, 0.3f).SetEase(Ease(EaseKind::OutBack, 5)))
                         .CallAt(1.15f, [this]
    {
        EffectHandler::CreateEffect("AppearIcon", iconRoot, GetNode().Position());
        SimpleSound::Play("sfx_reward_chest_get_item");
        ShowPlace();
    }).SetTarget(*this);
    gain = arrival;
    co_await arrival.Ended();

    const auto mine = race.MyRow();
    if (!IsAlive() || !mine || news->GetNode().IsActive()) co_return;
    const std::string words = News(mine->Rank);
    // Must follow News, which compares against the old value. It is kept even if there were no
    // words, so the next fall is measured from here.
    lastRank = mine->Rank;
    if (!words.empty()) Say(words).Start();
}

/// Until the next touch, or for three seconds.
Task<> MerrikRaceIcon::Say(std::string words)
{
    co_await Frame.Delay(0.2, WhileEnabled());
    Node& bubble = *news->GetNode().Parent();
    news->SetText(words);
    bubble.SetActive(true);
    bubble.SetScale(0);
    SimpleSound::Play("earn_block");
    Tween& growth = ScaleTo(bubble, 1, 0.3f).SetEase(EaseKind::OutBack);
    gain = growth;
    co_await growth.Ended();
    // The count is in frames: 180 are three seconds at 60 frames a second.
    co_await Frame.Until([frames = 180]() mutable { return frames-- == 0 || Input::IsAnyDown(); }, WhileEnabled());
    gain = ScaleTo(bubble, 0, 0.25f).SetEase(EaseKind::InBack).OnComplete([&bubble] { bubble.SetActive(false); }).SetTarget(bubble);
}

// The caller must have checked MyRow. The first match wins: with a goal of 15, a score of 14 is
// "almost there" even in first place. A fall from 2 to 4 is told, a rise from 4 to 2 gives an
// empty string, and so does a lastRank of 0, which means no earlier rank in this run.
std::string MerrikRaceIcon::News(int rank) const
{
    using enum Const::ConstantTextKey;
    if (race.MyRow()->Score == race.Goal() - 1) return Const::Text::GetLocalizedString(BalloonRaceIconAlmostThere);
    if (rank == 1) return Const::Text::GetLocalizedString(BalloonRaceIconLead);
    return lastRank >= 1 && lastRank < rank ? Const::Text::GetLocalizedString(BalloonRaceIconRankDown) : "";
}

/// That a race waits for him, and that it ends in seven hours.
class RacePush final : public Q7NModule::PushCenter::PushBase
{
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        const Race& race = *Race::Instance();
        if (!race.CurrentSeason()) co_return;
        // Made local first, since Date() cuts to midnight. An end on the 20th at 10:00 gives the
        // first reminder on the 18th at 13:00 and the second on the 20th at 03:00.
        const DateTime end = race.CurrentSeason()->endTime.ToLocalTime();
        if (race.GetState() == Contest::State::NotJoined)
            co_yield PushInfoFactory::Create(PushMessageKey::BalloonRaceNotJoined, end.Date().AddDays(-2).AddHours(13));
        co_yield PushInfoFactory::Create(PushMessageKey::BalloonRaceEndSoon, end.AddHours(-7));
    }
};
static const GamePushes::Entry<RacePush> remindsOfTheRace(GamePushes::Resting);

}
