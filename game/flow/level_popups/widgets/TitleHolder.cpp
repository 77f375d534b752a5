#include "game/flow/level_popups/widgets/TitleHolder.h"

#include "game/levels/LevelKind.h"
#include "game/Prelude.h"

REGISTER(TitleHolder)

std::string TitleHolder::TitleOf(int levelIndex) { return fmt::format("{} {}", Localized("Level"), levelIndex); }

std::string TitleHolder::TitleOf(const Custom::LevelKind& kind, int levelIndex)
{
    return kind.Title ? fmt::format("{} {}", Localized("Level"), kind.Title(levelIndex)) : TitleOf(levelIndex);
}

void TitleHolder::SetTitle(std::string titleText)
{
    if (levelIndexText) levelIndexText->SetText(std::move(titleText));
}
