#pragma once

#include "game/ui/Popup.h"

/// For whatever cannot begin without a network.
class NoConnectionPopup final : public Popup<>
{
    DESCRIBE(NoConnectionPopup, BasePopupHandler)
};
