// What a level has to say to the day's quests.

#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/events/daily_dice_quest/DailyDiceQuest.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelRecords.h"
#include "game/play/InGameEvents.h"
#include "game/rewards/RewardManager.h"
#include "game/rules/abilities/CustomBoosterCreator.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/matching/MergeCondition.h"
#include "match3/play/GameState.h"

namespace Custom::DailyDiceQuest
{

/// Counts what the player does on the board, and what he has placed there. The bonus time does not count.
class InGameDailyDiceQuestEvent final : public InGameEventBase,
                                        public IPlayGameHitEvent,
                                        public IPlayGameCreateEntityEvent,
                                        public IPlayGameControllerMergeEvent
{
public:
    void Init(IPlayGameController& controller) override
    {
        InGameEventBase::Init(controller);
        Subjects()->SubscribeSubjects(*this);
    }
    // The counts go into the level's save and come back from it, so a level that is resumed goes
    // on counting where it stopped.
    void Load(InGameCounts saved) override { counts = saved.dailyDiceQuest; }
    void Save(InGameCounts& saved) const override { saved.dailyDiceQuest = counts; }
    void Dispose() override
    {
        counts = {};
        // Unsubscribing comes before the base class is disposed of, and is skipped when there are
        // no subjects.
        if (Subjects()) Subjects()->UnsubscribeSubjects(*this);
        InGameEventBase::Dispose();
    }

    void OnHit(IPlayGameController& controller, Tile&, Entity& entity, HitType, Ability*) override
    {
        // Hits count in the PLAY state alone, which is stricter than for made and merged boosters:
        // those count in every state but BONUS.
        if (controller.GetCurrentStateIndex() != GameStateIndex::PLAY || entity.Index() != EntityIndex::NORMAL_PIECE) return;
        ++counts.hitNormalPieceQuestParameterData.hitNormalPiecesDict[NormalPiece::ColorOf(entity).Value()];
    }
    void OnCreateEntity(IPlayGameController& controller, EntityIndex index) override
    {
        if (controller.GetCurrentStateIndex() != GameStateIndex::BONUS) TryAddBooster(index);
    }
    void OnMerge(IPlayGameController& controller, MergeCondition& merge) override
    {
        // A booster merged with a normal piece is no pair of boosters, so it is left out.
        if (controller.GetCurrentStateIndex() == GameStateIndex::BONUS || merge.Takes(EntityIndex::NORMAL_PIECE)) return;
        // Merge() in the quest catalogue builds its key from the same two fields. Both sides must
        // fill them alike, or the quest finds no count.
        GameSave::MergeConditionIndexesData pair;
        pair.entityIndex1 = int(merge.entityIndex1);
        pair.entityIndex2 = int(merge.entityIndex2);
        ++counts.mergeBoostersQuestParameterData.questMergeCounts[pair];
    }
    void TryAddBooster(EntityIndex index)
    {
        // This relies on the order of EntityIndex: whatever lies between LINE_PIECE and
        // RAINBOW_PIECE is counted as a made booster.
        if (index >= EntityIndex::LINE_PIECE && index <= EntityIndex::RAINBOW_PIECE)
            ++counts.makeBoosterQuestParameterData.createdBoosterPiecesDict[int(index)];
    }
    // The parameter only refers to the counts, so quests must read them during this call. As it is
    // called for won levels alone, the board of a lost level brings nothing.
    void OnLevelClear() const { TheEvent().TryUpdateProgress(InGameQuestParameter(counts)); }

private:
    GameSave::DailyDiceQuestGameSaveData counts;
};

namespace
{

// Null when the level being played was entered without the hook, so callers have to check.
Ptr<InGameDailyDiceQuestEvent> Hook() { return InGameEventController::Playing<InGameDailyDiceQuestEvent>(); }

const ListEntry entersLevels(InGameEventController::Hooks, 0, [](InGameEventController& level)
{
    // Decided once, on entering: if no quest can proceed by then, the board is not counted at all.
    if (TheEvent().CanProceedAnyQuest()) level.AddInGameEvent(New<InGameDailyDiceQuestEvent>());
});

const ListEntry countsPlacedBoosters(CustomBoosterCreator::OnCreateBooster, 0, [](Entity& booster)
{
    // Placed boosters are added directly, without a look at the state of the game.
    if (const auto hook = Hook()) hook->TryAddBooster(booster.Index());
});

const ListEntry countsWins(LevelRecords::Cleared, LevelRecords::Phase::Counts, [](const GameEndResult& result)
{
    // The board's counts need the hook, but the win itself is reported below even without one.
    if (const auto hook = Hook()) hook->OnLevelClear();
    const Difficulty difficulty = LevelDifficultyHelper::Instance().GetLevelDifficulty(result.playPageParam->oneBasedLevelIndex);
    TheEvent().TryUpdateProgress(LevelClearQuestParameter(result.remainMove, CharacterBoosterHelper::SelectedBoosterIndex(), difficulty));
});

const ListEntry countsLosses(LevelRecords::Failed, LevelRecords::Phase::Counts, [](GameEndResult)
{
    // A loss brings no progress; it is what makes WinStreakQuest ask for a reset.
    TheEvent().TryUpdateProgress(LevelFailQuestParameter());
    return Task<>::Done();
});

const ListEntry countsCoins(RewardManager::Gained, 0, [](std::string_view itemId, int count)
{
    if (itemId == ItemId::Coin) TheEvent().TryUpdateProgress(RewardQuestParameter(itemId, count));
});

}

}
