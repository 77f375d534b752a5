#include "tools/levels/LevelPlayer.h"

#include "engine/core/Random.h"
#include "game/rules/board/GildrakeCustomExtension.h"
#include "match3/abilities/Ability.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/play/PlayGameController.h"

using namespace Custom;

namespace
{

class PlayedLevel : public PlayGameController
{
public:
    PlayedLevel(IGameInitializer& game, int seed, int cascadingRate) : PlayGameController(game, nullptr, seed), cascadingRate(cascadingRate) {}
    Ref<PlayGameController> Copy() const override { return New<PlayedLevel>(*this); }
    int GetCascadingRate() override { return cascadingRate; }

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

/// Pieces that the goals need count most, then special pieces that the move makes or sets off.
int Worth(PlayedLevel& level, IInteraction& move)
{
    constexpr int neededPiece = 10;
    int worth = move.Priority();
    for (const Tile* tile : move.TargetTiles())
        if (tile->Piece() && GildrakeCustomExtension::HasRemainMission(*tile->Piece(), level)) worth += neededPiece;
    return worth;
}

}

LevelPlayer::Result LevelPlayer::Play(const std::string& text, Care care, int seed) const
{
    Random::SetSeed(uint64_t(seed));                     // flyers and players draw from it
    auto level = New<PlayedLevel>(game, seed, cascadingRate);
    JsonSerializer::JsonSerializationManager::Load(*level, text);
    level->StartGame();
    for (level->Settle(); !level->IsOver(); level->Settle())
    {
        std::vector<Ref<IInteraction>> moves;
        int best = std::numeric_limits<int>::min();
        for (Ref<IInteraction>& move : game.InteractionStrategy().CreateInteractionInfos(*level, level->CreateCurrentCameraBoardArea()))
        {
            const int worth = care == Care::Careful ? Worth(*level, *move) : 0;
            if (worth > best) moves.clear();
            if (worth >= best) moves.push_back(move);
            best = std::max(best, worth);
        }
        if (moves.empty()) throw std::runtime_error("there is no move");
        const int movesBefore = level->AllowedMove();
        level->HandleUserInput(moves[size_t(Random::Range(0, int(moves.size())))]->InputTiles());
        if (level->AllowedMove() == movesBefore) throw std::runtime_error("a move was refused");
    }
    const Result result{level->GetCurrentStateIndex() == GameStateIndex::SUCCESS, level->AllowedMove(), level->Score()};
    level->DestroySelf();
    return result;
}

int LevelPlayer::WinShare(const std::string& level, Care care, int plays) const
{
    int won = 0;
    for (int seed = 1; seed <= plays; ++seed) won += Play(level, care, seed).isWon;
    return won * 100 / plays;
}
