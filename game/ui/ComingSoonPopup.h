#pragma once

#include "game/ui/Popup.h"

/// No further level is there yet.
class ComingSoonPopup : public Popup<>
{
    DESCRIBE(ComingSoonPopup, BasePopupHandler)
};
