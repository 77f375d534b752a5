#include "game/ui/AlarmPopup.h"

REGISTER(AlarmPopup)

void AlarmPopup::OnWillEnter()
{
    if (Param()) descText->SetText(*Param());
}

auto AlarmPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(), Sample("The race is over. You came third, and your prize is waiting for you in the meadow.")};
}
