#pragma once

#include "game/ui/Popup.h"

/// Shows the magic glove to players whose game was updated from before there was one. BoosterHelper::ShowUpdateGuideIfCan opens it.
class MagicGloveGuidePopup : public Popup<>
{
    DESCRIBE(MagicGloveGuidePopup, BasePopupHandler)
};
