/*
 * Builds the title from the translated word and the number, as in "Level 12", and drops it when
 * there is no text to hold it.
 */
#include "game/flow/level_popups/widgets/TitleHolder.h"

#include "game/Prelude.h"

REGISTER(TitleHolder)

std::string TitleHolder::TitleOf(int levelIndex) { return fmt::format("{} {}", Localized("Level"), levelIndex); }

void TitleHolder::SetTitle(std::string titleText)
{
    if (levelIndexText) levelIndexText->SetText(std::move(titleText));
}
