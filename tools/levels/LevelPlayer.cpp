#include "tools/levels/LevelPlayer.h"

#include "engine/core/Random.h"
#include "game/levels/CurrentGameData.h"
#include "game/play/CustomPlayGameController.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/definition/CustomMissions.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/matching/MergeCondition.h"
#include "match3/model/GlobalSettings.h"
#include "match3/play/AfterPlayGameState.h"
#include "match3/play/EditGameController.h"
#include "match3/play/ScoreTables.h"
#include "match3/solver/BasicSolver.h"
#include "match3/solver/MoveAndPickStrategies.h"
#include "tools/levels/PlayerStrategies.h"

using namespace Engine;

using namespace Custom;

namespace
{

/// A level with all the rules of the game's own, and nothing of what surrounds it there: opening, character, events, the player's record.
class PlayedLevel : public CustomPlayGameController
{
public:
    PlayedLevel(IGameInitializer& game, int seed, int cascadingRate)
        : CustomPlayGameController(game, nullptr, seed), cascadingRate(cascadingRate)
    {
        dynamic_cast<AfterPlayGameState&>(*States().at(GameStateIndex::AFTER_PLAY)).SettleWithoutView();
    }
    Ref<PlayGameController> Copy() const override { return New<PlayedLevel>(*this); }
    int GetCascadingRate() override { return IsLockCascade() ? 0 : cascadingRate; }

    void InitializeAfterLoadGlobalSettings() override { PlayGameController::InitializeAfterLoadGlobalSettings(); }
    void StartGame() override { PlayGameController::StartGame(); }
    void PushState(StateEntry next) override { PlayGameController::PushState(std::move(next)); }
    void PopState(StateResult result) override { PlayGameController::PopState(result); }
    void OnGameEnd(bool isWin, bool isForced) override {}

private:
    int cascadingRate;
};

/// What events and quests count on the board.
struct PieceCounter : Object, IPlayGameHitEvent, IPlayGameCreateEntityEvent, IPlayGameControllerMergeEvent
{
    std::array<int, CustomColorIndex::Count> hits{};
    std::map<EntityIndex, int> made;
    std::map<std::pair<EntityIndex, EntityIndex>, int> merged;

    void OnCreateEntity(IPlayGameController&, EntityIndex index) override { ++made[index]; }
    void OnMerge(IPlayGameController&, MergeCondition& merge) override { ++merged[{merge.entityIndex1, merge.entityIndex2}]; }

    void OnHit(IPlayGameController&, Tile&, Entity& entity, HitType, Ability*) override
    {
        if (entity.Index() == EntityIndex::NORMAL_PIECE && CustomColorIndex::IsRealColor(entity.GetColor()))
            ++hits[size_t(entity.GetColor().Value())];
    }
};

}

LevelPlayer::LevelPlayer(IGameInitializer& game, int cascadingRate) : game(game), cascadingRate(cascadingRate) { LoadScoreTables(); }

void LevelPlayer::Load(IGameController& board, const std::string& text)
{
    CurrentGameData::InitOnEdit(board); // as one without a page; tiles ask it whether they are shown
    JsonSerializer::JsonSerializationManager::Load(board, text);
    if (board.Tiles().empty()) throw std::invalid_argument("this is no level"); // it would pass every check, and be won at once
}

LoadedLevel::LoadedLevel(const std::string& json) : read(New<EditGameController>(CustomGameInitializer::Initializer(), nullptr))
{
    read->InitializeBeforeLoad();
    JsonSerializer::JsonSerializationManager::LoadWithoutInitialize(*read, json);
    if (read->Tiles().empty()) throw std::invalid_argument("this is no level"); // it would be won at once
    read->GetBoard().CalculateShape();
}

void LoadedLevel::LoadInto(GameController& level) const
{
    level.SetWidth(read->Width());
    level.SetHeight(read->Height());
    for (const Tile* tile : read->Tiles())
    {
        const Ref<Tile> copy = level.CreateTile(tile->X(), tile->Y());
        copy->CopyFrom(*tile, true);
        level.GetBoard().Add(copy);
    }
    level.GetBoard().ExpectShapeOf(read->GetBoard());
    level.SetAllowedMove(read->GetAllowedMove());
    level.SetInitialAllowedMove(read->InitialAllowedMove());

    std::vector<Ref<Mission>> missions;
    for (const Ref<Mission>& mission : read->Missions()) missions.push_back(mission.Get() ? mission->Clone() : nullptr);
    level.SetMissions(std::move(missions));
    std::vector<Ref<GlobalSetting>> settings;
    for (const Ref<GlobalSetting>& setting : read->GlobalSettings()) settings.push_back(setting->Clone());
    level.SetGlobalSettings(std::move(settings));
    level.InitializeAfterLoad();
}

Ref<PlayGameController> LevelPlayer::Begin(const LoadedLevel& loaded, int seed, int moves) const
{
    Random::SetSeed(uint64_t(seed)); // flyers and players draw from it
    auto level = New<PlayedLevel>(game, seed, cascadingRate);
    CurrentGameData::InitOnEdit(*level); // as in Load
    loaded.LoadInto(*level);
    if (moves > 0)
    {
        level->SetInitialAllowedMove(moves);
        level->SetAllowedMove(moves);
    }
    level->StartGame();
    return level;
}

LevelPlayer::Result LevelPlayer::Play(const LoadedLevel& loaded, Care care, int seed, int moves) const
{
    const Ref<PlayGameController> level = Begin(loaded, seed, moves);
    const Ref<IScoreStrategy> eyes =
        care == Care::Careful ? Ref<IScoreStrategy>(New<CarefulScoreStrategy>()) : New<CarelessScoreStrategy>();
    const auto pieces = New<PieceCounter>();
    level->GetSubjectManager().SubscribeSubjects(*pieces);
    const auto solver = New<BasicSolver>(eyes, New<MoveReadyStateStrategy>(), New<PickAnyBestStrategy>());
    const SolverResult run = solver->StartSolver(*level).OrThrow().await_resume().value(); // without a view it never waits
    if (!run.isCleared && run.failReason == FailReason::InvalidSolver) throw std::runtime_error("the level does not come to an end");
    if (level->GetCurrentStateIndex() == GameStateIndex::READY) throw std::runtime_error("there is no move");

    const Ptr scores = level->GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE);
    constexpr EntityIndex line = EntityIndex::LINE_PIECE, bomb = EntityIndex::BOMB_PIECE;
    Result result{.isWon = run.isCleared,
                  .isStuck = !run.isCleared && run.failReason == FailReason::ShuffleFailed,
                  .moves = run.usedMoveCount,
                  .movesLeft = level->AllowedMove(),
                  .shuffles = run.shuffleCount,
                  .hitPieces = pieces->hits,
                  .madeBoosters = {pieces->made[line], pieces->made[bomb], pieces->made[EntityIndex::RAINBOW_PIECE]},
                  .mergedBoosters = {pieces->merged[{line, line}], pieces->merged[{bomb, bomb}], pieces->merged[{line, bomb}]}};
    while (result.stars < game.ScoreCount() && level->Score() >= scores->GetScore(result.stars + 1)) ++result.stars;
    level->DestroySelf();
    return result;
}

void LevelPlayer::Verify(const std::string& text, int number, AllLevelVerifyResult& findings, LevelPlayMode kind) const
{
    const auto checked = New<PlayPageParam>();
    checked->LevelPlayMode = kind;
    const CurrentGameData::OtherLevel isCurrent(checked);
    const auto level = New<EditGameController>(game, nullptr);
    Load(*level, text);

    // Who reads a level leaves out the goals without a kind. Here they are to be found.
    std::vector<Ref<Mission>> goals = level->Missions();
    const Json file = ParseJson(text);
    const JsonArray* const written = Member(file, "missions").if_array();
    for (size_t i = 0; written && i < std::min(goals.size(), written->size()); ++i)
        if (!goals[i]) goals[i] = New<DummyMission>();
    level->SetMissions(std::move(goals));
    LevelVerifyUtility::VerifyAll(*level, number, findings);
}

int LevelPlayer::WinShare(const LoadedLevel& level, Care care, int plays) const
{
    int won = 0;
    for (int seed = 1; seed <= plays; ++seed) won += Play(level, care, seed).isWon;
    return won * 100 / plays;
}
