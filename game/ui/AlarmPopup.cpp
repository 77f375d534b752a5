/*
 * Fills a popup with the words and picture of one mishap, or leaves the template's own when it is
 * opened without a parameter.
 */
#include "game/ui/AlarmPopup.h"

REGISTER(AlarmPopup)

void AlarmPopup::OnWillEnter()
{
    if (!Param()) return;
    descText->SetText(Param()->text);
    mishap->SetSprite(Param()->mishap);
}

auto AlarmPopup::Samples() const -> std::vector<Sample>
{
    const std::string text = Localized("AlarmPopupDescText");
    return {Sample(), Sample(Alarm{text, "TippedJar"}), Sample(Alarm{text, "BrokenTrophy"})};
}
