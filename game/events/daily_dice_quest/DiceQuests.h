#pragma once

#include "game/boosters/characters/CharacterBoosterData.h"
#include "game/events/common/Quests.h"
#include "game/levels/Difficulty.h"
#include "game/levels/GameSaveData.h"

/// Each day has five quests, which pay dice; each die is a throw, and its sum takes a figure round a ring of gifts towards a chest.
namespace Custom::DailyDiceQuest
{

// ---- what quests hear of

/// What the board of a level has brought, once it is won.
struct InGameQuestParameter : QuestParameter
{
    explicit InGameQuestParameter(const GameSave::DailyDiceQuestGameSaveData& counts) : counts(counts) {}
    const GameSave::DailyDiceQuestGameSaveData& counts;
};

struct LevelClearQuestParameter : QuestParameter
{
    LevelClearQuestParameter(int movesLeft, CharacterIndex character, Difficulty difficulty)
        : RemainedMoveCount(movesLeft), CharacterBoosterIndex(character), LevelDifficulty(difficulty)
    {}
    const int RemainedMoveCount;
    const CharacterIndex CharacterBoosterIndex;
    const Difficulty LevelDifficulty;
};

struct LevelFailQuestParameter : QuestParameter
{};

struct RewardQuestParameter : QuestParameter
{
    RewardQuestParameter(std::string_view itemId, int count) : ItemId(itemId), Count(count) {}
    const std::string_view ItemId;
    const int Count;
};

// ---- the quests

/// One kind of quest. How much it asks for depends on the day, and on its place among the day's quests.
class DailyDiceQuestQuest : public Quest
{
public:
    static constexpr int DifficultyCount = 6;
    using Goals = std::array<int, DifficultyCount>;
    using Counter = std::function<int(const QuestParameter&)>; // how far something brings it; 0 for what it does not count

    enum class Family { Other, MakeBoosterPiece, MergeBoosterPieces };

    struct Kind
    {
        std::string name; // of its texts, and of its stored values
        Goals goals;
        std::string icon;
        Counter counts;
        Family family = Family::Other;
        float iconScale = 1;
    };
    explicit DailyDiceQuestQuest(Kind kind, const std::string& key = "")
        : Quest(key.empty() ? kind.name : key),
          TodayDifficultyIndex((key.empty() ? kind.name : key) + "_TodayDifficultyIndex", InCloud, 0, Within<0, DifficultyCount - 1>),
          kind(std::move(kind))
    {}

    int Goal() const override { return kind.goals[size_t(TodayDifficultyIndex())]; }
    std::string TypeName() const { return "DailyDiceQuest." + kind.name; } // for the log
    bool IsOfABooster() const { return kind.family != Family::Other; }
    bool IsOfAMadeBooster() const { return kind.family == Family::MakeBoosterPiece; }
    float QuestIconScaleValue() const { return kind.iconScale; }
    virtual std::string QuestIconSpriteName() const { return kind.icon; }
    virtual std::string QuestDescriptionLocalizationKey() const { return "DailyDiceQuest_" + kind.name; }

    /// Whether the player's next levels give him a chance to fulfil it within a day.
    virtual bool CanBeDone(int difficultyIndex) const { return true; }
    virtual void OnStart(int difficultyIndex) { TodayDifficultyIndex = difficultyIndex; }
    void Reset() override;
    void ForceChangeProgress(int delta) { Progress = std::max(Progress() + std::min(delta, Goal() - Progress()), 0); }

    SavedValue<int> TodayDifficultyIndex;

protected:
    int GetProgressIncreased(const QuestParameter& parameter) const override { return kind.counts(parameter); }
    const Kind kind;
};

/// All twelve kinds, always in this order: the player's store has their numbers.
std::vector<Ref<Quest>> MakeQuestCatalogue();

}
