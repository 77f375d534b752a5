#include "tools/levels/LevelPlayer.h"

#include "engine/core/Random.h"
#include "game/play/CustomPlayGameController.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "match3/abilities/Ability.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/matching/MatchCondition.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/matching/MergeCondition.h"
#include "match3/model/GlobalSettings.h"
#include "match3/play/AfterPlayGameState.h"
#include "match3/play/MissionKinds.h"
#include "match3/play/ScoreTables.h"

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
    void PushState(GameStateIndex index, std::any param) override { PlayGameController::PushState(index, std::move(param)); }
    void PopState(std::any result) override { PlayGameController::PopState(std::move(result)); }
    void OnGameEnd(bool isWin, bool isForced) override {}

    bool IsOver() const { return GetCurrentStateIndex() == GameStateIndex::SUCCESS || GetCurrentStateIndex() == GameStateIndex::FAIL; }

    /// Lets the board come to rest.
    void Settle()
    {
        for (int frame = 0; !IsOver() && GetCurrentStateIndex() != GameStateIndex::READY; ++frame)
        {
            if (frame > MaximumFrames) throw std::runtime_error("the board does not come to rest");
            Update();
        }
    }

private:
    static constexpr int MaximumFrames = 20000;
    int cascadingRate;
};

/// How a careful player looks at a move: pieces that the goals need count most, whether it takes them or hits them from the side, then
/// special pieces that it makes or sets off.
class MoveJudge
{
public:
    explicit MoveJudge(PlayedLevel& level) : level(level)
    {
        for (const Ref<Mission>& mission : level.Missions())
            if (const auto* merge = dynamic_cast<const MergeSpecialPieceMission*>(mission.Get()); merge && !merge->IsFulfilled(level))
                merges.emplace_back(merge->MissionEntity()->Index(), merge->parameter.Entity->Index());
    }

    int Worth(IInteraction& move) const
    {
        int worth = move.Priority();
        std::set<const Entity*> hit;
        for (const Tile* tile : move.TargetTiles())
        {
            if (IsNeeded(tile->Piece())) worth += NeededPiece;
            for (const Tile* next : tile->AdjacentTiles())
                if (IsNeeded(next->Piece()) && next->Piece()->CanSplashHitByHitType(HitType::MATCH)) hit.insert(next->Piece());
        }
        worth += int(hit.size()) * NeededPiece;

        if (const auto* merge = dynamic_cast<MergeCondition*>(&move))
        {
            for (const auto& [a, b] : merges)
                if (merge->CanMerge(a, b)) worth += NeededMerge;
            return worth;
        }
        if (move.InputTiles().size() == 1) return IsToMerge(move.InputTiles()[0]->Piece()) ? worth - NeededMerge : worth;
        const auto* match = dynamic_cast<MatchInteraction*>(&move);
        const Ref<Entity> made = match && match->matchCondition ? match->matchCondition->MakeEntity(level, *match) : nullptr;
        return IsNeeded(made.Get()) || IsToMerge(made.Get()) ? worth + NeededSpecial : worth;
    }

private:
    static constexpr int NeededPiece = 10, NeededSpecial = 50, NeededMerge = 100;

    bool IsNeeded(const Entity* piece) const { return piece && GildrakeCustomExtension::HasRemainMission(*piece, level); }
    bool IsToMerge(const Entity* piece) const
    {
        return piece &&
               std::ranges::any_of(merges, [&](const auto& pair) { return pair.first == piece->Index() || pair.second == piece->Index(); });
    }

    PlayedLevel& level;
    std::vector<std::pair<EntityIndex, EntityIndex>> merges; // still to be made
};

}

LevelPlayer::LevelPlayer(IGameInitializer& game, int cascadingRate) : game(game), cascadingRate(cascadingRate)
{
    EntityScoreManager::Load();
    MissionScoreManager::Load();
    ScoreVariableManager::Load();
}

LevelPlayer::Result LevelPlayer::Play(const std::string& text, Care care, int seed, int moves) const
{
    Random::SetSeed(uint64_t(seed)); // flyers and players draw from it
    auto level = New<PlayedLevel>(game, seed, cascadingRate);
    JsonSerializer::JsonSerializationManager::Load(*level, text);
    if (moves > 0) level->SetAllowedMove(moves);
    level->StartGame();
    for (level->Settle(); !level->IsOver(); level->Settle())
    {
        const MoveJudge judge(*level);
        std::vector<Ref<IInteraction>> choices;
        int best = std::numeric_limits<int>::min();
        for (Ref<IInteraction>& move : game.InteractionStrategy().CreateInteractionInfos(*level, level->CreateCurrentCameraBoardArea()))
        {
            const int worth = care == Care::Careful ? judge.Worth(*move) : 0;
            if (worth > best) choices.clear();
            if (worth >= best) choices.push_back(move);
            best = std::max(best, worth);
        }
        if (choices.empty()) throw std::runtime_error("there is no move");
        const int movesBefore = level->AllowedMove();
        level->HandleUserInput(choices[size_t(Random::Range(0, int(choices.size())))]->InputTiles());
        if (level->AllowedMove() == movesBefore) throw std::runtime_error("a move was refused");
    }
    const Ptr scores = level->GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE);
    Result result{.isWon = level->GetCurrentStateIndex() == GameStateIndex::SUCCESS, .movesLeft = level->AllowedMove()};
    while (result.stars < game.ScoreCount() && level->Score() >= scores->GetScore(result.stars + 1)) ++result.stars;
    level->DestroySelf();
    return result;
}

int LevelPlayer::WinShare(const std::string& level, Care care, int plays) const
{
    int won = 0;
    for (int seed = 1; seed <= plays; ++seed) won += Play(level, care, seed).isWon;
    return won * 100 / plays;
}
