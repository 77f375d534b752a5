/*
 * Answers whether two of the characters may join a given level. One is barred from the levels
 * listed in a text asset, which is read at the first question and then kept; the other needs his
 * unlock level and master standing.
 */
#include "game/boosters/characters/CharacterBoosterChecker.h"

#include "engine/resources/Resources.h"
#include "foundation/utility/TimeTracker.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/EventStanding.h"

#include <sstream>

using namespace Custom;

bool CharacterBoosterChecker::CanUseZoduv(int level)
{
    // A failed load leaves this unset, so the next call tries again.
    if (!unavailableZoduvLevels)
    {
        const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("CharacterBoosterChecker.LoadData");
        unavailableZoduvLevels = LoadData();
    }
    return unavailableZoduvLevels && !unavailableZoduvLevels->contains(level);
}

bool CharacterBoosterChecker::CanUseMaster(int level)
{
    return CharacterBoosterHelper::IsUnlock(CustomCharacterBoosterIndex::Rainbow, level) && EventStanding::IsMaster;
}

std::optional<std::set<int>> CharacterBoosterChecker::LoadData()
{
    const Ref<TextAsset> asset = Resources::Load<TextAsset>(AssetName);
    return asset ? std::optional(ParseLevels(asset->text)) : std::nullopt;
}

std::set<int> CharacterBoosterChecker::ParseLevels(const std::string& text)
{
    std::set<int> levels;
    // getline drops an empty last piece, so the extra separator makes "3," report its missing
    // number.
    std::istringstream pieces(text + Split);
    for (std::string piece; std::getline(pieces, piece, Split);)
    {
        std::istringstream number(piece);
        int level = 0;
        // The second read succeeds only if something follows the number: "12a" is refused, " 12 "
        // passes.
        if (std::string rest; !(number >> level) || number >> rest)
            Q7NLogger::LogError("CharacterBoosterChecker : 형식 변환에 실패했습니다. {}", text);
        else if (!levels.insert(level).second)
            Q7NLogger::LogError("CharacterBoosterChecker : 중복된 레벨이 삽입되었습니다. {0}, {1}", level, text);
    }
    return levels;
}
