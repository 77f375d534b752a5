/*
 * Decides which tip image a loading screen shows, from a table of levels and a flag per image. On
 * the way into a level, a withheld image whose condition holds comes first, then the image listed
 * for exactly that level, then the next of a shuffled list. That list and its index are static,
 * built on first need and rebuilt whenever a level introduces an image.
 */
#include "game/boosters/loading_tips/LoadingData.h"

#include "foundation/utility/CollectionExtension.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/levels/PlayerInfo.h"

static ValueAt<bool> IsExposed(LoadingData::LoadingImageType imageType)
{
    // The key contains the enumerator's name, as in LoadingImage_Exposed_Line, so renaming an
    // enumerator loses its flag.
    return ValueAt<bool>("LoadingImage_Exposed_" + NameOf(imageType));
}

bool LoadingData::IsLoadingImageExposed(LoadingImageType imageType) { return IsExposed(imageType)(); }
void LoadingData::SetLoadingImageExposed(LoadingImageType imageType) { IsExposed(imageType) = true; }

auto LoadingData::NewImageUnlockLevel() -> std::span<const LoadImageData>
{
    using namespace Custom;
    using enum LoadingImageType;
    // The lookups return the first match, so the order here decides between several candidates.
    // Static storage keeps the returned span and the pointers into it valid.
    static constexpr LoadImageData byLevel[] = {
        {1, Line},
        {2, Bomb},
        {3, Rocket},
        {4, Rainbow},
        {5, CharacterBoosterRed},
        {8, Hammer},
        {10, CharacterBoosterBlue},
        {11, HoneyBrush},
        {17, HoneyStick},
        {19, MiniBomb},
        {23, MagicGlove},
        {25, CharacterBoosterYellow},
        {141, CharacterBoosterGreen, [] { return CharacterBoosterHelper::SelectedBoosterIndex() == CustomCharacterBoosterIndex::Green; }},
        {201, CharacterBoosterRainbow,
         [] { return CharacterBoosterHelper::SelectedBoosterIndex() == CustomCharacterBoosterIndex::Rainbow; }}};
    return byLevel;
}

void LoadingData::ResetShuffledImageTypes(int levelIndex)
{
    // Starting with Line keeps the list from being empty even at level 0, where GetRandomType
    // would otherwise divide by zero. The set absorbs the second Line from the table.
    std::set types{LoadingImageType::Line};
    for (const LoadImageData& data : NewImageUnlockLevel())
        if (data.LevelIndex <= levelIndex && !IsWithheld(data)) types.insert(data.LoadingImageType);
    shuffledImageTypes = Q7NModule::Utility::Shuffle(types);
}

auto LoadingData::GetRandomType() -> LoadingImageType
{
    if (shuffledImageTypes.empty()) ResetShuffledImageTypes(Custom::PlayerInfo::HighestEnteredLevelIndex());
    // The index outlives a reshuffle, and the modulo brings it back into range: after index 6, a
    // new list of 4 gives 7 % 4 = 3.
    currentIndex = (currentIndex + 1) % shuffledImageTypes.size();
    return shuffledImageTypes[currentIndex];
}

auto LoadingData::GetMustExposeImageData(int levelIndex) -> const LoadImageData*
{
    // Compares with <= because the condition may come true long after the level: a player who
    // first selects Green at level 150 still gets the image listed for 141.
    for (const LoadImageData& data : NewImageUnlockLevel())
        if (data.LevelIndex <= levelIndex && IsWithheld(data) && data.MustExposeCheckCondition()) return &data;
    return nullptr;
}

auto LoadingData::GetLoadingDataAtLevel(int levelIndex) -> const LoadImageData*
{
    for (const LoadImageData& data : NewImageUnlockLevel())
        if (data.LevelIndex == levelIndex && !IsWithheld(data)) return &data;
    return nullptr;
}

auto LoadingData::GetLoadingImageType(bool goToPlay, int levelIndex) -> LoadingImageType
{
    if (!goToPlay) return GetRandomType();
    const LoadImageData* introduced = GetMustExposeImageData(levelIndex);
    // The flag must be set before the list is rebuilt below, or the image would still count as
    // withheld and be left out. It also makes the next call pass over this entry.
    if (introduced) SetLoadingImageExposed(introduced->LoadingImageType);
    else introduced = GetLoadingDataAtLevel(levelIndex);
    if (!introduced) return GetRandomType();
    ResetShuffledImageTypes(levelIndex);
    return introduced->LoadingImageType;
}
