/*
 * Opens levels for a solver, has it play them and turns the outcome into a record. Play goes
 * through GetLevel, Open and Solve under the time limit of InTime, while PlayOn takes up the game
 * that is already running and skips the opening. With WithView on, a level is played on the play
 * page; otherwise it is played on a controller without a page, and the current level and companion
 * are put back afterwards. The derived handlers change which levels there are or which solver
 * plays. A play that fails or takes too long still gives a record, whereas a cancellation by the
 * caller is thrown.
 */
#include "tools/solver/SolverHandler.h"

#include "engine/core/Calendar.h"
#include "engine/core/Patience.h"
#include "engine/store/Folders.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/characters/CharacterBoosterData.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelKind.h"
#include "game/play/PlayPage.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/solver/BasicSolver.h"
#include "match3/solver/MoveAndPickStrategies.h"
#include "match3/solver/ScoreStrategies.h"
#include "platform/datasets/DataSetManager.h"
#include "tools/authoring/SmartSolver.h"
#include "tools/solver/SolverBreakPoint.h"
#include "tools/solver/SolverConfig.h"
#include "ui_framework/makers/FennixManager.h"

#include <fstream>

namespace Custom
{

using Q7NModule::DataSetManager::DataSetManager, Q7NModule::Fennix::FennixManager;

int SolverHandler::GetLastLevelIndex() const { return LevelEpisodeData::MaxLevel(); }

// Without the view the master data set is named outright. Open takes null to mean that there is no
// such level.
Ref<PlayPageParam> SolverHandler::GetLevel(int levelIndex) const
{
    return SolverConfigHelper::WithView.get() ? PlayPageParam::OfLevel(levelIndex)
                                              : PlayPageParam::Of(LevelPlayMode::Normal, levelIndex, DataSetManager::MasterSetName);
}

Ref<ISolver> SolverHandler::GetSolver() const
{
    return New<BasicSolver>(New<GetScoreByHintStrategy>(), New<MoveReadyStateStrategy>(), New<PickOnlyBestStrategy>());
}

Ref<ISolver> ConfiguredSolverHandler::GetSolver() const { return SolverConfigHelper::GetSolver(); }

Ref<ISolver> SmartSolverHandler::GetSolver() const
{
    // Without the break point the solver is given null, and it is not to stop before its moves.
    return New<SmartSolver>(withBreakPoint ? Ref<IBreakPoint>(New<SolverBreakPoint>()) : nullptr);
}

// Counts up to the first gap: with levels 1, 2, 3 and 5 the last one is 3, and with none it is 0.
int ChallengeLevelSolverHandler::GetLastLevelIndex() const
{
    const LevelKind kind = LevelKind::Of(LevelPlayMode::Challenge);
    int last = 0;
    while (LevelDownloadHelper::HasLevel(DataSetManager::MasterSetName, last + 1, std::string(kind.levelSet), std::string(kind.package)))
        ++last;
    return last;
}

/// The game wears the event's colours even where the level is missing.
Ref<PlayPageParam> DailyEventSolverHandler::GetLevel(int levelIndex) const
{
    DynamicThemeHelper::SetTheme(DynamicThemeHelper::Theme::DailyEvent);
    return PlayPageParam::Of(LevelPlayMode::DailyEvent, levelIndex);
}

// ---- the board

static void Uncover()
{
    // The makers' panel is closed only when the play is to be seen; a play without a view leaves
    // it open.
    if (SolverConfigHelper::WithView.get()) FennixManager::CloseFennix();
}

static bool IsPlaying(const Ref<PlayPageParam>& level)
{
    // The controller alone would not do: while levels change it can still be that of the one
    // before. Hence the comparison with the level that was asked for, besides the checks that
    // nothing loads and the game has started.
    const Ptr<CustomPlayGameController> controller = CurrentGameData::Controller<CustomPlayGameController>();
    return CurrentGameData::PlaySceneHandler && !SwitchSceneManager::OnLoading && controller && controller->IsStarted() &&
           CurrentGameData::Level().param == level;
}

/// The game leaves the page of a level that it cannot load.
static bool IsOnItsWay() { return SwitchSceneManager::OnLoading || SwitchSceneManager::ShownPage() == PageType::Play; }

Task<Ref<PlayGameController>> SolverHandler::Open(int levelIndex, Cancellation::Token token) const
{
    const Ref<PlayPageParam> level = GetLevel(levelIndex);
    if (!level) throw std::runtime_error(fmt::format("there is no level {}", levelIndex));
    // Without a view the game is built straight from the level's bytes and started at once, so
    // this branch waits for nothing and leaves the page as it is.
    if (!SolverConfigHelper::WithView.get())
    {
        const Ref<CustomGameInitializer> game = New<CustomGameInitializer>();
        const Ref<CustomPlayGameController> controller = New<CustomPlayGameController>(*game, nullptr);
        FixedRecordSerializer::FixedRecordsSerializationManager::Load(*controller, *level->levelBytes);
        // Checked before the start, so that a level without tiles is reported by its number and
        // not played.
        if (controller->Tiles().empty()) throw std::runtime_error(fmt::format("level {} has no board", levelIndex));
        controller->StartGame();
        co_return controller;
    }
    // Marked before the page gets the level, so that the page finds it from the beginning.
    level->isSolver = true;
    // A play page that is already at rest takes the new level in place. From anywhere else, or in
    // the middle of loading, the page is switched.
    if (SwitchSceneManager::ShownPage() == PageType::Play && !SwitchSceneManager::OnLoading)
        CurrentGameData::PlaySceneHandler->PlayLevelOf(level);
    else SwitchSceneManager::SwitchPage<PlayPage>(level);
    // Ends early when the game has turned away from the level, instead of sitting out the whole
    // patience. It can also end by time alone, so the next line asks again whether the level is
    // being played.
    co_await AtMostRealTime(OpeningPatience, [=] { return IsPlaying(level) || !IsOnItsWay(); }, token);
    if (!IsPlaying(level)) throw std::runtime_error(fmt::format("level {} does not open", levelIndex));
    co_return Ref<PlayGameController>(CurrentGameData::PlayController());
}

// ---- the play

/// The result, or CANCEL when it took too long or failed.
static Task<SolverRecord> InTime(Task<SolverRecord> play, double patience, int levelIndex, Cancellation::Token token)
{
    const auto isOver = [&] { return play.IsDone() || token.IsCancelled(); };
    // Both clocks have to run out. With a patience of 60, a game at half speed gets about 120 real
    // seconds, and one at twenty times the speed still gets 60 real ones. The end is fixed before
    // the first wait, so that the two run side by side.
    const double end = Frame.Time + patience; // whoever looks on may slow the game, or stop it for a while
    co_await AtMostRealTime(patience, isOver);
    co_await Frame.Until([&] { return isOver() || Frame.Time >= end; });
    // The caller's own cancellation goes out as an exception. It is asked before the play's
    // outcome, so that it is not turned into a record like the failures below.
    token.ThrowIfCancelled();
    try
    {
        if (play.IsDone()) co_return co_await play.OrThrow();
        Q7NLogger::LogWarning("the solver does not come to an end in level {}", levelIndex);
    }
    catch (const Cancelled&)
    {}
    catch (const std::exception& failure)
    {
        Q7NLogger::LogWarning("the solver has failed in level {}: {}", levelIndex, failure.what());
    }
    // Only the level is filled in; the rest keeps the record's defaults.
    co_return SolverRecord{.LevelIndex = levelIndex};
}

/// Leaves the level on the screen, and who has come along there, as they are.
class Unseen
{
public:
    explicit Unseen(Ref<PlayPageParam> level) : level(std::move(level)) {}
    Unseen(const Unseen&) = delete;
    Unseen& operator=(const Unseen&) = delete;
    ~Unseen() { CharacterBoosterHelper::SelectBooster(companion); }

private:
    // Members are set up in the order of their declaration, so the companion is noted before the
    // other level takes the place of the current one.
    const CharacterIndex companion = CharacterBoosterHelper::SelectedBoosterIndex();
    const CurrentGameData::OtherLevel level;
};

Task<SolverRecord> SolverHandler::Play(int levelIndex, float moveMultiplier, Cancellation::Token token)
{
    Uncover();
    // The play is given this token and not the caller's. The caller's goes to InTime, which stops
    // waiting and throws; leaving this function then ends the play as well.
    const Cancellation whole; // ends the play when nobody waits for it any more
    // What the play needs comes as parameters and not as captures, because parameters are copied
    // into the coroutine's own frame. The Ref keeps the handler alive for as long as the play goes
    // on.
    const auto play = [](Ref<SolverHandler> self, int levelIndex, float moveMultiplier, Cancellation::Token token) -> Task<SolverRecord>
    {
        std::optional<Unseen> unseen;
        // Has to come before the booster is selected, since it notes the companion to be put back.
        // The optional stands outside the condition so that it lasts until the play is over.
        if (!SolverConfigHelper::WithView.get()) unseen.emplace(self->GetLevel(levelIndex));
        CharacterBoosterHelper::SelectBoosterOnSolver(levelIndex, self->WhoseCharacters());
        const Ref<PlayGameController> controller = co_await self->Open(levelIndex, token).OrThrow();
        // The multiplier is cut to a whole number of at least 1: 20 moves stay 20 with 0.5 and
        // become 40 with 2.7. The patience below uses the uncut 2.7.
        controller->SetAllowedMove(controller->AllowedMove() * std::max(int(moveMultiplier), 1));
        co_return co_await self->Solve(controller, levelIndex, token).OrThrow();
    };
    const double patience = PlayPatience() * std::max(moveMultiplier, 1.f); // more moves take longer
    co_return co_await InTime(play(Ref(this), levelIndex, moveMultiplier, whole.GetToken()), patience, levelIndex, token).OrThrow();
}

Task<SolverRecord> SolverHandler::PlayOn(Cancellation::Token token, bool isSeen)
{
    Uncover();
    const Cancellation whole;
    const int levelIndex = CurrentGameData::LevelIndex();
    const Ptr<PlayGameController> shown = CurrentGameData::PlayController();
    // A play that is not to be seen goes on in a clone, so that the game on the screen keeps its
    // state. Otherwise the solver moves in the shown game itself.
    const Ref<IPlayGameController> copy = isSeen ? Ref<IPlayGameController>() : shown->Clone();
    if (copy) // it plays on for many turns, and its settings count them
        for (const Ref<GlobalSetting>& setting : copy->GlobalSettings()) copy->GetSubjectManager().SubscribeSubjects(*setting);
    // Clone gives back the interface, while Solve wants the full controller, hence the cast.
    const Ref<PlayGameController> controller(copy ? dynamic_cast<PlayGameController*>(copy.Get()) : shown.Get());
    co_return co_await InTime(Solve(controller, levelIndex, whole.GetToken()), PlayPatience(), levelIndex, token).OrThrow();
}

static SolverEnd EndOf(const SolverResult& result)
{
    // A cleared level is a win whatever the fail reason holds. Reasons without a case below end as
    // CANCEL.
    if (result.isCleared) return SolverEnd::WIN;
    switch (result.failReason)
    {
    case FailReason::OutOfMoves: return SolverEnd::MOVE;
    case FailReason::TimeBombExploded: return SolverEnd::TIME_BOMB;
    case FailReason::ShuffleFailed: return SolverEnd::SHUFFLE_FAILED;
    case FailReason::InvalidSolver: return SolverEnd::INVALID_SOLVER;
    }
    return SolverEnd::CANCEL;
}

static SolverRecord::Counts Named(const SolverResult::Counts& counts)
{
    SolverRecord::Counts named;
    for (const auto& [entity, count] : counts) named.emplace_back(NameOf(entity), count);
    return named;
}

/// A line for each level that was ever solved here, in the data folder.
static void WriteToFile(const SolverRecord& record, const std::string& solver, double seconds)
{
    const std::filesystem::path file = Folders::Works() / "Assets/solver_result.csv";
    std::error_code failure; // shows when the file is written
    std::filesystem::create_directories(file.parent_path(), failure);
    // Asked before the stream is opened, because opening for append creates the file and the
    // heading would then never be written.
    const bool isNew = !std::filesystem::exists(file, failure);
    std::ofstream out(file, std::ios::app | std::ios::binary);
    if (isNew) out << "솔버종류,레벨,승리,사용한무브,최초무브,시간,난이도\n";
    out << fmt::format("{},{},{},{},{},{:.15g},{}\n", solver, record.LevelIndex, NameOf(record.EndResult), record.UsedMoveCount,
                       record.InitialMoveCount, seconds, record.DynamicDifficulty);
    if (!out) Q7NLogger::LogWarning("{} cannot be written", file.string());
}

Task<SolverRecord> SolverHandler::Solve(Ref<PlayGameController> controller, int levelIndex, Cancellation::Token token) const
{
    const double begun = Monotonic::Seconds();
    const Ref<ISolver> solver = GetSolver();
    const std::optional<SolverResult> result = co_await solver->StartSolver(*controller, token).OrThrow();
    // Comes before the look at the result: a cancelled solver may have none, and that should pass
    // as a cancellation and not as a failure with a warning.
    token.ThrowIfCancelled();
    if (!result) throw std::runtime_error("it has no result");
    // The booster's count and name are taken from the helper while the play's companion is still
    // selected. In a play without a view, Unseen puts the former one back once this has returned.
    const SolverRecord record{
        .LevelIndex = levelIndex,
        .EndResult = EndOf(*result),
        .InitialMoveCount = result->initialMoveCount,
        .UsedMoveCount = result->usedMoveCount,
        .ShuffleCount = result->shuffleCount,
        .LeftMissions = Named(result->leftMissions),
        .LeftEntities = Named(result->leftEntities),
        .CascadeCount = result->cascadeCount,
        .MaxCascadeCount = result->maxCascadeCount,
        .DynamicDifficulty = result->dynamicDifficulty,
        .CharacterBoosterCount = CharacterBoosterHelper::CreatedBoosterCount(),
        .CharacterBoosterName = CharacterBoosterHelper::IsActivated()
                                    ? CharacterBoosterTypeConvertExtension::ToColorString(CharacterBoosterHelper::SelectedBoosterIndex())
                                    : "-",
    };
    const double seconds = Monotonic::Seconds() - begun;
    Q7NLogger::Log(TimeSpan::FromSeconds(seconds).ToString());
    Q7NLogger::Log(result->ToString());
    // The name follows from the solver's type: whatever is no SmartSolver is entered as
    // LegacySolver, a configured one included.
    WriteToFile(record, dynamic_cast<const SmartSolver*>(solver.Get()) ? "SmartSolver" : "LegacySolver", seconds);
    co_return record;
}

}
