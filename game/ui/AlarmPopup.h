#pragma once

#include "game/ui/Popup.h"

struct Alarm
{
    std::string text;
    std::string mishap = "DroppedIceCream"; // the picture of what went wrong
};

/// Tells of a mishap; when it is opened without one, of that in its template.
class AlarmPopup : public Popup<std::optional<Alarm>>
{
    DESCRIBE(AlarmPopup, BasePopupHandler, descText, mishap)

public:
    bool HandleClickOutside() const override { return true; }
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

private:
    Weak<Text> descText;
    Weak<Image> mishap;
};
