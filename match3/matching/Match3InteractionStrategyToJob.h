#pragma once

#include "match3/matching/Match3InteractionStrategy.h"

namespace Gildrake
{

class MatchCondition;
class MatchJob;
struct JobMatchInteraction;

/// Plays like its base, but finds the possible moves on a compact picture of the board instead of trying them out: simulations,
/// hints and shuffles ask for them all the time. It also knows the swaps that just set a special piece off.
class Match3InteractionStrategyToJob : public Match3InteractionStrategy
{
public:
    Engine::Generator<Ref<IInteraction>> CreateInteractionInfos(IPlayGameController& controller,
                                                                std::optional<BoardArea> boardArea) override;

    /// The matches of these tiles' swaps to the right and upwards, in their order; unless byInput, of the tiles as they stand.
    std::vector<Ref<MatchInteraction>> GenerateMatchInteractionDataInJob(IPlayGameController& controller,
                                                                         const std::optional<BoardArea>& boardArea,
                                                                         const std::vector<int>& processTileIndices, bool byInput);

protected:
    Engine::Generator<Ref<IInteraction>> GenerateMatchInteractions(IPlayGameController& controller, Area boardArea) override;
    virtual Engine::Generator<Ref<IInteraction>> GenerateSwapInteractions(IPlayGameController& controller, Area boardArea);
    virtual Ref<IInteraction> GenerateSwapInteractionData(IPlayGameController& controller, const Area& boardArea, Tile& target,
                                                          Tile* adjacent);

private:
    static Engine::Generator<Ref<MatchInteraction>> Search(IPlayGameController& controller, Area boardArea, std::span<const int> cells,
                                                           bool byInput);
    static void CreateBitBoard(IPlayGameController& controller, MatchJob& job);
    static void Fill(MatchInteraction& interaction, IPlayGameController& controller, const JobMatchInteraction& source);
};

}
