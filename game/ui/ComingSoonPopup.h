#pragma once

#include "game/ui/BasePopupHandler.h"

/// No further level is there yet.
class ComingSoonPopup : public BasePopupHandler
{
    DESCRIBE(ComingSoonPopup, BasePopupHandler)
};
