/*
 * Defines the kinds of quests and how each one turns a reported event into progress. Plain kinds
 * differ only in their data: a name, six goals, an icon and a counter that Of() builds for one
 * type of parameter. Subclasses cover what data cannot express, such as a colour or character
 * drawn for the day, a streak that a loss breaks, or a look at the levels ahead. OnStart() sets
 * the difficulty and draws, and Reset() takes both back. MakeQuestCatalogue() puts them all
 * together.
 */
#include "game/events/daily_dice_quest/DiceQuests.h"

#include "engine/core/Words.h"
#include "foundation/utility/EnumerableExtension.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/rules/definition/CustomColorIndex.h"

using Q7NModule::Utility::PickRandomOrDefault;

namespace Custom::DailyDiceQuest
{

namespace
{

using Goals = DailyDiceQuestQuest::Goals;
using Kind = DailyDiceQuestQuest::Kind;
using Family = DailyDiceQuestQuest::Family;

// Makes a counter that listens to one type of parameter and answers 0 to all others, so every
// quest can be told of everything. The count function is copied into it and may be a temporary.
template <class Parameter, class Count> DailyDiceQuestQuest::Counter Of(Count count)
{
    return [count](const QuestParameter& happened)
    {
        const auto* const wanted = dynamic_cast<const Parameter*>(&happened);
        return wanted ? int(count(*wanted)) : 0;
    };
}

// A key that was never counted is absent from the map, which means 0.
template <class Map, class Key> int CountIn(const Map& counts, const Key& key)
{
    const int* const count = counts.Find(key);
    return count ? *count : 0;
}

// A quest for making one type of booster. It reads the count that TryAddBooster() keeps for that
// index during a level.
Kind Make(std::string name, EntityIndex booster, Goals goals, std::string icon)
{
    return {.name = std::move(name),
            .goals = goals,
            .icon = std::move(icon),
            .counts = Of<InGameQuestParameter>([booster](const auto& level)
    { return CountIn(level.counts.makeBoosterQuestParameterData.createdBoosterPiecesDict, int(booster)); }),
            .family = Family::MakeBoosterPiece,
            .iconScale = 0.8f}; // a reward's picture is larger than a quest's
}

Kind Merge(std::string name, EntityIndex a, EntityIndex b, Goals goals, std::string icon)
{
    // The key is built once and captured by value, as the counter lives on long after this call.
    GameSave::MergeConditionIndexesData pair;
    pair.entityIndex1 = int(a);
    pair.entityIndex2 = int(b);
    return {.name = std::move(name),
            .goals = goals,
            .icon = std::move(icon),
            .counts = Of<InGameQuestParameter>([pair](const auto& level)
    { return CountIn(level.counts.mergeBoostersQuestParameterData.questMergeCounts, pair); }),
            .family = Family::MergeBoosterPieces};
}

// ---- those that are about something that is drawn each day

/// Another one than the last time, where there is a choice.
int DrawAnother(std::vector<int> candidates, SavedValue<int>& last)
{
    // With {0, 1, 2} and 1 as the last, the choice is between 0 and 2. A single candidate stays
    // even if it was the last, or nothing would be left to pick. At first the last one is -1,
    // which removes nothing.
    if (candidates.size() > 1) std::erase(candidates, last());
    last = PickRandomOrDefault(candidates);
    return last();
}

class HitNormalPieceQuest final : public DailyDiceQuestQuest
{
public:
    // Icon and counter stay empty because the overrides below replace both; without
    // GetProgressIncreased() the empty counter would be called. Texts go by the name, stored
    // values by Key.
    explicit HitNormalPieceQuest(Goals goals) : DailyDiceQuestQuest({"HitNormalPieceQuest", goals, "", {}}, Key) {}

    std::string QuestIconSpriteName() const override
    {
        return fmt::format("icon_dailydice_block_{}", CustomColorIndex::ColorIndexToChar(Color(), 'm'));
    }
    std::string QuestDescriptionLocalizationKey() const override
    {
        // The colour is appended to the usual key, giving "DailyDiceQuest_HitNormalPieceQuest_"
        // and the colour's name, so each colour needs a text of its own.
        return DailyDiceQuestQuest::QuestDescriptionLocalizationKey() + "_" + CustomColorIndex::ColorIndexToString(Color());
    }
    void OnStart(int difficultyIndex) override
    {
        DailyDiceQuestQuest::OnStart(difficultyIndex);
        color = DrawAnother({CustomColorIndex::RED.Value(), CustomColorIndex::YELLOW.Value(), CustomColorIndex::BLUE.Value(),
                             CustomColorIndex::GREEN.Value()},
                            lastColor);
    }
    void Reset() override
    {
        // Only today's colour is cleared. The last one stays, since the next draw has to avoid it.
        DailyDiceQuestQuest::Reset();
        color = ColorIndex::NO_COLOR.Value();
    }

private:
    static constexpr const char* Key = "HitNormalPieceQuestRecorder";

    ColorIndex Color() const { return ColorIndex(color()); }
    int GetProgressIncreased(const QuestParameter& happened) const override
    {
        const auto* const level = dynamic_cast<const InGameQuestParameter*>(&happened);
        // Of all the pieces hit in the level, only those of today's colour count.
        return level ? CountIn(level->counts.hitNormalPieceQuestParameterData.hitNormalPiecesDict, color()) : 0;
    }

    // The odd doubled key is what the player's stored value is found by, so changing it would lose
    // the colour.
    SavedValue<int> color{std::string(Key) + "_HitNormalPieceQuestRecorder_ColorIndex", InCloud, -1, Within<-1, 3>};
    SavedValue<int> lastColor{std::string(Key) + "_HitNormalPieceQuestRecorder_PrevSeasonColorIndex", OnPhone, -1};
};

class CharacterBoosterUseQuest final : public DailyDiceQuestQuest
{
public:
    explicit CharacterBoosterUseQuest(Goals goals) : DailyDiceQuestQuest({"CharacterBoosterUseQuest", goals, "", {}}, Key) {}

    std::string QuestIconSpriteName() const override { return "icon_dailydice_cha_" + InSmallLetters(Name()); }
    std::string QuestDescriptionLocalizationKey() const override
    {
        return DailyDiceQuestQuest::QuestDescriptionLocalizationKey() + "_" + Name();
    }
    void OnStart(int difficultyIndex) override
    {
        DailyDiceQuestQuest::OnStart(difficultyIndex);
        // The level the player comes to next.
        const int level = PlayerInfo::HighestClearedLevelIndex() + 1;
        std::vector<int> candidates; // not the master before he has joined, though he may be unlocked
        // The comparison is strict: a character unlocked at level 20 is drawn only once level 20
        // is cleared and the next is 21.
        for (const auto& [character, unlockLevel] : CharacterBoosterData::UnlockLevelByIndex())
            if (unlockLevel < level && CharacterBoosterHelper::IsPlayable(CharacterIndex(character), level))
                candidates.push_back(character);
        character = DrawAnother(candidates, lastCharacter); // the first one is always there
    }
    void Reset() override
    {
        DailyDiceQuestQuest::Reset();
        character = -1;
    }

private:
    static constexpr const char* Key = "CharacterBoosterUseQuestRecorder";

    // A stored number beyond the known characters becomes the last of them: with four characters,
    // 7 turns into 3. The limit comes from the table, so it is worked out by a function instead of
    // fixed bounds.
    static int NobodyOrACharacter(int saved) { return std::clamp(saved, -1, int(CharacterBoosterData::UnlockLevelByIndex().size()) - 1); }

    std::string Name() const { return CharacterBoosterTypeConvertExtension::GetCharacterName(CharacterIndex(character())); }
    int GetProgressIncreased(const QuestParameter& happened) const override
    {
        const auto* const cleared = dynamic_cast<const LevelClearQuestParameter*>(&happened);
        // One win brings 1, and only if today's character was the selected booster.
        return cleared && cleared->CharacterBoosterIndex.Value == character() ? 1 : 0;
    }

    SavedValue<int> character{std::string(Key) + "_CharacterBoosterUseQuestRecorder_CharacterIndex", InCloud, -1, NobodyOrACharacter};
    SavedValue<int> lastCharacter{std::string(Key) + "_CharacterBoosterUseQuestRecorder_PrevCharacterIndex", OnPhone, -1};
};

// ---- those with a rule of their own

class WinStreakQuest final : public DailyDiceQuestQuest
{
public:
    using DailyDiceQuestQuest::DailyDiceQuestQuest;

private:
    // Wins are counted by the kind's own counter; this only adds that a lost level throws the
    // streak away.
    bool NeedToResetProgress(const QuestParameter& happened) const override
    {
        return dynamic_cast<const LevelFailQuestParameter*>(&happened) != nullptr;
    }
};

/// Hard levels are rare, and each can be won only once.
class HardLevelQuest final : public DailyDiceQuestQuest
{
public:
    using DailyDiceQuestQuest::DailyDiceQuestQuest;

    bool CanBeDone(int difficultyIndex) const override
    {
        constexpr Goals winsOfADay{3, 5, 7, 10, 15, 20};
        const int next = PlayerInfo::HighestClearedLevelIndex() + 1;
        // At difficulty 2, with level 40 cleared, levels 41 to 47 are looked at, and three of them
        // must be hard. The end is cut at the last level there is, so a player who has cleared
        // them all gets no such quest.
        const int end = std::min(next + winsOfADay[size_t(difficultyIndex)], LevelEpisodeData::MaxLevel() + 1);
        int hardOnes = 0;
        for (int level = next; level < end; ++level)
            hardOnes += LevelDifficultyHelper::Instance().GetLevelDifficulty(level) != Difficulty::NORMAL;
        return hardOnes >= kind.goals[size_t(difficultyIndex)];
    }
};

}

// Goal() reads the difficulty, so after this it is the lowest goal again until OnStart() sets the
// day's one.
void DailyDiceQuestQuest::Reset()
{
    Quest::Reset();
    TodayDifficultyIndex = 0;
}

/// Each goal takes about 3, 5, 7, 10, 15 or 20 won levels at most: `levels pieces 2 26-300` tells what one brings.
std::vector<Ref<Quest>> MakeQuestCatalogue()
{
    constexpr EntityIndex line = EntityIndex::LINE_PIECE, bomb = EntityIndex::BOMB_PIECE, rainbow = EntityIndex::RAINBOW_PIECE;
    // A win is worth 1 whatever the level; goals of this counter are numbers of won levels.
    const auto win = Of<LevelClearQuestParameter>([](const auto&) { return 1; });
    const auto movesLeft = Of<LevelClearQuestParameter>([](const auto& cleared) { return cleared.RemainedMoveCount; });
    // This has to agree with CanBeDone() on what a hard level is, or a quest could be given that
    // its own levels do not advance.
    const auto hardWin = Of<LevelClearQuestParameter>([](const auto& cleared) { return cleared.LevelDifficulty > Difficulty::NORMAL; });
    const auto coins = Of<RewardQuestParameter>([](const auto& reward) { return reward.ItemId == ItemId::Coin ? reward.Count : 0; });

    // Where no separate key is given, the name also makes the keys of the stored values, so
    // renaming such a kind would lose its progress.
    return {New<HitNormalPieceQuest>(Goals{100, 200, 300, 400, 500, 600}),
            New<DailyDiceQuestQuest>(Kind{"RemainedMoveQuest", {30, 50, 70, 90, 120, 150}, "icon_dailydice_move", movesLeft}),
            New<DailyDiceQuestQuest>(Kind{"CollectCoinQuest", {200, 250, 300, 350, 400, 500}, "icon_dailydice_coin", coins}),
            New<WinStreakQuest>(Kind{"WinStreakQuest", {3, 5, 7, 10, 15, 20}, "icon_dailydice_winstreak", win}),
            New<CharacterBoosterUseQuest>(Goals{3, 5, 7, 10, 15, 20}),
            New<HardLevelQuest>(Kind{"HardLevelQuest", {1, 2, 3, 4, 5, 6}, "icon_dailydice_hard", hardWin}),
            New<DailyDiceQuestQuest>(Make("MakeLinePieceQuest", line, {25, 40, 60, 80, 120, 160}, "icon_booster_lineblock")),
            New<DailyDiceQuestQuest>(Make("MakeBombPieceQuest", bomb, {8, 15, 20, 30, 40, 55}, "icon_booster_bomb")),
            New<DailyDiceQuestQuest>(Make("MakeRainbowPieceQuest", rainbow, {4, 6, 10, 13, 20, 25}, "icon_booster_rainbow")),
            New<DailyDiceQuestQuest>(Merge("MergeLineLineQuest", line, line, {3, 5, 8, 12, 16, 20}, "icon_dailydice_lineXline")),
            New<DailyDiceQuestQuest>(Merge("MergeBombBombQuest", bomb, bomb, {2, 3, 4, 6, 8, 10}, "icon_dailydice_bombXbomb")),
            New<DailyDiceQuestQuest>(Merge("MergeLineBombQuest", line, bomb, {3, 4, 6, 8, 12, 16}, "icon_dailydice_lineXbomb"))};
}

}
