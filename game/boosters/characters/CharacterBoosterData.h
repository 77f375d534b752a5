#pragma once

#include "foundation/utility/SerializableDictionary.h"
#include "game/data/SavedValue.h"
#include "game/rules/definition/CustomGlobalSettings.h"

/// Which character: one of CustomCharacterBoosterIndex, or -1 for none.
using CharacterIndex = Gildrake::BoosterGlobalSettingIndex;

struct CharacterBoosterTypeConvertExtension
{
    static Gildrake::ColorIndex ToColorIndex(CharacterIndex index); // RANDOM for one without a colour
    static int ToBoosterIndex(Gildrake::ColorIndex color); // -1 for a colour without a character
    static CharacterIndex ToBoosterSettingIndex(Gildrake::ColorIndex color) { return CharacterIndex(ToBoosterIndex(color)); }
    static std::string ToColorString(CharacterIndex index);
    static std::string GetCharacterName(CharacterIndex index); // a key of the string tables too
    static std::string_view GetCollectedSprite(CharacterIndex index); // empty for none
    /// "Marshmallow" is the kind of his figure, "MarshSelector" that of his place in the choice. The first one's for none.
    static std::string GetTemplateName(std::string_view kind, CharacterIndex index);
};

/// How many pieces fill a gauge: a count that grows with the level's moves, times the character's own factor.
struct CharacterBoosterSetting
{
    DESCRIBE_RECORD(CharacterBoosterSetting, defaultCount, moveMultipleRed, moveMultipleBlue, moveMultipleYellow, moveMultipleGreen,
                    moveMultipleRainbow, minMove, maxMove, countByMove)
    CharacterBoosterSetting();
    int BaseCount(int moves) const;

    int defaultCount = 19; // for a gap in the table
    float moveMultipleRed = 1, moveMultipleBlue = 1.5f, moveMultipleYellow = 2.3f, moveMultipleGreen = 1, moveMultipleRainbow = 0.5f;
    int minMove = 20, maxMove = 31;
    SerializableSortedDictionary<int, int> countByMove;
};

struct CharacterBoosterMetadata
{
    DESCRIBE_RECORD(CharacterBoosterMetadata, oneBasedLevelIndex, recommendBoosterIndex, useCustom)
    int oneBasedLevelIndex = 0, recommendBoosterIndex = 0;
    bool useCustom = false;
};

/// Who suits which level, by the name of a play mode or of a data set.
struct CharacterBoosterRecommendData
{
    DESCRIBE_RECORD(CharacterBoosterRecommendData, recommendData)
    using Levels = SerializableSortedDictionary<int, CharacterBoosterMetadata>;
    SerializableDictionary<std::string, Levels> recommendData;
};

/// The characters' assets, and what the player's store holds of them.
class CharacterBoosterData
{
public:
    // Read once. Without its asset each has its defaults.
    static const CharacterBoosterSetting& DefaultSetting();
    static const CharacterBoosterRecommendData& RecommendData();
    static Task<> PreLoadAsync(); // the recommendations, without holding up a frame

    static const CharacterBoosterRecommendData::Levels* GetRecommendData(const std::string& key);
    static float GetMultiplier(CharacterIndex index);

    /// By character: the level whose clear brings him.
    static std::map<int, int> UnlockLevelByIndex();

    static ValueAt<bool> UnlockTutorialShown(CharacterIndex index);
    static bool HasShownUnlockTutorial(CharacterIndex index);
    static void SetUnlockTutorialShown(CharacterIndex index, bool isShown);

    /// Clears in a row with the master.
    static int MasterClearCount();
    static void SetMasterClearCount(int value);

private:
    [[clang::no_destroy]] static inline std::optional<CharacterBoosterRecommendData> recommendData;
};
