/*
 * Holds the fixed facts about the characters and loads the data that tunes them. One table,
 * indexed by character number, feeds the conversions between number, colour, name and picture as
 * well as the unlock levels. Gauge sizes and recommendations come from JSON assets that are read
 * once and kept, the latter ahead of time if the preload gets there first. Tutorial flags and the
 * master's clear count live in saved values.
 */
#include "game/boosters/characters/CharacterBoosterData.h"

#include "engine/resources/Resources.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/Director.h"
#include "game/data/SavedValue.h"
#include "game/rules/definition/CustomColorIndex.h"

using namespace Custom;

static const ListEntry loadsRecommendations(Director::BeforePlatform, Director::Early::CharacterBoosters,
                                            CharacterBoosterData::PreLoadAsync);

// ---- who they are

namespace
{

struct Character
{
    const char *color, *name; // the colour ends the names of his templates
    ColorIndex collects;
    std::string_view collected; // the picture of what he collects
    float CharacterBoosterSetting::* gauge;
    int unlockLevel;
};

using Gauges = CharacterBoosterSetting;
// The position in this table is the character's number, so rows must not be reordered, and a new
// one belongs at the end.
constexpr Character characters[] = {
    // by their numbers
    {"Red", "Duvav", CustomColorIndex::RED, "block_r", &Gauges::moveMultipleRed, 2},
    {"Yellow", "Vavoz", CustomColorIndex::YELLOW, "block_y", &Gauges::moveMultipleYellow, 24},
    {"Blue", "Vavodu", CustomColorIndex::BLUE, "block_b", &Gauges::moveMultipleBlue, 9},
    {"Green", "Zoduv", CustomColorIndex::GREEN, "block_g", &Gauges::moveMultipleGreen, 50},
    {"Rainbow", "Master", ColorIndex::RANDOM, "img_item_rainbowlinebreaker", &Gauges::moveMultipleRainbow, 100},
};

// The cast turns a negative number into a huge one, so a single comparison refuses -1 as well as
// 5.
const Character* Find(CharacterIndex index) { return size_t(index.Value) < std::size(characters) ? &characters[index.Value] : nullptr; }

}

ColorIndex CharacterBoosterTypeConvertExtension::ToColorIndex(CharacterIndex index)
{
    const Character* const character = Find(index);
    return character ? character->collects : ColorIndex::RANDOM;
}

// RANDOM gives -1 although the last row carries it, because it also stands for an unknown
// character in ToColorIndex. BLUE gives 2.
int CharacterBoosterTypeConvertExtension::ToBoosterIndex(ColorIndex color)
{
    const auto found = std::ranges::find(characters, color, &Character::collects);
    return color == ColorIndex::RANDOM || found == std::end(characters) ? -1 : int(found - characters);
}

std::string CharacterBoosterTypeConvertExtension::ToColorString(CharacterIndex index)
{
    if (index.Value == -1) return "None";
    // Find cannot be null in the second branch, as an unknown number has already come back as
    // RANDOM. So 2 gives "Blue", while 4 and 7 give "4" and "7".
    return ToColorIndex(index) == ColorIndex::RANDOM ? std::to_string(index.Value) : Find(index)->color;
}

std::string CharacterBoosterTypeConvertExtension::GetCharacterName(CharacterIndex index)
{
    const Character* const character = Find(index);
    return character ? character->name : ToColorString(index);
}

std::string CharacterBoosterTypeConvertExtension::GetTemplateName(std::string_view kind, CharacterIndex index)
{
    const Character* const character = Find(index);
    // An unknown number falls back to the first row, so the name always ends in a colour that
    // exists.
    return fmt::format("{}{}", kind, (character ? *character : characters[0]).color);
}

std::string_view CharacterBoosterTypeConvertExtension::GetCollectedSprite(CharacterIndex index)
{
    const Character* const character = Find(index);
    return character ? character->collected : "";
}

std::map<int, int> CharacterBoosterData::UnlockLevelByIndex()
{
    std::map<int, int> levels;
    // The index is the distance from the start of the table, which requires a reference here; a
    // copy would lie elsewhere.
    for (const Character& character : characters) levels.emplace(&character - characters, character.unlockLevel);
    return levels;
}

// ---- the size of a gauge

CharacterBoosterSetting::CharacterBoosterSetting()
{
    // The lowest entry is set by hand and the others are one less than their moves: 30 moves, if
    // within the range, give 29.
    countByMove[minMove] = 18;
    for (int moves = minMove + 1; moves <= maxMove; ++moves) countByMove[moves] = moves - 1;
}

int CharacterBoosterSetting::BaseCount(int moves) const
{
    if (countByMove.empty()) return defaultCount;
    // Moves outside the table take its nearest end. A gap inside it, possible once JSON has filled
    // it, gives defaultCount. The clamp needs the check for an empty table above.
    const auto found = countByMove.find(std::clamp(moves, countByMove.begin()->first, countByMove.rbegin()->first));
    return found == countByMove.end() ? defaultCount : found->second;
}

// Without an asset the result is a default-constructed T, which for the gauge setting is the table
// built by its constructor.
template <class T> static T ReadCharacterAsset(Ptr<TextAsset> asset)
{
    T value;
    if (asset) FromJson(value, ParseJson(asset->text));
    return value;
}

const CharacterBoosterSetting& CharacterBoosterData::DefaultSetting()
{
    // Loaded at the first call and then unchanged, so every gauge is measured by the same values.
    [[clang::no_destroy]] static const CharacterBoosterSetting defaultSetting =
        Guard([] { return ReadCharacterAsset<CharacterBoosterSetting>(Resources::Load<TextAsset>("CharacterBoosterSetting")); });
    return defaultSetting;
}

float CharacterBoosterData::GetMultiplier(CharacterIndex index)
{
    const Character* const character = Find(index);
    // gauge is a pointer to a member and picks this character's multiplier out of the shared
    // setting; unknown characters get 1, which leaves the base count as it is.
    return character ? DefaultSetting().*character->gauge : 1;
}

// ---- recommendations

static constexpr const char* RecommendAssetName = "CharacterBoosterRecommendData";

Task<> CharacterBoosterData::PreLoadAsync()
{
    // RecommendData may have loaded the data already, and then there is nothing left to do.
    if (recommendData) co_return;
    const Ref<TextAsset> asset = co_await Resources::LoadAsync<TextAsset>(RecommendAssetName);
    ReportFailure("CharacterBoosterRecommendData.PreLoadAsync",
                  [&] { recommendData = ReadCharacterAsset<CharacterBoosterRecommendData>(asset); }, [](const std::exception& failure)
    { return ShortName(typeid(failure)) + "Fail to PreLoad CharacterBoosterRecommendData"; });
}

const CharacterBoosterRecommendData& CharacterBoosterData::RecommendData()
{
    // Loads synchronously when the preload has not finished or has failed, so callers need not
    // wait for it.
    if (!recommendData)
        recommendData =
            Guard([] { return ReadCharacterAsset<CharacterBoosterRecommendData>(Resources::Load<TextAsset>(RecommendAssetName)); });
    return *recommendData;
}

const CharacterBoosterRecommendData::Levels* CharacterBoosterData::GetRecommendData(const std::string& key)
{
    return RecommendData().recommendData.Find(key);
}

// ---- in the player's store

static SavedValue<int> masterClearCount{"CharacterBoosterData_MasterClearCount", OnPhone};

ValueAt<bool> CharacterBoosterData::UnlockTutorialShown(CharacterIndex index)
{
    // The number is part of the stored key, so renumbering the characters would mix up which
    // tutorials a player has seen.
    return ValueAt<bool>(fmt::format("SHOWN_CHARACTER_BOOSTER_UNLOCK_TUTORIAL_{0}", index.Value));
}

bool CharacterBoosterData::HasShownUnlockTutorial(CharacterIndex index) { return UnlockTutorialShown(index)(); }

void CharacterBoosterData::SetUnlockTutorialShown(CharacterIndex index, bool isShown) { UnlockTutorialShown(index) = isShown; }

int CharacterBoosterData::MasterClearCount() { return masterClearCount(); }
void CharacterBoosterData::SetMasterClearCount(int value) { masterClearCount = value; }
