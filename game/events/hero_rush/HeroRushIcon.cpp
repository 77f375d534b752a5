/*
 * Puts the rush into the lobby: its icon at the side, its tile in the event tab, the leap after a
 * win and the reminder before the end. The entries register themselves at load, and the lobby
 * calls them later. Whether there is a leap to show is kept in the shared HeroRush, not in the
 * icon, since the icon may not be there.
 */
#include "game/events/hero_rush/HeroRushIcon.h"

#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/events/hero_rush/HeroRush.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/notifications/GamePushes.h"
#include "game/Prelude.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

REGISTER(HeroRushIcon)

static const ListEntry hasIcon(SideBarController::Icons, 50, [] { return "HeroRushIcon"; });
static const ListEntry hasTile(TabEvent::Widgets, 50, [] { return "HeroRushTile"; });
static const ListEntry showsTheRise(IconGainAnimations::Icons, 60, [](Ref<IconGainAnimations> run)
{
    const auto icon = SideBarController::GetIcon<HeroRushIcon>();
    if (!icon) HeroRush::Instance()->HasScored = false; // no later one shows it
    return ContestIcon::ShowGain(run, icon);
});

/// The hero crouches, leaps up and lands. Then his new place is there.
Task<> HeroRushIcon::AnimateGain()
{
    constexpr float landing = 1.2f;
    const Q7NModule::Core::ScreenMultiLock lock;
    // The leap starts at 0.4, while the stretch still runs until 0.5, and takes 0.8 so that it
    // ends at 1.2. There the squash, the sound and the vibration meet. The squash lasts 0.1, and
    // the last step follows it from 1.3 to 1.6.
    Tween& jump = Sequence::Make()
                      .Append(ScaleTo(*figure, {1.15f, 0.8f, 1}, 0.35f).SetEase(EaseKind::OutQuad))
                      .Append(ScaleTo(*figure, {0.9f, 1.15f, 1}, 0.15f).SetEase(EaseKind::OutQuad))
                      .Insert(0.4f, JumpLocalTo(*figure, figure->LocalPosition(), 60, landing - 0.4f))
                      .Insert(landing, ScaleTo(*figure, {1.2f, 0.8f, 1}, 0.1f))
                      .Append(ScaleTo(*figure, 1, 0.3f).SetEase(EaseKind::OutBack))
                      .CallAt(landing, []
    {
        SimpleSound::Play("icon_badge");
        VibrationHelper::VibrateLevel2();
    }).SetTarget(*this);
    gain = jump;
    co_await jump.Ended();
    // The lobby may have dropped the icon during the leap, and then there is no place to write.
    if (IsAlive()) ShowPlace();
}

// ---- what a tap opens

Task<> HeroRushIcon::ShowTheWay()
{
    if (!co_await SideBarController::PointAt([] { return SideBarController::GetIcon<HeroRushIcon>(); }, "HeroRushIcon")) co_return;
    // It is fetched anew, as the icon may have changed while the finger was pointing. The Ref
    // holds it for as long as the visit is awaited.
    const Ref<HeroRushIcon> icon(SideBarController::GetIcon<HeroRushIcon>());
    if (icon) co_await icon->visit;
}

/// That it ends in seven hours.
class HeroRushPush final : public Q7NModule::PushCenter::PushBase
{
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        const HeroRush& rush = *HeroRush::Instance();
        // HasJoined comes first because it also proves that there is a season to read the end
        // from. A rush that ends at 20:00 on the player's clock is announced at 13:00.
        if (rush.HasJoined() && rush.RemainTime() > TimeSpan())
            co_yield PushInfoFactory::Create(PushMessageKey::HeroRushEndSoon, rush.CurrentSeason()->endTime.ToLocalTime().AddHours(-7));
    }
};
static const GamePushes::Entry<HeroRushPush> remindsOfTheEnd(GamePushes::Resting);

}
