#pragma once

#include "game/ui/BasePopupHandler.h"

/// Shows the text that it is opened with.
class AlarmPopup : public BasePopupHandler
{
    DESCRIBE(AlarmPopup, BasePopupHandler, descText)

public:
    bool HandleClickOutside() const override { return true; }
    void OnWillEnter(const std::any& param) override;

private:
    Engine::Weak<Engine::Text> descText;
};
