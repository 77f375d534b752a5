/*
 * Shows the level at which a feature opens, on a banner and on a button that answers a tap only
 * with a sound.
 */
#include "game/ui/EventLocks.h"

#include "engine/scene/Node.h"
#include "foundation/utility/StringExtension.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"

REGISTER(EventLockBanner)
REGISTER(EventLockButton)

void EventLockBanner::SetActive(bool isActive, int unlockLevelIndex)
{
    GetNode().SetActive(isActive);
    // The number of levels to clear is one below the level shown: 19 gives Lv.20.
    if (isActive) unlockText->SetText(fmt::format("Lv.{0}", unlockLevelIndex + 1));
}

void EventLockButton::SetActive(bool isActive, int unlockLevelIndex)
{
    GetNode().SetActive(isActive);
    if (isActive)
        levelText->SetText(
            Q7NModule::Utility::Replace(Localized("POPUP_READY_CHARACTER_UNLOCK_LEVEL"), "[level]", std::to_string(unlockLevelIndex + 1)));
}

void EventLockButton::OnClickSelf() { SimpleSound::Play("block_miss"); }
