/*
 * Plays a counted thing's arrival: it pops up at its start, flies in an arc to this node and sets
 * off the icon's bounce. JumpIn does not wait for that bounce to end.
 */
#include "game/events/common/IconArrival.h"

#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/ui/EffectHandler.h"

REGISTER(IconArrival)

Task<> IconArrival::JumpIn(int gained)
{
    thing->SetActive(true);
    thing->SetLocalPosition(start);
    thing->SetScale(0);
    count->SetText(fmt::format("+{}", gained));
    const auto arrive = [this]
    {
        thing->SetActive(false);
        SimpleSound::Play(sound);
        VibrationHelper::VibrateLevel2();
        Bounce().Start();
    };
    // The rise takes 0.4 * 0.35 = 0.14 s and ends at 0.44 s, just where the inserted fall begins.
    // The fall's 0.21 s end at 0.65 s together with the move along X, so both axes reach zero at
    // once.
    constexpr float appear = 0.2f, pause = 0.1f, flight = 0.35f, height = 60;
    return Sequence::Make()
        .Append(ScaleTo(*thing, 1, appear).SetEase(EaseKind::OutBack))
        .Wait(pause)
        .Append(MoveLocalTo(*thing, Axis::X, 0, flight).SetEase(EaseKind::OutQuad))
        .Join(MoveLocalTo(*thing, Axis::Y, start.y + height, 0.4f * flight).SetEase(EaseKind::OutCirc))
        .Insert(appear + pause + 0.4f * flight, MoveLocalTo(*thing, Axis::Y, 0, 0.6f * flight).SetEase(EaseKind::InCubic))
        .Call(arrive)
        .SetTarget(*this)
        .Ended();
}

Task<> IconArrival::Bounce()
{
    EffectHandler::CreateEffect("AppearIcon", face, GetNode().Position());
    return Sequence::Make()
        .Append(ScaleTo(*face, bounce, 0.1f))
        .Append(ScaleTo(*face, 1, 0.3f).SetEase(EaseKind::OutBack))
        .SetTarget(*this)
        .Ended();
}
