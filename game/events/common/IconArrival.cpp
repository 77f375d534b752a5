#include "game/events/common/IconArrival.h"

#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/ui/EffectHandler.h"

using namespace Engine;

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
    };
    return Bounce(Sequence::Make()
                      .Append(ScaleTo(*thing, 1, 0.2f).SetEase(EaseKind::OutBack))
                      .Wait(0.1f)
                      .Append(JumpLocalTo(*thing, {}, 60, 1, 0.35f))
                      .Call(arrive));
}

Task<> IconArrival::Bounce(Sequence& after)
{
    return after.Call([this] { EffectHandler::CreateEffect("AppearIcon", face, GetNode().Position()); })
        .Append(ScaleTo(*face, 1.1f, 0.1f))
        .Append(ScaleTo(*face, 1, 0.3f).SetEase(EaseKind::OutBack))
        .SetTarget(*this)
        .Ended();
}
