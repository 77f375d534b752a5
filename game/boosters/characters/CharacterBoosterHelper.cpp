/*
 * Answers which character is unlocked, playable or recommended for a level. The unlock table in
 * CharacterBoosterData is the base of the unlock answers. There are two separate recommendations:
 * GetRecommendIndex looks into the assets by level number, while CalculateRecommendBoosterIndex
 * studies the board itself. Both end in a random character when nothing better is found.
 */
#include "game/boosters/characters/CharacterBoosterHelper.h"

#include "game/boosters/characters/CharacterBoosterChecker.h"
#include "game/data/CheatData.h"
#include "game/data/Define.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelKind.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/model/IGameController.h"
#include "platform/datasets/DataSetManager.h"

using namespace Custom;
using Characters = CustomCharacterBoosterIndex;

int CharacterBoosterHelper::GetUnlockLevel(CharacterIndex index)
{
    const std::map<int, int> levels = CharacterBoosterData::UnlockLevelByIndex();
    return levels.contains(index.Value) ? levels.at(index.Value) : -1;
}

std::optional<CharacterIndex> CharacterBoosterHelper::IsPlayerOnUnlockLevel(int clearedLevel)
{
    // Only the exact level counts. Should two characters share one, the lower index is found
    // first, since the map is sorted by character.
    for (const auto& [character, level] : CharacterBoosterData::UnlockLevelByIndex())
        if (level == clearedLevel) return CharacterIndex(character);
    return std::nullopt;
}

bool CharacterBoosterHelper::IsPlayable(CharacterIndex index, int level)
{
    // Being unlocked is not asked here; Green and Rainbow have conditions of their own, and the
    // others pass at any level.
    if (index == Characters::Green) return CharacterBoosterChecker::CanUseZoduv(level);
    return index != Characters::Rainbow || CharacterBoosterChecker::CanUseMaster(level);
}

CharacterIndex CharacterBoosterHelper::GetRecommendIndex(int level, LevelPlayMode mode)
{
    Q7NLogger::Log("Called CharacterBoosterHelper:GetRecommendIndex({0},{1})", level, NameOf(mode));
    if (CharacterBoosterChecker::CanUseMaster(level)) return Characters::Rainbow;

    std::vector<std::string> keys{LevelDownloadHelper::GetCurrentLevelPostfix(), DataSetManager::MasterSetName};
    // Put in front, so a mode off the map asks its own table first, then the one of the current
    // postfix, then the master set. The first table that knows the level decides.
    if (!LevelKind::Of(mode).isOfTheMap) keys.emplace(keys.begin(), NameOf(mode));
    for (const std::string& key : keys)
        if (const auto* levels = CharacterBoosterData::GetRecommendData(key); levels && levels->contains(level))
            return CharacterIndex(levels->at(level).recommendBoosterIndex);
    return Characters::GetRandomIndex();
}

/// The character of the colour that falls most often; -1 when there is none.
static CharacterIndex CharacterOfFrequentColor(const IGameController& controller)
{
    const auto* setting = controller.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE);
    if (!setting) return CharacterIndex(-1);
    const std::vector<NormalPieceColorPriority>& priorities = setting->parameter.ColorPriorities;
    const auto high = std::ranges::find(priorities, NormalPieceColorPriority::HIGH);
    if (high == priorities.end()) return CharacterIndex(-1);
    // The place in the list is the colour's number: a first HIGH at position 2 means
    // ColorIndex(2). Later HIGH entries are not looked at.
    return CharacterBoosterTypeConvertExtension::ToBoosterSettingIndex(ColorIndex(int(high - priorities.begin())));
}

static int CountPiecesOf(CharacterIndex character, const IGameController& controller)
{
    return int(std::ranges::count_if(controller.Tiles(), [color = CharacterBoosterTypeConvertExtension::ToColorIndex(character)](Tile* tile)
    {
        // Empty tiles and other kinds of pieces give null and are not counted.
        const NormalPiece* piece = tile->Piece() ? tile->Piece()->As<NormalPiece>() : nullptr;
        return piece && piece->Color() == color;
    }));
}

CharacterIndex CharacterBoosterHelper::CalculateRecommendBoosterIndex(const IGameController& controller, int level, bool isEventLevel)
{
    if (!isEventLevel)
    {
        if (InitialUnlockLevel() >= level) return CharacterIndex(-1);
        // Clearing a level unlocks for the next one. If the first character comes with level 20,
        // level 20 still gives -1 and level 21 recommends him.
        if (const auto newcomer = IsPlayerOnUnlockLevel(level - 1); newcomer && newcomer != Characters::Rainbow) return *newcomer;
    }
    const auto mayCome = [&](CharacterIndex character) { return isEventLevel || IsUnlock(character, level); };
    if (const CharacterIndex favoured = CharacterOfFrequentColor(controller); favoured.Value >= 0 && mayCome(favoured)) return favoured;

    std::optional<CharacterIndex> best;
    int most = 0;
    for (const CharacterIndex character : {Characters::Red, Characters::Yellow, Characters::Blue})
    {
        const int count = CountPiecesOf(character, controller);
        // Strictly more is needed, so a tie goes to the earlier in the list: red 12, yellow 12,
        // blue 9 gives red. A colour with no pieces on the board cannot win.
        if (!mayCome(character) || count <= most) continue;
        best = character;
        most = count;
    }
    return best ? *best : Characters::GetRandomIndex();
}

void CharacterBoosterHelper::SelectBoosterOnSolver(int level, LevelPlayMode mode)
{
    if (!Define::IsTesting()) return;
    const CharacterIndex wanted(CheatData::CharacterOnSolver);
    // A negative value in the cheat, or a character who is still locked, leaves the choice to the
    // recommendation.
    SelectBooster(wanted.Value >= 0 && IsUnlock(wanted, level) ? wanted : GetRecommendIndex(level, mode));
}
