#include "game/events/common/CollectingHook.h"
#include "game/events/marshmallow_cup/CupPopups.h"
#include "game/events/marshmallow_cup/MarshmallowCup.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelRecords.h"
#include "game/rules/definition/CustomColorIndex.h"

namespace Custom
{

/// A level of the cup gives it the map, if the player had taken it back.
static void SwitchCupOn(const PlayPageParam& level)
{
    if (level.IsPlayersOwn() && Cup().HasQualification() && !Cup().NowPlaying()) Cup().SetActivePlaying(true);
}

/// The player is told of it before the level has switched the cup on.
static int AdjustMoveCount(int moves)
{
    if (!Cup().HasQualification()) return moves;
    return std::max(moves - MarshmallowCup::DecreaseTurnCount, MarshmallowCup::MarshmallowCupMinMove);
}

static Task<bool> AskToPlay(int level)
{
    const PlayButtonResult choice = co_await PopupUtility::ShowAsync<MarshmallowCupReadyPopup>(level);
    co_return choice.goToLevel;
}

static Task<WayOn> ShowClearPopup(GameEndResult result, Cancellation::Token whileInLevel)
{
    const int level = result.playPageParam->oneBasedLevelIndex;
    const bool playsOn = co_await PopupUtility::ShowAsync<MarshmallowCupClearPopup>(result);
    whileInLevel.ThrowIfCancelled(); // somebody else has changed the page
    co_return WayOn{.news = {.previousLevelIndex = level, .goToNextLevel = playsOn, .isCleared = true}};
}

/// Only these: a level of the day or a challenge earns no trophies, so the cup takes no moves there, and none of them switches on a cup
/// that the player has switched off.
static const ListEntry cupLevels(LevelKind::All, LevelPlayMode::MarshmallowCup, []
{
    LevelKind kind = LevelKind::Of(LevelPlayMode::Normal); // the same levels, and the same price
    kind.Number = [](int) { return Cup().ClearedCount() + 1; };
    kind.Theme = [](int) { return DynamicThemeHelper::Theme::MarshmallowCup; };
    kind.Background = [](int) { return LevelEpisodeData::GetMarshmallowCupBg(); };
    kind.BoosterLevel = [](int) { return LevelEpisodeData::MaxLevel(); };
    kind.BeforeLoading = SwitchCupOn;
    kind.Moves = AdjustMoveCount;
    kind.AskToPlay = AskToPlay;
    kind.AfterWin = ShowClearPopup;
    return kind;
});

// ---- its trophies

class InGameMarshmallowCup final : public CollectingHook
{
public:
    InGameMarshmallowCup() : CollectingHook(std::string(MarshmallowCup::Name)) {}
    bool Collects(GameStateIndex state, const Entity& hit) const override
    {
        return state == GameStateIndex::PLAY && IsPlainPiece(hit, CustomColorIndex::YELLOW);
    }
    /// While tickets are collected, their badges have the counts to themselves.
    std::string EffectName() const override
    {
        const bool hasTickets = LadderClimb::Of("ChristmasEvent").CanEarn() || LadderClimb::Of("BirthdayEvent").CanEarn();
        return hasTickets ? "" : "TrophyCountEffect";
    }
};

[[clang::no_destroy]] static Weak<InGameMarshmallowCup> trophies;

static const ListEntry countsTrophies(InGameEventController::Hooks, -5, [](InGameEventController& level)
{
    if (CurrentGameData::Kind().mode != LevelPlayMode::MarshmallowCup || !Cup().NowPlaying()) return;
    const Ref<InGameMarshmallowCup> hook = New<InGameMarshmallowCup>();
    trophies = hook;
    level.AddInGameEvent(hook);
});

static const ListEntry countsStages(LevelRecords::Cleared, LevelRecords::Phase::Counts, [](const GameEndResult& result)
{
    if (result.playPageParam->LevelPlayMode == LevelPlayMode::MarshmallowCup) Cup().ClearStage(Cup().CollectedInLevel());
});

static const ListEntry warnsOfLoss(FailInfo::Lines, FailInfoOrder::MarshmallowCup, [] { return "MarshmallowCupFailInfo"; });

}

int MarshmallowCup::CollectedInLevel() const { return Custom::trophies ? Custom::trophies->CollectedCount() : 0; }
