#include "game/ui/AlarmPopup.h"

REGISTER(AlarmPopup)

void AlarmPopup::OnWillEnter(const std::any& param)
{
    BasePopupHandler::OnWillEnter(param);
    if (const auto* text = std::any_cast<std::string>(&param)) descText->SetText(*text);
}
