#include "game/flow/level_popups/ReadyPopup.h"

#include "game/Prelude.h"

REGISTER(ReadyPopup)

void ReadyPopup::OnWillEnter() { levelText->SetText(Localized("LEVEL_NUMBER", Param())); }
