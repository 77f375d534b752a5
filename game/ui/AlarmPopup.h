#pragma once

#include "game/ui/Popup.h"

/// Shows the text that it is opened with; without one, that of its template.
class AlarmPopup : public Popup<std::optional<std::string>>
{
    DESCRIBE(AlarmPopup, BasePopupHandler, descText)

public:
    bool HandleClickOutside() const override { return true; }
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

private:
    Engine::Weak<Engine::Text> descText;
};
