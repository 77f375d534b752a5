#pragma once

#include "match3/model/GlobalSetting.h"
#include "match3/model/parameters/SettingParameters.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/PlayEvents.h"

namespace Gildrake
{

/// How often each colour falls into the board. The level says which colours are frequent, the configuration how much that means at
/// each difficulty.
class NormalPieceGlobalSetting : public GlobalSettingWithParameter<NormalPieceGlobalSettingParameter>, public IPlayGameStartNewTurnEvent
{
    GLOBAL_SETTING(NormalPieceGlobalSetting)

public:
    static constexpr int DEFAULT_PROBABILITY = 100; // of a colour that is not frequent

    explicit NormalPieceGlobalSetting(IGameInitializer& initializer);
    bool Exclusive() const override { return true; }
    bool IsEqual(const GlobalSetting* other) const override;
    void SetParameter(const Parameter& value) override; // gives the record a priority for each colour of the game

    void AfterInitialize(IGameController& controller) override;
    void OnStartGame(IPlayGameController& controller) override;
    void OnStartNewTurn(IPlayGameController& controller) override;

    /// The weight of each colour now; empty in the editor.
    const std::vector<int>& Probabilities() const { return probabilities; }
    void SetProbabilities(std::vector<int> value) { probabilities = std::move(value); }
    void ResetProbabilities(DynamicDifficulty difficulty);

    /// The share of a colour with this priority among those of the level.
    float GetRatio(DynamicDifficulty difficulty, NormalPieceColorPriority newColorPriority) const;

private:
    static void CreateProbabilities();

    /// The weights that all settings go by: those of the configuration when the last one was made.
    static inline std::map<std::pair<DynamicDifficulty, NormalPieceColorPriority>, int> probabilityByDifficulties;

    std::vector<int> probabilities;
};

}
